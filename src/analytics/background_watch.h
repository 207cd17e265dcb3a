#pragma once

#include <functional>
#include <optional>

#include "game/event_observers.h"

namespace Vantor {

/// Tells how long the player was elsewhere, so that measured times can leave it out. The events
/// must have their ids.
class BackgroundWatch {
 public:
  /// Called at the return, with the real times of leaving and of now.
  explicit BackgroundWatch(std::function<void(float left, float now)> on_return);

 private:
  void Leave();
  void Return();

  std::function<void(float, float)> on_return_;
  std::optional<float> left_;
  EventObservers events_;
};

}  // namespace Vantor
