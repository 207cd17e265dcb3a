#pragma once

#include <cstdint>

#include "core/collections/observer_list.h"
#include "core/time/time_observers.h"

namespace Pellix {

/// The clock of the presentation: scaled like the simulation, and held back by the time that the
/// client simulation loses, so that both stay together.
class ViewTimeEngine final : public ILagObserver {
 public:
  /// `time_per_frame`: the longest physics sub-step in seconds, above 0.
  ViewTimeEngine(float time_per_frame, double game_time);

  void OnUpdate(double game_time);
  void OnTimeLost(uint32_t milliseconds) override;

  void ScaleTime(float scale) { scale_ = scale; }
  /// Skips the real time since the last update.
  void SetTime(double game_time) { time_last_ = game_time; }

  void RegisterFrameTimeObserver(IViewFrameTimeObserver* o) { frame_observers_.Add(o); }
  void UnregisterFrameTimeObserver(IViewFrameTimeObserver* o) { frame_observers_.Remove(o); }
  void RegisterPhysicsTimeObserver(IViewPhysicsTimeObserver* o) { physics_observers_.Add(o); }
  void UnregisterPhysicsTimeObserver(IViewPhysicsTimeObserver* o) { physics_observers_.Remove(o); }
  void RegisterClockTimeObserver(IViewClockTimeObserver* o) { clock_observers_.Add(o); }
  void UnregisterClockTimeObserver(IViewClockTimeObserver* o) { clock_observers_.Remove(o); }
  void UnregisterAll();

 private:
  float time_per_frame_;
  double time_last_;
  float time_lost_ = 0;
  float scale_ = 1;
  SecondCounter seconds_;
  ObserverList<IViewFrameTimeObserver> frame_observers_;
  ObserverList<IViewPhysicsTimeObserver> physics_observers_;
  ObserverList<IViewClockTimeObserver> clock_observers_;
};

}  // namespace Pellix
