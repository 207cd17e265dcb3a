#pragma once

#include <array>

#include "core/collections/observer_list.h"
#include "core/time/time_observers.h"
#include "platform/scenes/ref.h"
#include "platform/system/subscription.h"

namespace Pellix {

class IFPSMonitorObserver {
 public:
  /// `average_fps`: of about five seconds. `frame_peak`: the longest frame of the last full period
  /// of three seconds, in milliseconds.
  virtual void OnFPSUpdate(float current_fps, float average_fps, int frame_peak) = 0;

 protected:
  ~IFPSMonitorObserver() = default;
};

/// Counts frames while it has observers, and reports about three times a second.
class FPSMonitor final : public EngineObject, private ITrueFrameTimeObserver {
 public:
  ~FPSMonitor() override;

  /// Calls the observer at once, with the last values.
  Subscription RegisterObserver(IFPSMonitorObserver* observer);

 private:
  struct FrameSample {
    float GetRate() const { return Seconds > 0 ? static_cast<float>(FrameCount) / Seconds : 0; }

    int FrameCount = 0;
    float Seconds = 0;
  };

  void OnTrueFrameTime(float dt) override;
  void Unregister(IFPSMonitorObserver* observer);
  void Report(IFPSMonitorObserver& observer) const;

  ObserverList<IFPSMonitorObserver> observers_;
  FrameSample sample_;
  std::array<FrameSample, 16> samples_;
  size_t next_sample_ = 0;
  float current_fps_ = 0;
  float average_fps_ = 0;
  float peak_seconds_ = 0;
  int gathered_peak_ = 0;
  int frame_peak_ = 0;
};

}  // namespace Pellix
