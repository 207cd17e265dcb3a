#include "platform/ui/canvas_part.h"

#include <utility>

#include "platform/ui/canvases.h"

namespace Pellix::inline Platform {

void CanvasPart::OnEnable() {
  FollowObject();
  MarkChanged();
}

void CanvasPart::MarkChanged() noexcept {
  if (!std::exchange(is_noted_, true)) Canvases::Note(*this);
}

}  // namespace Pellix::inline Platform
