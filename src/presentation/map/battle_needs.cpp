#include "presentation/map/battle_needs.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/vantor.h"
#include "network/replication/network_manager.h"
#include "presentation/timelines/action_factory.h"
#include "presentation/timelines/view_actions.h"

namespace Vantor {
namespace {

std::string_view ReadId(std::string_view uid, Column column) {
  return Service::GetContentDatabase().GetString(uid, column, "");
}

std::span<const std::string_view> ReadIds(std::string_view uid, Column column) {
  return Service::GetContentDatabase().GetStringArray(uid, column);
}

}  // namespace

void BattleNeeds::RegisterCharacter(std::string_view character_id, int num_preload) {
  if (character_id.empty()) return;
  int& copies = character_copies_[std::string(character_id)];
  copies = std::max(copies, num_preload);
  if (!characters_.Add(character_id)) return;

  using Columns = CharactersColumnId;
  const auto read = [&](Column column) { return ReadId(character_id, column); };
  for (const Column timeline : {Columns::OnDeathTimeline, Columns::OnActiveTimeline,
                                Columns::OnDeactivateTimeline, Columns::OnFootstepTimeline}) {
    RegisterTimeline(read(timeline));
  }
  for (const Column weapon : {Columns::MeleeWeaponId, Columns::MeleeDefenseWeaponId}) {
    RegisterTimeline(ReadId(read(weapon), MeleeWeaponsColumnId::TimelineUid));
  }
  RegisterAsset(read(Columns::AnimationAssetBattle));
  RegisterScript(
      ReadId(read(Columns::ScriptComponentDataUid), ScriptComponentDataColumnId::ScriptId));
  for (const Column ability : {Columns::AbilityId, Columns::CoverAbilityId,
                               Columns::PassiveAbilityId, Columns::DestinyAbilityId}) {
    RegisterScript(ReadId(read(ability), AbilitiesColumnId::AbilityScript));
  }
  for (const std::string_view weapon : ReadIds(character_id, Columns::WeaponIds)) {
    RegisterWeapon(weapon);
  }
  // The AI runs in the authoritative simulation, whichever simulation is current now.
  if (NetworkManager::GetCurrentMode() != NetworkMode::Client) {
    RegisterBehavior(read(Columns::BehaviorUid));
  }
}

void BattleNeeds::RegisterWeapon(std::string_view weapon_id) {
  using Columns = WeaponsColumnId;
  RegisterScript(ReadId(weapon_id, Columns::FireScriptId));
  for (const Column timeline :
       {Columns::FireAction, Columns::OverheatAction, Columns::PostCooldownAction,
        Columns::ChargeUpStartTimeline, Columns::ChargeUpEndTimeline}) {
    RegisterTimeline(ReadId(weapon_id, timeline));
  }
}

void BattleNeeds::RegisterPreloadPlayerCharacterData(const PlayerSelections& selections) {
  for (const BattlePlayerSelectionInfo& selection : selections) {
    for (const auto& character : selection.Characters) {
      RegisterCharacter(character->Uid.value_or(""));
    }
    for (const std::string_view troop : ReadIds(selection.Squad, SquadsColumnId::Characters)) {
      RegisterCharacter(troop);
    }
  }
}

void BattleNeeds::RegisterDynamicObject(std::string_view dynamic_object_id) {
  if (!dynamic_objects_.Add(dynamic_object_id)) return;
  using Columns = DynamicObjectsColumnId;
  const auto read = [&](Column column) { return ReadId(dynamic_object_id, column); };
  RegisterAsset(read(Columns::AssetName));
  RegisterScript(
      ReadId(read(Columns::ScriptComponentDataUid), ScriptComponentDataColumnId::ScriptId));
  for (const std::string_view piece :
       ReadIds(read(Columns::DamageableComponentDataUid),
               DamageableComponentDataColumnId::DamageablePieceDataUid)) {
    RegisterActions(ReadIds(piece, DamageablePieceDataColumnId::DamagedActions));
    RegisterActions(ReadIds(piece, DamageablePieceDataColumnId::DestroyedActions));
  }
}

void BattleNeeds::RegisterProjectile(std::string_view projectile_id) {
  if (!projectiles_.Add(projectile_id)) return;
  unread_projectiles_.emplace_back(projectile_id);
  // Only the outermost call reads the content, since a chain of projectiles may be too long for
  // recursion.
  if (unread_projectiles_.size() > 1) return;
  for (size_t i = 0; i < unread_projectiles_.size(); i++) {
    Debug::Guard([&] { RegisterNeedsOfProjectile(std::string(unread_projectiles_[i])); });
  }
  unread_projectiles_.clear();
}

void BattleNeeds::RegisterNeedsOfProjectile(std::string_view projectile_id) {
  using Columns = ProjectilesColumnId;
  for (const std::string_view buff : ReadIds(projectile_id, Columns::BuffIds)) {
    RegisterScript(ReadId(buff, BuffsColumnId::ApplyScriptId));
    RegisterBuff(buff);
  }
  RegisterDynamicObject(ReadId(projectile_id, Columns::HitSpawnId));
  for (const Column actions :
       {Columns::ReachedActions, Columns::HitActions, Columns::SpawnActions}) {
    RegisterActions(ReadIds(projectile_id, actions));
  }
}

void BattleNeeds::RegisterBuff(std::string_view buff_id) {
  RegisterVfxAction(ReadId(buff_id, BuffsColumnId::SpawnVfx));
  RegisterVfxAction(ReadId(buff_id, BuffsColumnId::KillVfx));
}

void BattleNeeds::RegisterTimeline(std::string_view timeline_id) {
  if (!timelines_.Add(timeline_id)) return;
  RegisterActions(ReadIds(timeline_id, ActionTimelineColumnId::Actions));
}

void BattleNeeds::RegisterActions(std::span<const std::string_view> action_ids) {
  for (const std::string_view action_id : action_ids) RegisterAction(action_id);
}

void BattleNeeds::RegisterAction(std::string_view action_id) {
  if (ActionFactory::IsVfxAction(action_id)) RegisterVfxAction(action_id);
  if (!ActionFactory::IsFireAction(action_id)) return;

  using Columns = ActionFireColumnId;
  const std::string_view projectile = ReadId(action_id, Columns::Projectile);
  if (projectile.empty()) Debug::LogErrorFormat("Null Projectile Id for ActionId {0}", action_id);
  RegisterProjectile(projectile);
  RegisterProjectile(ReadId(action_id, Columns::ProjectileOverride));
  for (const std::string_view charged : ReadIds(action_id, Columns::ProjectileChargeOverride)) {
    if (charged.empty()) {
      Debug::LogErrorFormat("Null Charge Override Projectile Id for ActionId {0}", action_id);
    }
    RegisterProjectile(charged);
  }
}

void BattleNeeds::RegisterVfxAction(std::string_view action_id) {
  RegisterVfx(action_id, ActionVFX::GetVfxId(action_id));
}

void BattleNeeds::RegisterVfx(std::string_view action_id, std::string_view vfx_id) {
  if (!action_id.empty() && effects_.Add(vfx_id)) vfx_actions_[std::string(vfx_id)] = action_id;
}

int BattleNeeds::GetCharacterCopies(std::string_view character_id) const {
  const auto found = character_copies_.find(character_id);
  return found == character_copies_.end() ? 0 : found->second;
}

std::string_view BattleNeeds::GetVfxAction(std::string_view vfx_id) const {
  const auto found = vfx_actions_.find(vfx_id);
  return found == vfx_actions_.end() ? std::string_view() : found->second;
}

}  // namespace Vantor
