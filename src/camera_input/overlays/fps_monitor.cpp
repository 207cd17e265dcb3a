/*
 * Gathers frame times into samples of at least 0.3 seconds, and reports to the observers whenever
 * one is full. The average comes from a ring of the last 16 samples, and the peak from a separate
 * period of three seconds.
 */
#include "camera_input/overlays/fps_monitor.h"

#include <algorithm>
#include <utility>

#include "core/host/service.h"
#include "core/time/true_time_engine.h"
#include "platform/math/numbers.h"

namespace Pellix {

static constexpr float kSecondsPerSample = 0.3F;
static constexpr float kSecondsPerFramePeak = 3;

FPSMonitor::~FPSMonitor() { Service::GetTrueTime().UnregisterFrameTimeObserver(this); }

Subscription FPSMonitor::RegisterObserver(IFPSMonitorObserver* observer) {
  Service::GetTrueTime().RegisterFrameTimeObserver(this);
  observers_.Add(observer);
  // The subscription may outlive the monitor, hence the check.
  Subscription subscription([self = Ref(this), observer] {
    if (self) self->Unregister(observer);
  });
  Report(*observer);
  return subscription;
}

void FPSMonitor::Unregister(IFPSMonitorObserver* observer) {
  observers_.Remove(observer);
  if (observers_.GetCount() > 0) return;
  Service::GetTrueTime().UnregisterFrameTimeObserver(this);
  // Frames from before a pause must not count after it. The last results stay, and the next
  // observer gets them at once.
  sample_ = {};
  samples_ = {};
}

void FPSMonitor::OnTrueFrameTime(float dt) {
  peak_seconds_ += dt;
  if (peak_seconds_ >= kSecondsPerFramePeak) {
    // The excess is carried over, so that periods don't drift.
    peak_seconds_ -= kSecondsPerFramePeak;
    frame_peak_ = std::exchange(gathered_peak_, 0);
  }
  gathered_peak_ = std::max(gathered_peak_, Numbers::ToInt32(dt * 1000 + 0.5F));

  sample_.FrameCount++;
  sample_.Seconds += dt;
  if (sample_.Seconds < kSecondsPerSample) return;
  current_fps_ = sample_.GetRate();
  samples_[next_sample_++ % samples_.size()] = std::exchange(sample_, {});
  FrameSample all;
  for (const FrameSample& sample : samples_) {
    all.FrameCount += sample.FrameCount;
    all.Seconds += sample.Seconds;
  }
  // Dividing total frames by total seconds weights long samples correctly; unfilled ones add
  // nothing.
  average_fps_ = all.GetRate();
  observers_.Dispatch([this](IFPSMonitorObserver& observer) { Report(observer); });
}

void FPSMonitor::Report(IFPSMonitorObserver& observer) const {
  observer.OnFPSUpdate(current_fps_, average_fps_, frame_peak_);
}

}  // namespace Pellix
