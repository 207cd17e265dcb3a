#pragma once

#include <optional>

#include "camera_input/overlays/fps_monitor.h"
#include "camera_input/overlays/overlay_canvas.h"

namespace Vantor {

/// Shows three values of the frame rate at the right edge, the larger and redder the worse they
/// are.
class FPSView final : private IFPSMonitorObserver {
 public:
  explicit FPSView(FPSMonitor& monitor);

 private:
  void OnFPSUpdate(float current_fps, float average_fps, int frame_peak) override;
  Ref<Label> AddLine(std::string_view name, float height);

  OverlayCanvas canvas_{"PerformanceDisplay"};
  Ref<Label> fps_label_ = AddLine("fpsLabel", 15);
  Ref<Label> average_fps_label_ = AddLine("averageFpsLabel", -15);
  Ref<Label> frame_peak_label_ = AddLine("framePeakLabel", -45);
  Subscription updates_;
};

/// Owns the game's frame-rate monitor, and shows its values on request.
class PerformanceDisplayManager {
 public:
  FPSMonitor& GetFPSMonitor() { return monitor_; }

  void DisplayFPS() {
    if (!view_) view_.emplace(monitor_);
  }
  void HideFPS() { view_.reset(); }
  bool IsFPSDisplayed() const { return view_.has_value(); }

 private:
  FPSMonitor monitor_;
  std::optional<FPSView> view_;
};

}  // namespace Vantor
