/*
 * Builds a canvas that scales with the screen, and places labels on it by a single anchor point.
 */
#include "camera_input/overlays/overlay_canvas.h"

#include <limits>

#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"

namespace Vantor {

OverlayCanvas::OverlayCanvas(std::string_view name) : canvas_(SceneObject::Create(name)) {
  canvas_->Add<Canvas>()->SetSortingOrder(std::numeric_limits<int16_t>::max());
  canvas_->Add<CanvasScaler>()->SetReferenceResolution({800, 600});
}

Ref<Label> OverlayCanvas::AddLabel(std::string_view name, Vector2 anchor, Vector2 position,
                                   Vector2 size) {
  const Ref<SceneObject> object = canvas_->AddChild(name);
  const Ref<RectTransform> rect = object->Add<RectTransform>();
  rect->SetAnchorMin(anchor);
  rect->SetAnchorMax(anchor);
  // Pivot and anchors coincide, so with (1, 0.5) and no offset, the middle of the label's right
  // edge lies on that of the screen.
  rect->SetPivot(anchor);
  rect->SetSize(size);
  rect->SetAnchoredPosition(position);
  return object->Add<Label>();
}

}  // namespace Vantor
