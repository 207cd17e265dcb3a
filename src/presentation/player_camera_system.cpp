/*
 * Moves the main world camera with the entity's scene object, and leaves the camera alone while
 * the entity has none.
 */
#include "presentation/player_camera_system.h"

#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "game/game_service.h"

namespace Vantor {

void PlayerCameraSystem::OnSystemViewFrameTime(float, Entity& entity) {
  if (const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(entity)) {
    GameService::Get().CameraManager->MainWorldCamera.UpdatePosition(model->GetPosition());
  }
}

}  // namespace Vantor
