#pragma once

#include <functional>
#include <utility>

#include "core/host/service.h"
#include "core/host/view.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"

namespace Pellix {

/// The calls of a clock as a member: they end with their owner, so the callback may hold `this`.
/// Starting it again replaces the callback, which may stop it.
template <class Time, class Observer, auto get_clock, auto add, auto remove>
class Ticker : protected Observer {
 public:
  Ticker() = default;
  Ticker(const Ticker&) = delete;
  Ticker& operator=(const Ticker&) = delete;

  void Start(std::function<void(Time)> callback) {
    callback_ = std::move(callback);
    if (!std::exchange(is_running_, true)) (get_clock().*add)(this);
  }
  void Stop() {
    if (std::exchange(is_running_, false) && Service::HasInstance()) (get_clock().*remove)(this);
  }
  bool IsRunning() const { return is_running_; }

 protected:
  ~Ticker() { Stop(); }

  void Tick(Time passed) { std::function(callback_)(passed); }

 private:
  std::function<void(Time)> callback_;
  bool is_running_ = false;
};

inline ViewTimeEngine& GetViewTime() { return Service::GetView().GetViewTime(); }

/// Each frame, with its real seconds.
class TrueFrameTicker final
    : public Ticker<float, ITrueFrameTimeObserver, Service::GetTrueTime,
                    &TrueTimeEngine::RegisterFrameTimeObserver,
                    &TrueTimeEngine::UnregisterFrameTimeObserver> {
  void OnTrueFrameTime(float dt) override { Tick(dt); }
};

/// Each frame, with its seconds of view time.
class ViewFrameTicker final : public Ticker<float, IViewFrameTimeObserver, GetViewTime,
                                            &ViewTimeEngine::RegisterFrameTimeObserver,
                                            &ViewTimeEngine::UnregisterFrameTimeObserver> {
  void OnViewFrameTime(float dt) override { Tick(dt); }
};

/// Whenever whole seconds of view time have gathered, with their number.
class ViewClockTicker final : public Ticker<int, IViewClockTimeObserver, GetViewTime,
                                            &ViewTimeEngine::RegisterClockTimeObserver,
                                            &ViewTimeEngine::UnregisterClockTimeObserver> {
  void OnViewClockTime(int seconds) override { Tick(seconds); }
};

}  // namespace Pellix
