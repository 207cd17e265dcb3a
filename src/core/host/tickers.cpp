#include "core/host/tickers.h"

#include "core/host/service.h"
#include "core/host/view.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"

namespace Pellix {

namespace {

ViewTimeEngine& GetViewClock() { return Service::GetView().GetViewTime(); }

template <class Clock, class Observer>
Subscription ObserveClock(Clock& (*get_clock)(), void (Clock::*add)(Observer*),
                          void (Clock::*remove)(Observer*), Observer* observer) {
  (get_clock().*add)(observer);
  return Subscription([get_clock, remove, observer] {
    if (Service::HasInstance()) (get_clock().*remove)(observer);
  });
}

}  // namespace

Subscription TrueFrameTicker::Register() {
  return ObserveClock<TrueTimeEngine, ITrueFrameTimeObserver>(
      Service::GetTrueTime, &TrueTimeEngine::RegisterFrameTimeObserver,
      &TrueTimeEngine::UnregisterFrameTimeObserver, this);
}

Subscription TruePhysicsTicker::Register() {
  return ObserveClock<TrueTimeEngine, ITruePhysicsTimeObserver>(
      Service::GetTrueTime, &TrueTimeEngine::RegisterPhysicsTimeObserver,
      &TrueTimeEngine::UnregisterPhysicsTimeObserver, this);
}

Subscription ViewFrameTicker::Register() {
  return ObserveClock<ViewTimeEngine, IViewFrameTimeObserver>(
      GetViewClock, &ViewTimeEngine::RegisterFrameTimeObserver,
      &ViewTimeEngine::UnregisterFrameTimeObserver, this);
}

Subscription ViewClockTicker::Register() {
  return ObserveClock<ViewTimeEngine, IViewClockTimeObserver>(
      GetViewClock, &ViewTimeEngine::RegisterClockTimeObserver,
      &ViewTimeEngine::UnregisterClockTimeObserver, this);
}

}  // namespace Pellix
