/*
 * Builds a character's aim assist sphere, moves it with the posture and switches it off at the
 * character's death.
 */
#include "combat/limbs/aim_assist_component.h"

#include "camera_input/camera_layer.h"
#include "combat/limbs/character_limb_sim_component.h"

namespace Vantor {

void AimAssistComponent::SetUp(SceneObject& model) {
  // A repeated call would add a second sphere and a second observer.
  if (object_) return;
  const float height = GetAttachedEntity()->Get<CharacterLimbSimComponent>()->GetAimAssistHeight();
  object_ = model.AddChild(AIM_ASSIST_OBJECT_NAME);
  object_->SetLayer(CameraLayer::AIMASSIST);
  // With the radius equal to the centre's height, the sphere just reaches the model's root.
  object_->Add<SphereCollider>()->SetRadius(height);
  SetVerticalPosition(height);
  events_.OnSim(EventId::CharacterDeathTriggered, [this](const Entity& dead) {
    // The event also arrives for other characters.
    if (&dead == GetAttachedEntity()) SetEnabled(false);
  });
}

void AimAssistComponent::SetVerticalPosition(float y) {
  if (object_) object_->SetLocalPosition(Vector3::Up() * y);
}

}  // namespace Vantor
