/*
 * Keeps a label over a point in the world. StayAt sets the point and shows the label; Show must
 * then run in each frame, since it projects the point through the camera again.
 */
#include "screens/hud/widgets/floating_label.h"

#include "camera_input/camera_manager.h"
#include "game/game_service.h"
#include "platform/rendering/camera.h"
#include "teams/character_utils.h"

namespace Vantor {

void FloatingLabel::StayAt(const Vector3& world_position, Entity* target) {
  world_position_ = world_position;
  target_ = target;
  label_->SetVisible(true);
}

void FloatingLabel::Show(const Vector3& offset, float opacity, float scale) {
  // The stored point is overwritten while the target exists, so the text stays at the last known
  // place when the target goes.
  if (target_) world_position_ = CharacterUtils::GetEntityTargetPosition(*target_.Get());
  const Vector3 point =
      GameService::Get().CameraManager->MainWorldCamera.GetCam()->WorldToViewportPoint(
          world_position_);
  label_->ViewportToAnchoredPosition({point.X, point.Y});
  // The offset is the whole way from the projected point, not a step since the last call.
  label_->SetLocalWorldPosition(label_->GetLocalWorldPosition() + offset);
  Color color = label_->GetColor();
  color.A = opacity;
  label_->SetColor(color);
  label_->SetLocalScale({scale, scale, 1});
}

}  // namespace Vantor
