/*
 * Keeps two lists of reasons for the danger icon: warnings of shots to come, and lobbed
 * projectiles on their way to the hero. A new entry turns the icon on; it goes off when the last
 * entry is removed, when the hero moves or when the time is up. The creation of a projectile takes
 * the place of its warning. Scripts can also switch the icon directly, without an entry in either
 * list.
 */
#include "screens/hud/hud_danger_alert_view.h"

#include <limits>

#include "combat/projectiles/projectile_entity.h"
#include "game/payloads/hud_payloads.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

static bool IsLobbed(const ProjectileInfo& info) {
  return info.DamageType != ProjectileDamageType::Target &&
         (info.MovementType == ProjectileMovementType::Arc ||
          info.MovementType == ProjectileMovementType::TargetArc);
}

HudDangerAlertView::HudDangerAlertView(HudElements& elements) : elements_(elements) {
  events_.OnClient(EventId::CharacterDeathTriggered, [this](const Entity& character) {
    // The check runs only if a warning was dropped. Otherwise the death of an unrelated character
    // would hide an icon that a script has turned on.
    if (DropWarningOf(&character)) CheckIfDangerIconStillValid();
  });
  events_.OnClient(EventId::HudDangerAlertActive,
                   [this](Object* is_on) { UpdateDangerProximityIcon(is_on != nullptr); });
  events_.OnClient(EventId::HudDangerAlertProjectileWarned,
                   [this](const ProjectileWarningInfo& warning) {
                     OnProjectileWarned(warning.Target, warning.WarningId, warning.Source);
                   });
  events_.OnClient(EventId::ProjectileCreated,
                   [this](const ProjectileCreateInfo& info) { OnProjectileCreated(info); });
  events_.OnClient(EventId::ProjectileHit, [this](const ProjectileEntity& projectile) {
    if (std::erase(danger_projectiles_, &projectile) > 0) CheckIfDangerIconStillValid();
  });
  events_.OnClient(EventId::MovementDirectionsUpdated,
                   [this](const Entity& character) { OnMovementUpdated(character); });
}

// Sent even if the icon is already hidden, so that observers aren't left in the warning state when
// the HUD goes away.
HudDangerAlertView::~HudDangerAlertView() { SendClientEvent(EventId::WarningIconHidden); }

// Ids run from 1 to 2147483647, after which each call returns 0. `OnProjectileCreated` takes 0 to
// mean that the shot had no warning.
uint32_t HudDangerAlertView::GetNextProjectileWarningId() {
  constexpr uint32_t kLast = std::numeric_limits<int32_t>::max();
  return last_warning_id_ < kLast ? ++last_warning_id_ : 0;
}

void HudDangerAlertView::OnProjectileWarned(const Entity* target, uint32_t id, Entity* source) {
  if (!HudUtils::IsHero(target)) return;
  DropWarningOf(source);
  warnings_.push_back({id, EntityHandle(source)});
  UpdateDangerProximityIcon(true);
}

void HudDangerAlertView::OnProjectileCreated(const ProjectileCreateInfo& info) {
  if (info.Shot.WarningId != 0) {
    // The id finds the shot's own warning even if its source no longer exists. The call below also
    // drops one that the same source gave under another id.
    std::erase_if(warnings_, [&](const Warning& each) { return each.Id == info.Shot.WarningId; });
    DropWarningOf(info.Shot.Source);
  }
  if (!IsLobbed(info.Projectile.GetInfo()) || !HudUtils::IsHero(info.Shot.Target)) {
    return CheckIfDangerIconStillValid();
  }
  danger_projectiles_.push_back(&info.Projectile);
  UpdateDangerProximityIcon(true);
}

void HudDangerAlertView::OnMovementUpdated(const Entity& character) {
  // With both lists empty, movement must not hide an icon that a script has turned on, nor send an
  // event at each update.
  if (!HudUtils::IsHero(&character) || (danger_projectiles_.empty() && warnings_.empty())) return;
  danger_projectiles_.clear();
  warnings_.clear();
  UpdateDangerProximityIcon(false);
}

bool HudDangerAlertView::DropWarningOf(const Entity* source) {
  return std::erase_if(warnings_,
                       [source](const Warning& each) { return each.Source.Get() == source; }) > 0;
}

void HudDangerAlertView::CheckIfDangerIconStillValid() {
  if (warnings_.empty() && danger_projectiles_.empty()) UpdateDangerProximityIcon(false);
}

void HudDangerAlertView::UpdateDangerProximityIcon(bool show) {
  elements_.GetDangerAlertElement().SetAnimatorBool("isWarningDanger", show);
  // Stopped first, so that an earlier warning can't cut a later one short: with warnings at 0 and
  // 2 seconds, the icon stays until 5. The time-out hides the icon but leaves the lists as they
  // are.
  time_out_.Stop();
  if (show) time_out_.Start(MAX_TIME_PER_WARNING, [this] { UpdateDangerProximityIcon(false); });
  // Sent at each call, even if the icon's state is the same as before, so observers must cope with
  // repeats.
  SendClientEvent(show ? EventId::WarningIconDisplayed : EventId::WarningIconHidden);
}

}  // namespace Vantor
