#pragma once

#include "core/collections/observer_list.h"
#include "core/time/time_observers.h"

namespace Pellix {

class IFrameStartObserver {
 public:
  /// Called before the simulations make their steps.
  virtual void OnFrameStart() = 0;

 protected:
  ~IFrameStartObserver() = default;
};

/// The clock of real time, which nothing scales or stops.
class TrueTimeEngine {
 public:
  static constexpr int MAX_PHYSICS_FRAMES_PER_TRUE_FRAME = 20;

  /// `time_per_frame`: the longest physics sub-step in seconds, above 0.
  TrueTimeEngine(float time_per_frame, double game_time);

  /// Begins a frame. `OnUpdate` follows after the simulations have made their steps.
  void OnFrameStart();
  void OnUpdate(double game_time);

  void RegisterFrameStartObserver(IFrameStartObserver* o) { start_observers_.Add(o); }
  void UnregisterFrameStartObserver(IFrameStartObserver* o) { start_observers_.Remove(o); }
  void RegisterFrameTimeObserver(ITrueFrameTimeObserver* o) { frame_observers_.Add(o); }
  void UnregisterFrameTimeObserver(ITrueFrameTimeObserver* o) { frame_observers_.Remove(o); }
  void RegisterPhysicsTimeObserver(ITruePhysicsTimeObserver* o) { physics_observers_.Add(o); }
  void UnregisterPhysicsTimeObserver(ITruePhysicsTimeObserver* o) { physics_observers_.Remove(o); }
  void RegisterClockTimeObserver(ITrueClockTimeObserver* o) { clock_observers_.Add(o); }
  void UnregisterClockTimeObserver(ITrueClockTimeObserver* o) { clock_observers_.Remove(o); }
  void UnregisterAll();

 private:
  void StepPhysics(float remaining);

  float time_per_frame_;
  double time_last_;
  SecondCounter seconds_;
  ObserverList<IFrameStartObserver> start_observers_;
  ObserverList<ITrueFrameTimeObserver> frame_observers_;
  ObserverList<ITruePhysicsTimeObserver> physics_observers_;
  ObserverList<ITrueClockTimeObserver> clock_observers_;
};

/// Counts whole seconds of real time. In each frame, it is updated before the other clocks.
class BackendTimeEngine {
 public:
  explicit BackendTimeEngine(double game_time) : time_last_(game_time) {}

  void OnUpdate(double game_time);

  void RegisterClockTimeObserver(IBackendClockTimeObserver* o) { clock_observers_.Add(o); }
  void UnregisterClockTimeObserver(IBackendClockTimeObserver* o) { clock_observers_.Remove(o); }
  void UnregisterAll() { clock_observers_.Clear(); }

 private:
  double time_last_;
  SecondCounter seconds_;
  ObserverList<IBackendClockTimeObserver> clock_observers_;
};

}  // namespace Pellix
