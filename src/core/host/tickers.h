#pragma once

#include <functional>
#include <utility>

#include "core/time/time_observers.h"
#include "platform/system/subscription.h"

namespace Pellix {

/// Calls back at each tick of a clock. It stops when it is destroyed, so its owner may capture
/// `this` in the callback. Starting it again replaces the callback, which may also stop the ticker.
template <class Time>
class Ticker {
 public:
  Ticker() = default;
  Ticker(const Ticker&) = delete;
  Ticker& operator=(const Ticker&) = delete;

  void Start(std::function<void(Time)> callback) {
    callback_ = std::move(callback);
    if (!std::exchange(is_running_, true)) registration_ = Register();
  }
  void Stop() {
    is_running_ = false;
    registration_.End();
  }
  bool IsRunning() const { return is_running_; }

 protected:
  ~Ticker() = default;

  void Tick(Time passed) const {
    const std::function<void(Time)> callback = callback_;
    callback(passed);
  }

 private:
  virtual Subscription Register() = 0;

  std::function<void(Time)> callback_;
  Subscription registration_;
  bool is_running_ = false;
};

/// Ticks in each frame, and passes its duration in seconds of real time.
class TrueFrameTicker final : public Ticker<float>, private ITrueFrameTimeObserver {
  Subscription Register() override;
  void OnTrueFrameTime(float dt) override { Tick(dt); }
};

/// Ticks at each sub-step of real time, and passes its duration in seconds.
class TruePhysicsTicker final : public Ticker<float>, private ITruePhysicsTimeObserver {
  Subscription Register() override;
  void OnTruePhysicsTime(float dt) override { Tick(dt); }
  void OnTruePhysicsTimeSkipped(float) override {}
};

/// Ticks in each frame in which view time advances, and passes the seconds by which it does.
class ViewFrameTicker final : public Ticker<float>, private IViewFrameTimeObserver {
  Subscription Register() override;
  void OnViewFrameTime(float dt) override { Tick(dt); }
};

/// Ticks after one or more whole seconds of view time, and passes their number.
class ViewClockTicker final : public Ticker<int>, private IViewClockTimeObserver {
  Subscription Register() override;
  void OnViewClockTime(int seconds) override { Tick(seconds); }
};

}  // namespace Pellix
