#include "screens/hud/hud_damage_feedback.h"

#include <algorithm>

#include "combat/health/health_sim_component.h"
#include "core/collections/tuples.h"
#include "entities/characters/character_component.h"
#include "entities/movement/look_sim_component.h"
#include "game/payloads/combat_payloads.h"
#include "platform/math/trigonometry.h"
#include "presentation/projectiles/projectile_view_component.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

static bool DeservesNumber(const EntityDamagedEventInfo& hit) {
  const auto* health = hit.Attacked->Get<HealthSimComponent>();
  return HudUtils::IsHero(hit.Source) && hit.Attacked->Get<CharacterComponent>() && health &&
         !health->IsInvulnerable() && (health->GetMinimumHealth() == 0 || hit.DamageDealt > 0);
}

HudDamageFeedback::HudDamageFeedback(HudElements& elements) : elements_(elements) {
  elements_.GetDamageAmountLabel().SetVisible(false);
  events_.OnClient(EventId::EntityDamaged, [this](const EntityDamagedEventInfo& hit) {
    // A shot that can be seen tells of it again, with the place.
    const auto* shot =
        hit.ProjectileEntity ? hit.ProjectileEntity->Get<ProjectileViewComponent>() : nullptr;
    if (shot && shot->IsActive()) return;
    HandleEntityDamage(hit);
  });
  events_.OnClient(EventId::ProjectileViewEntityDamaged,
                   [this](const EntityDamagedEventInfo& hit) { HandleEntityDamage(hit); });
  events_.OnClient(EventId::HudDamageIndicatorShown, [this](const Boxed<bool>& show) {
    elements_.GetDamageElement().SetAnimatorBool("damage_skrim_on", show.Value);
  });
  frames_.Start([this](float dt) {
    for (DamageTextWrapper& number : numbers_) {
      if (number.IsFlying()) number.Update(dt);
    }
  });
}

void HudDamageFeedback::HandleEntityDamage(const EntityDamagedEventInfo& hit) {
  if (HudUtils::IsHero(hit.Attacked)) return ShowHitTaken(hit);
  if (hit.Attacked && DeservesNumber(hit)) ShowNumber(hit);
}

void HudDamageFeedback::ShowNumber(const EntityDamagedEventInfo& hit) {
  const auto idle = std::ranges::find(numbers_, false, &DamageTextWrapper::IsFlying);
  DamageTextWrapper& number =
      idle != numbers_.end()
          ? *idle
          : numbers_.emplace_back(elements_.GetDamageAmountLabel().CloneLabel(), tunables_);
  number.DamageTriggered(hit);
}

void HudDamageFeedback::ShowHitTaken(const EntityDamagedEventInfo& hit) const {
  if (hit.DamageDealt <= 0) return;
  elements_.GetDamageElement().SetAnimatorTrigger("hurt");
  if (Length(hit.HitDirection) <= 0) return;
  const auto* look = hit.Attacked->Get<LookSimComponent>();
  const float angle =
      GetHitIndicatorAngle(look ? look->GetLookDirection() : Vector3(), hit.HitDirection);
  elements_.GetHitImage().SetLocalRotation(Quaternion::FromEuler({0, 0, angle}));
  elements_.GetHitImage().SetAnimatorTrigger("Show");
}

float HudDamageFeedback::GetHitIndicatorAngle(const Vector3& look, const Vector3& hit_direction) {
  const Vector3 to_attacker = hit_direction * -1;
  return -Atan2(Cross(look, to_attacker).Y, Dot(look, to_attacker)) * DEGREES_PER_RADIAN;
}

}  // namespace Vantor
