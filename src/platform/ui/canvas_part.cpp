#include "platform/ui/canvas_part.h"

#include "platform/ui/canvas.h"
#include "platform/ui/canvases.h"

namespace Pellix::inline Platform {

void CanvasPart::OnEnable() {
  FollowObject();
  MarkChanged();
}

void CanvasPart::MarkChanged() noexcept {
  if (Canvas* canvas = canvas_.Get()) canvas->GetContent().MarkChanged();
  // It may be on another canvas by now.
  if (!std::exchange(is_noted_, true)) Canvases::Note(*this);
}

}  // namespace Pellix::inline Platform
