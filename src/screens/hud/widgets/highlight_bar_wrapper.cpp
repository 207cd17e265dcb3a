/*
 * Shows the health bar and lets its red fill sink toward the real health. The ticker for this runs
 * only while the bar is visible.
 */
#include "screens/hud/widgets/highlight_bar_wrapper.h"

#include <algorithm>

#include "ui/widgets/ui_utils.h"

namespace Vantor {

HighlightBarWrapper::HighlightBarWrapper(const Elements& elements) : elements_(elements) {
  elements_.Container.SetVisible(false);
}

void HighlightBarWrapper::ShowBar(bool show) {
  // A repeated call must not reach SkipDrain, which would cut short a drain in progress.
  if (elements_.Container.IsVisible() == show) return;
  elements_.Container.SetVisible(show);
  // Health set after this call drains from the old fill, unless the caller skips the drain again.
  SkipDrain();
  if (!show) return drain_.Stop();
  drain_.Start([this](float dt) {
    // From 0.8 toward a fill of 0.5, a frame of 0.1 seconds gives 0.71. The maximum also lifts the
    // red fill at once when health rises.
    elements_.RedFill.SetFillAmount(
        std::max(elements_.RedFill.GetFillAmount() - RED_FILL_REDUCTION_RATE * dt,
                 elements_.Fill.GetFillAmount()));
  });
}

void HighlightBarWrapper::PositionBar(const Vector3& viewport_point) const {
  elements_.Container.ViewportToAnchoredPosition({viewport_point.X, viewport_point.Y});
}

void HighlightBarWrapper::SetIcon(std::string_view sprite_name) const {
  elements_.IconContainer.SetVisible(!sprite_name.empty());
  if (!sprite_name.empty()) UIUtils::SetSprite(sprite_name, elements_.Icon);
}

}  // namespace Vantor
