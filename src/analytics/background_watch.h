#pragma once

#include <functional>
#include <optional>

#include "game/event_observers.h"

namespace Vantor {

/// Reports how long the game was in the background, so that measured times can leave it out. The
/// event manager must be initialised.
class BackgroundWatch {
 public:
  /// `on_return` gets the real times at which the player left and returned, in seconds.
  explicit BackgroundWatch(std::function<void(float left, float now)> on_return);

 private:
  void Leave();
  void Return();

  std::function<void(float, float)> on_return_;
  std::optional<float> left_;
  EventObservers events_;
};

}  // namespace Vantor
