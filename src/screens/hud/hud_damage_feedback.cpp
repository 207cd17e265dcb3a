/*
 * Turns damage and buff events into flying texts and screen effects. A hit on the hero leads to
 * the flash and the direction indicator, and a hit by him to a number and perhaps a headshot text.
 * Texts are kept in one list per kind, which grows when no idle text is left and is never trimmed.
 * One ticker moves the texts that are flying.
 */
#include "screens/hud/hud_damage_feedback.h"

#include <algorithm>

#include "combat/buffs/buff_events.h"
#include "combat/health/health_sim_component.h"
#include "content/lang.h"
#include "core/collections/tuples.h"
#include "entities/characters/character_component.h"
#include "entities/movement/look_sim_component.h"
#include "game/payloads/combat_payloads.h"
#include "platform/math/trigonometry.h"
#include "presentation/projectiles/projectile_view_component.h"
#include "screens/hud/hud_utils.h"
#include "screens/hud/widgets/hud_player_buff_display.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

/// Brass.
static constexpr Color kCritColor = {0.95F, 0.71F, 0.24F, 1};

// `hit.Attacked` must not be null. A target whose minimum health isn't 0 gets no number for a hit
// that dealt nothing, while with a minimum of 0 even such a hit is shown.
static bool DeservesNumber(const EntityDamagedEventInfo& hit) {
  const auto* health = hit.Attacked->Get<HealthSimComponent>();
  return HudUtils::IsHero(hit.Source) && hit.Attacked->Get<CharacterComponent>() && health &&
         !health->IsInvulnerable() && (health->GetMinimumHealth() == 0 || hit.DamageDealt > 0);
}

HudDamageFeedback::HudDamageFeedback(HudElements& elements) : elements_(elements) {
  // This label is only the template that `Take` clones, so it is never shown itself.
  elements_.GetDamageAmountLabel().SetVisible(false);
  events_.OnClient(EventId::EntityDamaged, [this](const EntityDamagedEventInfo& hit) {
    // A visible shot sends `ProjectileViewEntityDamaged` when it arrives, with the position.
    const auto* shot =
        hit.ProjectileEntity ? hit.ProjectileEntity->Get<ProjectileViewComponent>() : nullptr;
    // Without this return the damage of a visible shot would be shown twice, now and on arrival.
    if (shot && shot->IsActive()) return;
    HandleEntityDamage(hit);
  });
  events_.OnClient(EventId::ProjectileViewEntityDamaged,
                   [this](const EntityDamagedEventInfo& hit) { HandleEntityDamage(hit); });
  events_.OnClient(EventId::HudDamageIndicatorShown, [this](const Boxed<bool>& show) {
    elements_.GetDamageElement().SetAnimatorBool("damage_skrim_on", show.Value);
  });
  events_.OnClient(EventId::BuffUpdated,
                   [this](const BuffUpdateInfo& update) { ShowBuff(update); });
  frames_.Start([this](float dt) {
    // Generic, since the three lists hold different types.
    const auto update = [dt](auto& texts) {
      for (auto& text : texts) {
        if (text.IsFlying()) text.Update(dt);
      }
    };
    update(numbers_);
    update(crits_);
    update(buffs_);
  });
}

void HudDamageFeedback::HandleEntityDamage(const EntityDamagedEventInfo& hit) {
  // Checked first, so damage that the hero does to himself counts as a hit taken and gets no
  // number.
  if (HudUtils::IsHero(hit.Attacked)) return ShowHitTaken(hit);
  if (hit.Attacked && DeservesNumber(hit)) ShowNumber(hit);
}

// Use the returned reference at once: the next call for the same list may add a text and move the
// others in memory. `arguments` matter only when a text is created, not when one is reused.
template <class T, class... Arguments>
T& HudDamageFeedback::Take(std::vector<T>& texts, const Arguments&... arguments) {
  const auto idle = std::ranges::find(texts, false, &T::IsFlying);
  return idle != texts.end()
             ? *idle
             : texts.emplace_back(elements_.GetDamageAmountLabel().CloneLabel(), arguments...);
}

void HudDamageFeedback::ShowNumber(const EntityDamagedEventInfo& hit) {
  Take(numbers_, tunables_).DamageTriggered(hit);
  // Only one headshot text flies at a time, since all pellets of a shot may hit the head.
  if (!hit.IsHeadshot || std::ranges::any_of(crits_, &CritTextWrapper::IsFlying)) return;
  Take(crits_).ShowText(Service::GetLang().Get("hud_headshot"), kCritColor,
                        CharacterUtils::GetEntityTargetPosition(*hit.Attacked));
}

void HudDamageFeedback::ShowBuff(const BuffUpdateInfo& update) {
  // The hero's own buffs are shown in a list.
  if (!update.HasAddedStack() || update.NumStacks > 1 || HudUtils::IsHero(update.Target)) return;
  if (!CharacterUtils::IsCharacterValid(*update.Target)) return;
  // Checked before `Take`, so that a buff without a text doesn't claim a label.
  if (HudPlayerBuffDisplay::GetBuffText(*update.Info).empty()) return;
  Take(buffs_).BuffTriggered(*update.Target, *update.Info);
}

void HudDamageFeedback::ShowHitTaken(const EntityDamagedEventInfo& hit) const {
  if (hit.DamageDealt <= 0) return;
  elements_.GetDamageElement().SetAnimatorTrigger("hurt");
  // A hit without a direction still causes the flash, but there is nothing to point the indicator
  // at.
  if (Length(hit.HitDirection) <= 0) return;
  const auto* look = hit.Attacked->Get<LookSimComponent>();
  const float angle =
      GetHitIndicatorAngle(look ? look->GetLookDirection() : Vector3(), hit.HitDirection);
  elements_.GetHitImage().SetLocalRotation(Quaternion::FromEuler({0, 0, angle}));
  elements_.GetHitImage().SetAnimatorTrigger("Show");
}

// With `look` (0, 0, 1) and a hit travelling along (-1, 0, 0), `to_attacker` is (1, 0, 0). The Y
// of the cross product is 1 and the dot product 0, which gives -90, a quarter turn clockwise. The
// vectors needn't have unit length, since only the ratio of the two products counts.
float HudDamageFeedback::GetHitIndicatorAngle(const Vector3& look, const Vector3& hit_direction) {
  const Vector3 to_attacker = hit_direction * -1;
  return -Atan2(Cross(look, to_attacker).Y, Dot(look, to_attacker)) * DEGREES_PER_RADIAN;
}

}  // namespace Vantor
