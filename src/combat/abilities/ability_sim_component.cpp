#include "combat/abilities/ability_sim_component.h"

#include <algorithm>

#include "combat/buffs/buff_controller.h"
#include "combat/entity_rand.h"
#include "combat/health/health_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/weapons/target_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/movement/location.h"
#include "game/event_id.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"

namespace Vantor {

void AbilitySimComponent::Initialize(std::string_view character_uid) {
  using Id = AbilitiesColumnId;
  const ContentDatabase& content = Service::GetContentDatabase();
  state_.AbilityUid = content.GetString(character_uid, CharactersColumnId::AbilityId, "");
  const Row& row = content.GetRow(SheetId::Abilities, state_.AbilityUid);
  state_.Type = StringUtils::ParseEnum<AbilityType>(row.GetString(Id::AbilityType, ""));
  state_.BaseCooldown = state_.TotalCooldown = row.GetUint(Id::AbilityCooldown);
  state_.UseLatestTarget = row.GetBool(Id::UseLatestTarget);
  state_.UseTargetLocation = row.GetBool(Id::UseTargetLocation);
  state_.TargetingArc = row.GetFloat(Id::TargetingArc);
  state_.RestrictionTags = row.GetStringArray(Id::RestrictionTags);

  const std::string_view script_id = row.GetString(Id::AbilityScript, "");
  state_.HasAbility = !script_id.empty();
  ScriptSimLoader* loader = GameService::GetSim().ScriptLoader.Get();
  if (!state_.HasAbility || !loader) return;
  loader->LoadScript(*GetAttachedEntity(), ScriptId::ABILITY, script_id, false, {.Rng = rng_});
}

bool AbilitySimComponent::TryActivateAbility() {
  if (!IsEnabled() || IsInCooldown() || IsActive()) return false;
  const Entity* target = ChooseTarget();
  if (state_.UseTargetLocation) {
    const auto* location = target ? target->Get<LocationSimComponent>() : nullptr;
    if (!location) return Refuse(EventId::AbilityWithoutTarget);
    state_.ParamLocation = location->GetGroundPosition();
  }
  if (target && EntityTagUtils::HasAnyTag(*target, state_.RestrictionTags)) {
    return Refuse(EventId::AbilityInvalidTarget);
  }

  state_.Version++;
  const Presence presence(*this);
  SetCooldown(1);
  if (presence) SendEvent(EventId::AbilityActivated);
  return true;
}

Entity* AbilitySimComponent::ChooseTarget() {
  const Entity& self = *GetAttachedEntity();
  const auto* aim = self.Get<TargetSimComponent>();
  if (!aim) return nullptr;
  if (!state_.UseLatestTarget) return aim->GetTarget();

  state_.ParamTarget = nullptr;
  Entity* latest = aim->GetLatestTarget();
  if (!latest || !HealthSimComponent::CanFight(*latest)) return nullptr;
  if (state_.TargetingArc > 0 &&
      TargetingUtils::GetAngleDegToEntity(self, *latest) > state_.TargetingArc / 2) {
    return nullptr;
  }
  state_.ParamTarget = latest;
  state_.ParamHitOffset = aim->GetLatestHitOffset();
  return latest;
}

void AbilitySimComponent::SetCooldown(float pct) {
  const float time = std::clamp(pct, 0.F, 1.F) * static_cast<float>(state_.TotalCooldown);
  state_.RemainingCooldown = Numbers::ToUInt32(static_cast<float>(Numbers::RoundHalfEven(time)));
  SendEvent(EventId::AbilityCooldownSet);
}

void AbilitySimComponent::UpdateTotalCooldown() {
  const float left = state_.TotalCooldown == 0 ? 0
                                               : static_cast<float>(state_.RemainingCooldown) /
                                                     static_cast<float>(state_.TotalCooldown);
  const int total = BuffController::ApplyModifiers(
      BuffModifier::AbilityCooldown, GetAttachedEntity(), static_cast<int>(state_.BaseCooldown));
  state_.TotalCooldown = static_cast<uint32_t>(std::max(total, 0));
  SetCooldown(left);
}

void AbilitySimComponent::Update(uint32_t dt) {
  state_.RemainingCooldown -= std::min(dt, state_.RemainingCooldown);
}

bool AbilitySimComponent::IsActive() const {
  const auto* scripts = GetAttachedEntity()->Get<ScriptComponent>();
  return scripts && scripts->IsRunning(ScriptId::ABILITY);
}

void AbilitySimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(state_.AbilityUid, IsActive(), state_.TotalCooldown, state_.RemainingCooldown,
           state_.Version, state_.ParamTarget, state_.ParamHitOffset, state_.ParamLocation);
  AddRandState(hash, rng_.get());
}

void AbilitySimComponent::OnAttached(Entity&) { rng_ = MakeEntityRand(); }

void AbilitySimComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  state_ = {};
  rng_ = nullptr;
}

}  // namespace Vantor
