#include "platform/ui/mask.h"

#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas_content.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

void Mask::SetOutset(float units) {
  outset_ = units;
  MarkChanged();
}

void Mask::Shape(const Canvas& canvas, CanvasState& state) {
  const Ref<SceneObject> object = GetObject();
  if (const Ref<RectTransform> frame = object->Get<RectTransform>()) {
    state.ClipBelow = GetBoundsOn(canvas, *object, frame->GetRect().Widened(outset_));
  }
}

}  // namespace Pellix::inline Platform
