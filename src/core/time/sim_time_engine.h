#pragma once

#include <cstdint>
#include <functional>

#include "core/collections/observer_list.h"
#include "core/time/time_observers.h"

namespace Pellix {

/// The clock of a simulation: turns real time into steps. If a frame needs more than
/// `MAX_SIM_FRAMES_PER_TRUE_FRAME`, the remaining time is dropped, and reported as lost.
class SimTimeEngine {
 public:
  static constexpr int MAX_SIM_FRAMES_PER_TRUE_FRAME = 10;
  static constexpr float MAX_SCALE = 1000;

  /// `time_per_frame`: milliseconds below 30000; with 0, each frame is one step.
  /// `game_time`: the real time now, in seconds, as in all calls.
  SimTimeEngine(uint32_t time_per_frame, double game_time);

  void OnUpdate(double game_time);
  /// Makes one step of `dt` milliseconds now, whatever the real time is.
  void Step(uint32_t dt);

  /// `scale`: 0 to `MAX_SCALE`. It also applies to the time since the last update.
  void ScaleTime(float scale);
  /// Skips the real time since the last update, without steps for it.
  void SetTime(double game_time);
  uint32_t GetTimePerFrame() const { return time_per_frame_; }
  /// Takes effect with the next step.
  void SetTimePerFrame(uint32_t time_per_frame) { time_per_frame_ = time_per_frame; }

  void RegisterSimTimeObserver(ISimTimeObserver* observer) { sim_observers_.Add(observer); }
  void UnregisterSimTimeObserver(ISimTimeObserver* observer) { sim_observers_.Remove(observer); }
  void RegisterLagObserver(ILagObserver* observer) { lag_observers_.Add(observer); }
  void UnregisterLagObserver(ILagObserver* observer) { lag_observers_.Remove(observer); }
  void UnregisterAll();

  /// Called after each step with the milliseconds of CPU time that it took.
  std::function<void(float)> OnStepTaken;

 private:
  /// The low 32 bits of the scaled time, since only differences are used.
  uint32_t GetScaledMilliseconds() const;

  uint32_t time_per_frame_;
  float scale_ = 1;
  double time_last_;
  uint32_t ms_last_ = 0;
  uint32_t time_accumulator_ = 0;  // Milliseconds not yet stepped.
  ObserverList<ISimTimeObserver> sim_observers_;
  ObserverList<ILagObserver> lag_observers_;
};

}  // namespace Pellix
