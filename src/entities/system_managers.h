/*
 * Fans one tick out to many receivers, separately for simulation time, view frames and true
 * frames. Each manager implements the same interface that it dispatches to, so its caller treats
 * it as a single observer, and it passes the time on unchanged. The lists are independent: a
 * receiver added to one gets nothing through the other two.
 */
#pragma once

#include "core/collections/observer_list.h"
#include "core/time/time_observers.h"

namespace Pellix {

// Each time domain steps its systems after its timers, in the order in which they were added.

class SimSystemManager final : public ISimTimeObserver {
 public:
  void AddSimSystem(ISimTimeObserver* system) { systems_.Add(system); }
  void RemoveSimSystem(ISimTimeObserver* system) { systems_.Remove(system); }
  // Simulation time comes in whole units, so sums of steps stay exact, unlike the floats of the
  // frame times.
  void OnSimTime(uint32_t dt) override {
    systems_.Dispatch([dt](ISimTimeObserver& system) { system.OnSimTime(dt); });
  }

 private:
  ObserverList<ISimTimeObserver> systems_;
};

class ViewSystemManager final : public IViewFrameTimeObserver {
 public:
  void AddViewSystem(IViewFrameTimeObserver* system) { systems_.Add(system); }
  void RemoveViewSystem(IViewFrameTimeObserver* system) { systems_.Remove(system); }
  void OnViewFrameTime(float dt) override {
    systems_.Dispatch([dt](IViewFrameTimeObserver& system) { system.OnViewFrameTime(dt); });
  }

 private:
  ObserverList<IViewFrameTimeObserver> systems_;
};

class TrueSystemManager final : public ITrueFrameTimeObserver {
 public:
  void AddTrueSystem(ITrueFrameTimeObserver* system) { systems_.Add(system); }
  void RemoveTrueSystem(ITrueFrameTimeObserver* system) { systems_.Remove(system); }
  void OnTrueFrameTime(float dt) override {
    systems_.Dispatch([dt](ITrueFrameTimeObserver& system) { system.OnTrueFrameTime(dt); });
  }

 private:
  ObserverList<ITrueFrameTimeObserver> systems_;
};

}  // namespace Pellix
