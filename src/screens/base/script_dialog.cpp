#include "screens/base/script_dialog.h"

#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/rect_transform.h"

namespace Vantor {

void DialogBox::Place(IElement& box, const DialogPlace& place) {
  const Ref<RectTransform> frame = box.GetSceneObject()->Get<RectTransform>();
  if (!default_) default_ = {frame->GetAnchoredPosition(), box.GetSize()};
  const auto height = static_cast<float>(Screen::GetHeight());

  if (place.Size == Vector2()) {
    box.SetSize(default_->Size);
  } else {
    box.SetPixelWidth(place.Size.X * height);
    box.SetPixelHeight(place.Size.Y * height);
  }

  const Vector3 offset = {place.Position.X * height, place.Position.Y * height, 0};
  if (place.RelativeElement) {
    box.SetWorldPosition(place.RelativeElement->GetWorldPosition());
    box.SetScreenPosition(box.GetScreenPosition() + offset);
  } else if (place.Position == Vector2()) {
    frame->SetAnchoredPosition(default_->Position);
  } else {
    box.SetScreenPosition(offset);
  }
}

}  // namespace Vantor
