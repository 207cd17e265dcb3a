/*
 * Advances the rotation of living entities and copies the result to their objects. The simulation
 * system turns the simulation object in simulation steps, and the view system lets the view
 * component follow the simulation's rotation in frame time before it turns the visible model. Dead
 * entities keep their last rotation.
 */
#include "combat/motion/rotation_systems.h"

#include "combat/health/health_sim_component.h"
#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/movement/location.h"
#include "entities/movement/rotation_components.h"

namespace Vantor {

void RotationSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  if (!entity.Is(&HealthSimComponent::IsAlive)) return;
  auto& rotation = *entity.Get<RotationSimComponent>();
  rotation.Update(dt);
  const auto* location = entity.Get<LocationSimComponent>();
  if (location) location->GetSimObject()->SetRotation(rotation.GetCurrentFacingRot());
}

void RotationViewSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  if (!entity.Is(&HealthSimComponent::IsAlive)) return;
  const auto* sim = entity.Get<RotationSimComponent>();
  auto* view = entity.Get<RotationViewComponent>();
  const Ref<SceneObject> model = PrimaryAssetComponent::FindObject(entity);
  // The first missing part in this order is the one reported. The frame is then skipped, because
  // the lines below dereference all three.
  const char* missing = !sim     ? "RotationSimComponent"
                        : !view  ? "RotationViewComponent"
                        : !model ? "View SceneObject"
                                 : nullptr;
  if (missing) {
    Debug::LogErrorFormat("[RotationViewSystem] {0} is invalid", missing);
    return;
  }
  view->Update(*sim, dt);
  model->SetRotation(view->GetCurrentFacingRot());
}

}  // namespace Vantor
