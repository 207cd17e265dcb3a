#include <algorithm>

#include "combat/player_orders.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/presence.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/math/numbers.h"

namespace Vantor {

void WeaponSimComponent::Update(float dt) {
  const Presence presence(*this);
  if (state_.SwitchesWhenProcessingIsOver && !IsProcessingAttack()) {
    state_.SwitchesWhenProcessingIsOver = false;
    SwitchToNextWeapon();
    if (!presence) return;
  }
  trigger_.Wait(dt);
  if (heat_.Cool(dt)) Announce(EventId::WeaponCooled, info_.PostCooldownAction);
  if (!presence) return;
  ApplyCooldown(dt);
  if (info_.IsChargeShot) ApplyChargeUp(dt);

  if (CanFire()) Fire();
  if (presence && !info_.IsChargeShot) SendEvent(EventId::WeaponHeatUpdated);
}

void WeaponSimComponent::ApplyCooldown(float dt) {
  if (IsCooledDown()) return;
  state_.CooldownTimer -= dt;
  NoteIfReady();
}

void WeaponSimComponent::ApplyChargeUp(float dt) {
  if (IsChargingUp()) {
    charge_.Grow(dt, info_.ChargeTime);
  } else if (!IsCooledDown()) {
    // Limited to 1, because the previous weapon or a buff may have caused a longer cooldown.
    charge_.Pct = std::min(state_.CooldownTimer / info_.Cooldown, 1.0F);
  } else if (!trigger_.IsQueued()) {
    charge_.Pct = 0;
  }
}

void WeaponSimComponent::SetHeatValue(float heat) {
  if (info_.IsChargeShot) return;
  if (heat_.Set(heat)) Announce(EventId::WeaponOverHeated, info_.OverheatAction);
}

bool WeaponSimComponent::CanFire() const {
  // `IsAllowed` is checked again, because the character may have started to run since the trigger
  // was pressed.
  return IsReady() && IsEnabled() && GetAttachedEntity()->Is(&StanceSimComponent::IsReady) &&
         PlayerOrders::IsAllowed(*GetAttachedEntity(), HeroOrder::Fire) &&
         !(info_.IsBlockWeaponWhileProcessing && IsProcessingAttack());
}

void WeaponSimComponent::Fire() {
  const Presence presence(*this);
  PlayTimeline<&State::CurrentTimelineId>(info_.FireAction,
                                          {.DamageRng = rng_, .ChargePct = charge_.Pct});
  if (presence) OnShotFired();
}

void WeaponSimComponent::OnShotFired() {
  const Presence presence(*this);
  SetHeatValue(heat_.Value + static_cast<float>(heat_.PerShot));
  if (!presence) return;
  if (heat_.Value >= MAX_HEAT) Release(false);
  UpdateCooldown();
  trigger_.Unqueue();
  state_.Shots++;
  SendEvent(EventId::WeaponShotFired);
  if (!presence) return;

  // Switching weapons unloads the script of this shot, so the switch may have to wait until the
  // shot is over.
  if (info_.IsBlockWeaponWhileProcessing || !info_.FireScriptId.empty()) {
    state_.SwitchesWhenProcessingIsOver = GetNumWeapons() > 1;
  } else {
    SwitchToNextWeapon();
  }
}

void WeaponSimComponent::UpdateCooldown() {
  constexpr float kMillisecondsPerSecond = GameUtils::S_TO_MS;
  // Shots can only be fired in simulation steps, so they may be slightly late. To keep the rate of
  // fire, the delay is subtracted from the next cooldown.
  const float seconds =
      info_.IsChargeShot
          ? charge_.Pct * info_.Cooldown
          : std::max(info_.Cooldown + std::min(state_.CooldownTimer, 0.0F), GameUtils::MS_TO_S);
  const int milliseconds =
      ApplyBuffs(BuffModifier::WeaponCooldown, Numbers::ToInt32(seconds * kMillisecondsPerSecond));
  state_.CooldownTimer = static_cast<float>(milliseconds) / kMillisecondsPerSecond;
}

template <uint32_t WeaponSimComponent::State::*field>
void WeaponSimComponent::PlayTimeline(std::string_view timeline, TimelineParameters parameters) {
  const Presence presence(*this);
  CancelTimeline(state_.*field);
  if (!presence || timeline.empty()) return;
  TimelineSimManager& timelines = *GameService::GetSim().TimelineManager;
  state_.*field =
      timelines.CreateTimelineAction(*GetAttachedEntity(), timeline, std::move(parameters));
  timelines.StartTimelineAction(state_.*field, [](uint32_t id, Entity* entity) {
    auto* weapon = entity ? entity->Get<WeaponSimComponent>() : nullptr;
    if (weapon && weapon->state_.*field == id) weapon->state_.*field = TimelineId::INVALID;
  });
}

void WeaponSimComponent::PlayChargeTimeline(std::string_view timeline) {
  if (!timeline.empty()) PlayTimeline<&State::ChargeUpTimelineId>(timeline, {});
}

void WeaponSimComponent::CancelTimeline(uint32_t& id) {
  if (id == TimelineId::INVALID) return;
  GameService::GetSim().TimelineManager->CancelTimeline(std::exchange(id, TimelineId::INVALID));
}

void WeaponSimComponent::Announce(EventId event, std::string_view timeline) {
  const Presence presence(*this);
  SendEvent(event);
  if (!presence || timeline.empty()) return;
  GameService::GetSim().TimelineManager->TriggerTimelineAction(*GetAttachedEntity(), timeline);
}

}  // namespace Vantor
