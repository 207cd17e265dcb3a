/*
 * Applies an animation's displacement to a canvas object. `Show` compares each part with the
 * displacement shown last and writes only what differs. Position and size change by the
 * difference, while rotation, scale and active state are derived from the values that the
 * constructor captured.
 */
#include "platform/animation/animated_rect.h"

#include <utility>

#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

// Compares exactly. Opposite quaternions describe the same rotation but count as different, which
// merely causes an extra write.
static bool IsSame(const Quaternion& a, const Quaternion& b) {
  return a.X == b.X && a.Y == b.Y && a.Z == b.Z && a.W == b.W;
}

static void SetOpacity(const SceneObject& object, float opacity) {
  if (const Ref<CanvasGroup> group = object.Get<CanvasGroup>()) return group->SetAlpha(opacity);
  if (const Ref<Graphic> graphic = object.Get<Graphic>()) graphic->SetTintAlpha(opacity);
}

static void SetTint(const SceneObject& object, const Vector3& tint) {
  const Ref<Graphic> graphic = object.Get<Graphic>();
  if (graphic) {
    // Alpha is left out of the fade because `SetOpacity` controls it.
    graphic->CrossFadeColor({tint.X, tint.Y, tint.Z, 1}, 0, /*ignores_time_scale=*/true,
                            /*fades_alpha=*/false);
  }
}

// The object must be at rest here, since its present rotation, scale and active state become the
// base for later displacements.
AnimatedRect::AnimatedRect(const Ref<RectTransform>& frame)
    : frame_(frame),
      rotation_(frame->GetObject()->GetLocalRotation()),
      scale_(frame->GetObject()->GetLocalScale()),
      is_active_(frame->GetObject()->IsActive()) {}

void AnimatedRect::Repoint(const CopiedObjects& copies) { copies.Repoint(frame_); }

void AnimatedRect::Show(const Displacement& displacement) {
  if (!frame_) return;
  SceneObject& object = *frame_->GetObject();
  const Displacement last = std::exchange(shown_, displacement);
  if (shown_.Move != last.Move) {
    // If the offset goes from 10 to 15, this adds 5, so a move made by other code in between is
    // kept.
    object.SetLocalPosition(object.GetLocalPosition() + (shown_.Move - last.Move));
  }
  if (!IsSame(shown_.Turn, last.Turn)) object.SetLocalRotation(rotation_ * shown_.Turn);
  if (shown_.Stretch != last.Stretch) object.SetLocalScale(Scale(scale_, shown_.Stretch));
  if (shown_.Growth != last.Growth) {
    frame_->SetSizeDelta(frame_->GetSizeDelta() + (shown_.Growth - last.Growth));
  }
  if (shown_.Opacity != last.Opacity) SetOpacity(object, shown_.Opacity);
  if (shown_.Tint != last.Tint) SetTint(object, shown_.Tint);
  if (shown_.Switch != last.Switch) {
    // Zero restores the captured state, a positive value activates the object and a negative one
    // deactivates it.
    object.SetActive(shown_.Switch == 0 ? is_active_ : shown_.Switch > 0);
  }
}

}  // namespace Pellix::inline Platform
