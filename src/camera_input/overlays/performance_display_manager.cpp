/*
 * Turns the monitor's reports into three coloured labels, which change for as long as the view
 * exists.
 */
#include "camera_input/overlays/performance_display_manager.h"

#include "platform/text/format.h"

namespace Vantor {
namespace {

// Good values are white, bearable ones yellow and others red: 22 fps gives yellow at size 17.
void ShowValue(Label& label, const std::string& text, bool is_good, bool is_bearable) {
  label.SetText(text);
  label.SetColor({1, is_bearable ? 1.0F : 0, is_good ? 1.0F : 0, 1});
  label.SetFontSize(is_good ? 14 : is_bearable ? 17 : 22);
}

}  // namespace

// Registering calls `OnFPSUpdate` at once, so the labels must exist by then. `updates_` is
// therefore declared last, which also ends the updates before the labels go.
FPSView::FPSView(FPSMonitor& monitor) : updates_(monitor.RegisterObserver(this)) {}

Ref<Label> FPSView::AddLine(std::string_view name, float height) {
  const Ref<Label> label = canvas_.AddLabel(name, {1, 0.5F}, {0, height}, {150, 30});
  label->SetAlignment(TextAnchor::MiddleRight);
  return label;
}

void FPSView::OnFPSUpdate(float current_fps, float average_fps, int frame_peak) {
  ShowValue(*fps_label_, Format("{0:F2} fps", current_fps), current_fps > 25, current_fps > 20);
  ShowValue(*average_fps_label_, Format("{0:F2} avgFps", average_fps), average_fps > 25,
            average_fps > 20);
  ShowValue(*frame_peak_label_, Format("{0}ms fPeak", frame_peak), frame_peak < 40,
            frame_peak < 50);
}

}  // namespace Vantor
