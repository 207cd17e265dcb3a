// This file implements changing weapons and handling the trigger. Updates and shots are implemented
// in `weapon_firing.cpp`.

#include "combat/weapons/weapon_sim_component.h"

#include "combat/buffs/buff_controller.h"
#include "combat/entity_rand.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/presence.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"

namespace Vantor {

void WeaponSimComponent::Initialize(std::string_view character_uid) {
  const auto ids =
      Service::GetContentDatabase().GetStringArray(character_uid, CharactersColumnId::WeaponIds);
  if (ids.empty()) return;
  state_.WeaponIds = ids;
  state_.CurrentWeaponIndex = 0;
  ChangeWeapon(ids.front());
}

void WeaponSimComponent::ChangeWeapon(std::string_view weapon_id, bool reset_heat_and_cooldown) {
  const Presence presence(*this);
  if (!UpdateWeaponData(weapon_id) || !presence) return;
  if (reset_heat_and_cooldown) {
    CancelWeapon();
    if (!presence) return;
    heat_ = {};
    state_.CooldownTimer = 0;
  }
  state_.SwitchesWhenProcessingIsOver = false;
  UpdateTotalHeatPerShot();
  UpdateTotalNormalCoolingRate();
  UpdateTotalOverheatCoolingRate();
  SendEvent(EventId::WeaponChanged);
}

void WeaponSimComponent::SwitchToNextWeapon() {
  if (state_.WeaponIds.size() < 2) return;
  state_.CurrentWeaponIndex = (state_.CurrentWeaponIndex + 1) % state_.WeaponIds.size();
  ChangeWeapon(state_.WeaponIds[state_.CurrentWeaponIndex], false);
}

bool WeaponSimComponent::UpdateWeaponData(std::string_view weapon_id) {
  weapon_id_ = weapon_id;
  const std::optional<WeaponInfo> info = WeaponInfo::Read(weapon_id);
  state_.HasWeapon = info.has_value();
  if (!info) return false;
  info_ = *info;
  charge_.Pct = info_.IsChargeShot ? 0 : 1;

  ScriptSimLoader* scripts = GameService::GetSim().ScriptLoader.Get();
  if (!scripts) return true;
  const Presence presence(*this);
  scripts->UnloadScript(*GetAttachedEntity(), ScriptId::WEAPON);
  if (presence && !info_.FireScriptId.empty()) {
    scripts->LoadScript(*GetAttachedEntity(), ScriptId::WEAPON, info_.FireScriptId, false,
                        {.Rng = rng_});
  }
  return true;
}

int WeaponSimComponent::ApplyBuffs(BuffModifier kind, int value) const {
  return BuffController::ApplyModifiers(kind, GetAttachedEntity(), value);
}

void WeaponSimComponent::UpdateTotalHeatPerShot() {
  heat_.PerShot = ApplyBuffs(BuffModifier::WeaponHeatGeneration, info_.HeatPerShot);
}

void WeaponSimComponent::UpdateTotalNormalCoolingRate() {
  heat_.NormalCoolingPerSec =
      ApplyBuffs(BuffModifier::WeaponNormalCooling, info_.NormalCoolingPerSec);
}

void WeaponSimComponent::UpdateTotalOverheatCoolingRate() {
  heat_.OverheatCoolingPerSec =
      ApplyBuffs(BuffModifier::WeaponOverheatCooling, info_.OverheatCoolingPerSec);
}

bool WeaponSimComponent::OnTriggerWeapon() {
  if (info_.IsChargeShot) return StartChargingUp();
  // A press that starts automatic fire must always be sent to the server or the clients, even if
  // the weapon can't fire yet.
  const bool starts_auto_fire = info_.IsAutoFire && !trigger_.IsHeld();
  if (starts_auto_fire) trigger_.Hold();
  const bool can_queue = IsEnabled() && (info_.CanQueueAttack || IsCooledDown());
  const bool counts =
      starts_auto_fire || (can_queue && !trigger_.IsQueued() &&
                           state_.CooldownTimer < WeaponTrigger::QUEUED_ATTACK_LIFETIME);
  if (counts) NotePress();
  if (can_queue) QueueAttack();
  return counts;
}

static void NoteOrder(const Entity& entity, const CombatOrderLog::Entry& order) {
  auto* stance = entity.Get<StanceSimComponent>();
  if (stance) stance->GetOrders().Note(order);
}

void WeaponSimComponent::NotePress() {
  state_.Shots = 0;
  state_.IsReleaseDue = info_.IsAutoFire || info_.IsChargeShot;
  NoteOrder(*GetAttachedEntity(), {CombatOrder::Attack, ++state_.QueuedAttackVersion});
}

void WeaponSimComponent::NoteRelease() {
  NoteOrder(*GetAttachedEntity(),
            {CombatOrder::Release, ++state_.ReleasedAttackVersion, GetPressYield()});
  state_.Shots = 0;
}

int WeaponSimComponent::GetPressYield() const {
  return IsChargingUp() ? Numbers::ToInt32(charge_.Pct * 100) : state_.Shots;
}

void WeaponSimComponent::QueueAttack() {
  trigger_.Queue();
  const Presence presence(*this);
  RaiseWeapon();
  if (presence && GetAttachedEntity()->Is(&StanceSimComponent::IsReady)) NoteIfReady();
}

void WeaponSimComponent::RaiseWeapon() {
  if (auto* stance = GetAttachedEntity()->Get<StanceSimComponent>()) stance->TransitionToReady();
}

void WeaponSimComponent::NoteIfReady() {
  if (!IsReady()) return;
  state_.GotCancelled = false;
  state_.AttackVersion++;
}

bool WeaponSimComponent::StartChargingUp() {
  if (!IsEnabled() || !IsCooledDown() || !trigger_.IsFree()) return false;
  NotePress();
  const Presence presence(*this);
  RaiseWeapon();
  if (!presence) return true;
  trigger_.Charge();
  charge_ = {};
  PlayChargeTimeline(info_.ChargeUpStartTimeline);
  if (presence) SendClientEvent(EventId::WeaponStartChargingUp, *GetAttachedEntity());
  return true;
}

void WeaponSimComponent::OnWeaponReleased() {
  // Reports the release to the peers (server or clients), even if the weapon has already stopped
  // firing, for instance after overheating.
  if (!std::exchange(state_.IsReleaseDue, false)) return;
  NoteRelease();
  Release(true);
}

void WeaponSimComponent::Release(bool fires) {
  const bool was_charging = IsChargingUp();
  trigger_.Release(fires && (!was_charging || charge_.Pct >= info_.MinChargePct));
  if (!was_charging) return;
  if (!trigger_.IsQueued()) UpdateCooldown();
  PlayChargeTimeline(info_.ChargeUpEndTimeline);
}

void WeaponSimComponent::CancelWeapon() {
  const Presence presence(*this);
  const bool was_attacking = IsAttacking();
  state_.Shots = 0;
  Release(false);
  if (!was_attacking || !presence) return;
  state_.GotCancelled = true;
  CancelTimeline(state_.CurrentTimelineId);
  if (!presence) return;
  auto* scripts = GetAttachedEntity()->Get<ScriptComponent>();
  if (scripts && scripts->IsRunning(ScriptId::WEAPON)) scripts->StopScript(ScriptId::WEAPON);
}

bool WeaponSimComponent::IsProcessingAttack() const {
  if (state_.CurrentTimelineId != TimelineId::INVALID) return true;
  const auto* scripts = GetAttachedEntity()->Get<ScriptComponent>();
  return scripts && scripts->IsRunning(ScriptId::WEAPON);
}

void WeaponSimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(weapon_id_, heat_, charge_, state_.CurrentWeaponIndex, state_.HasWeapon,
           state_.SwitchesWhenProcessingIsOver, state_.CooldownTimer, trigger_, state_.GotCancelled,
           state_.QueuedAttackVersion, state_.ReleasedAttackVersion, state_.IsReleaseDue,
           state_.AttackVersion, state_.CurrentTimelineId != TimelineId::INVALID,
           state_.ChargeUpTimelineId != TimelineId::INVALID, state_.WeaponOffset);
  AddRandState(hash, rng_.get());
}

void WeaponSimComponent::OnAttached(Entity&) { rng_ = MakeEntityRand(); }

void WeaponSimComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  if (auto* scripts = GameService::GetSim().ScriptLoader.Get()) {
    scripts->UnloadScript(entity, ScriptId::WEAPON);
  }
  state_ = {};
  weapon_id_.clear();
  info_ = {};
  trigger_ = {};
  heat_ = {};
  charge_ = {};
  rng_.reset();
}

}  // namespace Vantor
