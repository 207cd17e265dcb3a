#include "platform/ui/canvas_group.h"

#include <utility>
#include <vector>

#include "platform/scenes/scene_object.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

void CanvasGroup::SetInteractable(bool interactable) {
  if (std::exchange(is_interactable_, interactable) == interactable) return;
  std::vector<Ref<Selectable>> controls;
  GetObject()->FindAll(controls);
  for (const Ref<Selectable>& control : controls) {
    if (!control) continue;
    GetAlpha() > 0 ? control->Refresh(/*instant=*/false) : control->Appear();
  }
}

}  // namespace Pellix::inline Platform
