#include "app/walk/walk_figure.h"

#include <algorithm>

#include "core/utils/engine_utils.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/stance_sim_component.h"
#include "platform/audio/audio_events.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

namespace {

enum Motivation { kIdle, kReady, kRun };

constexpr float kAimSpeed = 100;  // Degrees per second.

/// Degrees to the right of where the model faces.
float GetAim(const Entity& body, const SceneObject& model) {
  const Vector3 target = model.GetRotation().Inverse() *
                         (body.Get<LookSimComponent>()->GetPointOfInterest() - model.GetPosition());
  return Atan2(target.X, target.Z) * DEGREES_PER_RADIAN;
}

}  // namespace

void WalkFigure::OnFrame(float dt) {
  const Entity* body = body_.Get();
  const Ref<Animator> animator = GetObject()->Get<Animator>();
  if (!body || !animator) return;
  const auto& stance = *body->Get<StanceSimComponent>();
  const auto* cover = body->Get<CoverUserComponent>();
  const Motivation motivation = body->Get<MovementViewComponent>()->GetLeg().IsEnroute() ? kRun
                                : stance.IsReady() || stance.IsWarmingUp()               ? kReady
                                                                                         : kIdle;
  animator->SetInteger("Motivation", motivation);
  animator->SetBool("HasCover", cover && cover->IsInCover());
  const float yaw = animator->GetFloat("Yaw");
  const float aim = motivation == kReady ? GetAim(*body, *GetObject()) : 0;
  animator->SetFloat("Yaw", std::clamp(aim, yaw - kAimSpeed * dt, yaw + kAimSpeed * dt));
}

void WalkFigure::OnAnimationEvent(const std::string& name) {
  if (name != "Lfoot" && name != "Rfoot") return;
  AudioEvents::Post(step_sound_, AudioAction::Play, GetObject());
  if (const auto blueprint = As<SceneObject>(dust_asset_.Get()); blueprint && !dust_) {
    dust_ = SceneObject::Copy(blueprint, GetObject());
    EngineUtils::SetLayerRecursively(dust_, GetObject()->GetLayer());
  }
  if (!dust_) return;
  // An effect plays from its start when it becomes active.
  dust_->SetActive(false);
  dust_->SetActive(true);
}

}  // namespace Vantor
