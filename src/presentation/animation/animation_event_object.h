#pragma once

#include <functional>
#include <string>
#include <utility>

#include "core/vantor.h"
#include "platform/animation/animator.h"

namespace Vantor {

/// Forwards the animation events of its object's animator to `listener`. Destroy it before anything
/// that `listener` uses.
class AnimationEventObject final : public AnimationEventReceiver {
 public:
  using Listener = std::function<void(const std::string& event_name)>;

  explicit AnimationEventObject(Listener listener) : listener_(std::move(listener)) {}

 private:
  void OnAnimationEvent(const std::string& name) override { listener_(name); }

  Listener listener_;
};

}  // namespace Vantor
