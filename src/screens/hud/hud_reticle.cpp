/*
 * Turns combat and camera events into animator states of the reticle, the warning text, the scope
 * and the white-out overlay. The constructor makes all subscriptions, those about aim in
 * ObserveAim, and many of them pass through OnHero, which drops events of other characters. The
 * class keeps no state about the hero: handlers ask for the current one when an event comes, so a
 * swap needs no new subscriptions.
 */
#include "screens/hud/hud_reticle.h"

#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/combat_sheets.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "game/payloads/combat_payloads.h"
#include "screens/hud/hud_utils.h"
#include "teams/character_utils.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

HudReticle::HudReticle(HudElements& elements) : elements_(elements) {
  ObserveAim();

  const std::pair<EventId, std::string_view> refusals[] = {
      {EventId::AbilityWithoutTarget, StringId::ABILITY_WITHOUT_TARGET},
      {EventId::AbilityInvalidTarget, StringId::INVALID_TARGET},
      {EventId::MeleeInvalidTarget, StringId::INVALID_TARGET},
      {EventId::MeleeTargetOutOfRange, StringId::TARGET_OUT_OF_REACH},
      {EventId::MeleeFailedDueToObstacle, StringId::TARGET_BLOCKED_BY_OBSTACLE}};
  for (const auto& [event, reason] : refusals) {
    // The init capture copies the view out of the local array, which is gone by the time an event
    // arrives.
    OnHero(event, [this, id = reason](const Entity&) { ShowReticleMessage(id); });
  }
  events_.OnClient(EventId::ShowReticleMessage,
                   [this](const Boxed<std::string>& id) { ShowReticleMessage(id.Value); });

  // Only zooming in depends on the weapon. Zooming out switches the scope off for any hero, so it
  // doesn't stay on when the hero has changed in between.
  events_.OnClient(EventId::CameraZoomInStarted, [this] {
    const Entity* hero = HudUtils::GetHero().Get();
    if (hero && HasScope(*hero)) HudUtils::SwitchTrigger(elements_.GetSniperScopeElement(), true);
  });
  events_.OnClient(EventId::CameraZoomOutStarted,
                   [this] { HudUtils::SwitchTrigger(elements_.GetSniperScopeElement(), false); });

  // Also updates the overlay after a swap, since the new hero may not be blinded.
  for (const EventId id : {EventId::CharacterBlindStatusChanged, EventId::CharacterActivated}) {
    OnHero(id, [this](const Entity& hero) {
      elements_.GetWhiteOutElement().SetAnimatorBool("show",
                                                     EntityTagUtils::HasTag(hero, "tagBlinded"));
    });
  }
}

void HudReticle::ObserveAim() {
  events_.OnClient(EventId::TargetChanged, [this](const TargetEventInfo& aim) {
    if (HudUtils::IsHero(aim.Targeter)) ShowTarget(aim.Target);
  });
  events_.OnClient(EventId::TargetHit, [this](const TargetEventInfo& hit) {
    const Entity* hero = HudUtils::GetHero().Get();
    // Hits by any member of the hero's tag team count, but hits on things without a
    // CharacterComponent don't.
    if (hero && hit.Targeter && CharacterUtils::IsInSameTagTeam(*hero, *hit.Targeter) &&
        hit.Target && hit.Target->Get<CharacterComponent>()) {
      elements_.GetReticleContainerImage().SetAnimatorTrigger("hit");
    }
  });

  for (const EventId id : {EventId::MeleeAttackStarted, EventId::MeleeDefenseStarted}) {
    OnHero(id, [this](const Entity&) { ShowTargettingReticle(false); });
  }
  for (const EventId id :
       {EventId::MeleeAttackEnded, EventId::MeleeDefenseEnded, EventId::CharacterActivated}) {
    // CharacterActivated also ends the hiding that CharacterAutoSwapStarted began. The target is
    // read from the component, since TargetChanged was ignored for this character until it became
    // the hero.
    OnHero(id, [this](const Entity& hero) {
      ShowTargettingReticle(true);
      if (const auto* aim = hero.Get<TargetSimComponent>()) ShowTarget(aim->GetTarget());
    });
  }
  events_.OnClient(EventId::CharacterAutoSwapStarted, [this](const Entity& player) {
    if (HudUtils::IsHerosPlayer(player)) ShowTargettingReticle(false);
  });
}

bool HudReticle::HasScope(const Entity& character) {
  const auto* weapon = character.Get<WeaponSimComponent>();
  return weapon && Service::GetContentDatabase().GetString(
                       weapon->GetWeaponId(), WeaponsColumnId::ScrimType, "") == "Sniper";
}

void HudReticle::OnHero(EventId id, std::function<void(const Entity&)> callback) {
  // IsHero is tested at each event rather than at subscription, so the callback follows the player
  // to his next hero.
  events_.OnClient(id, [callback = std::move(callback)](const Entity& character) {
    if (HudUtils::IsHero(&character)) callback(character);
  });
}

// Clears the charge and warning flags whether it shows or hides, so neither of them outlasts the
// change.
void HudReticle::ShowTargettingReticle(bool show) const {
  elements_.GetReticleContainerImage().SetVisible(show);
  elements_.GetWarningElement().SetAnimatorBool("ShowCharge", false);
  elements_.GetWarningElement().SetAnimatorBool("isWarning", false);
}

// Null, or a target that is no character, turns the active state off.
void HudReticle::ShowTarget(const Entity* target) const {
  elements_.GetReticleContainerImage().SetAnimatorBool("active",
                                                       target && target->Get<CharacterComponent>());
}

void HudReticle::ShowReticleMessage(std::string_view string_id) const {
  elements_.GetWarningElement().SetAnimatorBool("isWarning", false);
  elements_.GetWarningElement().SetAnimatorTrigger("Notify");
  elements_.GetWarningLabel().SetText(Service::GetLang().Get(string_id));
}

}  // namespace Vantor
