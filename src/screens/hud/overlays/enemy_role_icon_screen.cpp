#include "screens/hud/overlays/enemy_role_icon_screen.h"

#include "camera_input/camera_manager.h"
#include "game/game_service.h"
#include "platform/rendering/camera.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void EnemyRoleIconScreen::SetParams(std::string_view sprite_name) {
  sprite_name_ = sprite_name;
  TrySetUpElements();
}

void EnemyRoleIconScreen::TrySetUpElements() const {
  if (sprite_name_.empty() || !IsInstantiated()) return;
  GetElements().GetRoleBgImage().SetVisible(false);
  GetElements().GetRoleImage().SetVisible(false);
  UIUtils::SetSprite(sprite_name_, GetElements().GetRoleImage());
}

void EnemyRoleIconScreen::UpdatePosition(const Vector3& world_position) const {
  if (!IsInstantiated()) return;
  constexpr float kCanvasHeight = 750;
  const Camera& camera = *GameService::Get().CameraManager->MainWorldCamera.GetCam();
  const float distance = Length(world_position - camera.GetObject()->GetPosition());
  const float scale = 2 * camera.GetHalfView(distance).Y / kCanvasHeight;

  GetElements().GetRoleImage().SetVisible(true);
  GetElements().GetRoleElement().SetWorldPosition(world_position);
  GetElements().GetRoleElement().SetLocalScale({scale, scale, scale});
}

}  // namespace Vantor
