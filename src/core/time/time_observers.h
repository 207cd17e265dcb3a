#pragma once

#include <cstdint>

namespace Pellix {

// The callbacks of the time engines. Observers register with the engine and unregister before they
// are destroyed.

class ISimTimeObserver {
 public:
  /// One step of the simulation, in milliseconds.
  virtual void OnSimTime(uint32_t dt) = 0;

 protected:
  ~ISimTimeObserver() = default;
};

class ILagObserver {
 public:
  /// Simulation time that was dropped instead of stepped.
  virtual void OnTimeLost(uint32_t milliseconds) = 0;

 protected:
  ~ILagObserver() = default;
};

class IViewFrameTimeObserver {
 public:
  /// Scaled seconds of the frame, less what the simulation lost.
  virtual void OnViewFrameTime(float dt) = 0;

 protected:
  ~IViewFrameTimeObserver() = default;
};

class IViewPhysicsTimeObserver {
 public:
  /// One sub-step of view time, in seconds.
  virtual void OnViewPhysicsTime(float dt) = 0;

 protected:
  ~IViewPhysicsTimeObserver() = default;
};

class IViewClockTimeObserver {
 public:
  /// Whole seconds of view time that have gathered since the last call.
  virtual void OnViewClockTime(int seconds) = 0;

 protected:
  ~IViewClockTimeObserver() = default;
};

class ITrueFrameTimeObserver {
 public:
  /// Real seconds since the last frame.
  virtual void OnTrueFrameTime(float dt) = 0;

 protected:
  ~ITrueFrameTimeObserver() = default;
};

class ITruePhysicsTimeObserver {
 public:
  /// One sub-step of real time, in seconds.
  virtual void OnTruePhysicsTime(float dt) = 0;
  /// The seconds that remain of a very long frame after its last sub-step.
  virtual void OnTruePhysicsTimeSkipped(float dt) = 0;

 protected:
  ~ITruePhysicsTimeObserver() = default;
};

class ITrueClockTimeObserver {
 public:
  /// Whole real seconds that have gathered since the last call.
  virtual void OnTrueClockTime(int seconds) = 0;

 protected:
  ~ITrueClockTimeObserver() = default;
};

class IBackendClockTimeObserver {
 public:
  /// Whole real seconds that have gathered since the last call.
  virtual void OnBackendClockTime(int seconds) = 0;

 protected:
  ~IBackendClockTimeObserver() = default;
};

/// Adds up time, and returns it in whole seconds.
class SecondCounter {
 public:
  /// Adds `dt` seconds, and returns the whole ones; the fraction is kept for the next call.
  int Add(float dt) {
    gathered_ += dt;
    if (gathered_ < 1) return 0;
    const int seconds = static_cast<int>(gathered_);
    gathered_ -= static_cast<float>(seconds);
    return seconds;
  }

 private:
  float gathered_ = 0;
};

}  // namespace Pellix
