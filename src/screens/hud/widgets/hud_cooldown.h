#pragma once

#include <functional>
#include <utility>

#include "core/host/tickers.h"
#include "core/vantor.h"

namespace Vantor {

/// A cooldown that the HUD itself measures, in view time.
class HudCooldown {
 public:
  /// `on_step` is called in each frame of a cooldown; in the last frame `IsRunning` is false.
  explicit HudCooldown(std::function<void()> on_step) : on_step_(std::move(on_step)) {}

  /// With 0 seconds, the cooldown is over at once.
  void Start(float seconds) {
    total_ = left_ = seconds;
    frames_.Start([this](float dt) { Step(dt); });
    Step(0);
  }
  /// Doesn't call `on_step`.
  void Stop() {
    left_ = 0;
    frames_.Stop();
  }

  bool IsRunning() const { return left_ > 0; }
  /// From 1 down to 0.
  float GetShareLeft() const { return IsRunning() ? left_ / total_ : 0; }

 private:
  void Step(float dt) {
    left_ -= dt;
    if (!IsRunning()) Stop();
    on_step_();
  }

  std::function<void()> on_step_;
  float total_ = 0;
  float left_ = 0;
  ViewFrameTicker frames_;
};

}  // namespace Vantor
