#include "app/downloads/download_lookup.h"

#include <set>

#include "assets/content_loading_utils.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/world_sheets.h"
#include "game/game_service.h"
#include "player_meta/campaign_utils.h"
#include "presentation/timelines/action_factory.h"
#include "teams/character_utils.h"

namespace Vantor {

namespace {

const Row& GetRow(SheetId sheet, std::string_view uid) {
  return Service::GetContentDatabase().GetRow(sheet, uid);
}

std::string_view GetText(std::string_view uid, Column column) {
  return Service::GetContentDatabase().GetString(uid, column, "");
}

std::string_view GetScriptOfComponent(const Row& row, Column component) {
  return GetText(row.GetString(component, ""), ScriptComponentDataColumnId::ScriptId);
}

}  // namespace

std::string_view CharacterLookupUtils::GetMainAsset(std::string_view character_uid) {
  const std::string_view for_menus = GetText(character_uid, CharactersColumnId::AssetNameUI);
  return for_menus.empty() ? CharacterUtils::GetAssetName(character_uid) : for_menus;
}

std::vector<std::pair<std::string_view, ContentType>> CharacterLookupUtils::GetAssets(
    std::string_view character_uid) {
  std::vector<std::pair<std::string_view, ContentType>> assets = {
      {GetMainAsset(character_uid), ContentType::MainCharacter},
      {CharacterUtils::GetAnimationNameForUI(character_uid), ContentType::UiCharacter},
      {CharacterUtils::GetAnimationNameForBattle(character_uid), ContentType::LevelCharacter}};
  for (const std::string_view worn : CharacterUtils::GetAttachmentsAssetsUI(character_uid).Assets) {
    assets.emplace_back(worn, ContentType::UiCharacter);
  }
  return assets;
}

DownloadLookup::DownloadLookup(const DownloadPriorityQueue* queue) : queue_(queue) {
  const ContentDatabase& content = Service::GetContentDatabase();
  for (const Row& row : content.GetRows(SheetId::Cinematics)) {
    const std::string_view mission = row.GetString(CinematicsColumnId::MissionUid, "");
    if (!mission.empty()) {
      mission_cinematics_[mission] = row.GetString(CinematicsColumnId::AssetName, "");
    }
  }
  for (const Row& row : content.GetRows(SheetId::DynamicObjects)) {
    const std::string_view asset = row.GetString(DynamicObjectsColumnId::AssetName, "");
    if (!asset.empty()) dynamic_objects_[asset] = row.GetUid();
  }
}

DownloadLookup::Items DownloadLookup::Collect(Node& start) {
  // Not recursively, since a chain of names in the content may be too long for the stack.
  while (!unread_.empty()) {
    auto& [key, node] = *unread_.back();
    unread_.pop_back();
    LookUp(node, key);
  }
  Items items;
  // Prevents duplicates: a dependency of another download is also listed under its own name.
  std::set<const void*> known;
  walk_++;
  start.Walk = walk_;
  std::vector<Node*> nodes = {&start};
  for (size_t i = 0; i < nodes.size(); i++) {
    const Node& node = *nodes[i];
    for (const auto& item : node.Own) {
      if (known.insert(item.get()).second) items.push_back(item);
    }
    for (Node* part : node.Parts) {
      if (std::exchange(part->Walk, walk_) != walk_) nodes.push_back(part);
    }
  }
  return items;
}

DownloadLookup::Node& DownloadLookup::Find(Key key) {
  const auto [found, is_new] = info_cache_.try_emplace(std::move(key));
  if (is_new && !found->first.Name.empty()) unread_.push_back(&*found);
  return found->second;
}

void DownloadLookup::Add(Node& node, Kind kind, std::string_view name) {
  if (!name.empty()) {
    node.Parts.push_back(&Find({kind, ContentType::Unspecified, std::string(name)}));
  }
}
void DownloadLookup::Add(Node& node, Kind kind, std::span<const std::string_view> names) {
  for (const std::string_view name : names) Add(node, kind, name);
}
void DownloadLookup::AddAsset(Node& node, std::string_view name, ContentType type) {
  if (!name.empty()) node.Parts.push_back(&Find({Kind::Asset, type, std::string(name)}));
}

void DownloadLookup::LookUp(Node& node, const Key& key) {
  switch (key.What) {
    case Kind::Asset:
      return LookUpAsset(node, key.Name, key.Type);
    case Kind::Character:
      return LookUpCharacter(node, key.Name);
    case Kind::Story:
      return LookUpStory(node, key.Name);
    case Kind::Map:
      return LookUpMap(node, key.Name);
    case Kind::DynamicObject:
      return LookUpDynamicObject(node, key.Name);
    case Kind::Script:
      return LookUpScript(node, key.Name);
    case Kind::Behavior:
      return LookUpBehavior(node, key.Name);
    case Kind::Projectile:
      return LookUpProjectile(node, key.Name);
    case Kind::Weapon:
      return LookUpWeapon(node, key.Name);
    case Kind::Timeline:
      return Add(node, Kind::Action,
                 GetRow(SheetId::ActionTimeline, key.Name)
                     .GetStringArray(ActionTimelineColumnId::Actions));
    case Kind::Action:
      return LookUpAction(node, key.Name);
    case Kind::Vfx:
      return LookUpVfx(node, key.Name);
    case Kind::Buff:
      return LookUpBuff(node, key.Name);
  }
}

void DownloadLookup::LookUpAsset(Node& node, const std::string& name, ContentType type) {
  node.Own = queue_->GetAll(name, type);
  for (const std::string& bundle : ContentLoadingUtils::GetDependenciesForAssetName(name)) {
    AddAsset(node, bundle, type);
  }
}

void DownloadLookup::LookUpCharacter(Node& node, std::string_view uid) {
  const Row& row = GetRow(SheetId::Characters, uid);
  for (const Column timeline :
       {CharactersColumnId::OnDeathTimeline, CharactersColumnId::OnActiveTimeline,
        CharactersColumnId::OnDeactivateTimeline, CharactersColumnId::OnFootstepTimeline}) {
    Add(node, Kind::Timeline, row.GetString(timeline, ""));
  }
  Add(node, Kind::Script, GetScriptOfComponent(row, CharactersColumnId::ScriptComponentDataUid));
  for (const Column ability :
       {CharactersColumnId::AbilityId, CharactersColumnId::CoverAbilityId,
        CharactersColumnId::PassiveAbilityId, CharactersColumnId::DestinyAbilityId}) {
    Add(node, Kind::Script, GetText(row.GetString(ability, ""), AbilitiesColumnId::AbilityScript));
  }
  Add(node, Kind::Weapon, row.GetStringArray(CharactersColumnId::WeaponIds));
  AddAsset(node, CharacterLookupUtils::GetMainAsset(uid), ContentType::MainCharacter);
  AddAsset(node, CharacterUtils::GetAnimationNameForUI(uid), ContentType::UiCharacter);
  AddAsset(node, CharacterUtils::GetAnimationNameForBattle(uid), ContentType::LevelCharacter);
  Add(node, Kind::Behavior, CharacterUtils::GetBehaviorUidToLoad(uid));
}

void DownloadLookup::LookUpStory(Node& node, std::string_view uid) {
  const std::string_view map = CampaignUtils::GetMapId(uid);
  if (map.empty()) return;
  Add(node, Kind::Map, map);
  if (const auto cinematic = mission_cinematics_.find(uid);
      cinematic != mission_cinematics_.end()) {
    AddAsset(node, cinematic->second, ContentType::Cinematic);
  }
  for (const std::string_view character :
       GetRow(SheetId::StoryMissions, uid)
           .GetStringArray(StoryMissionsColumnId::CanonCharacterUid)) {
    AddAsset(node, CharacterLookupUtils::GetMainAsset(character), ContentType::MainCharacter);
    AddAsset(node, CharacterUtils::GetAnimationNameForBattle(character),
             ContentType::LevelCharacter);
  }
}

void DownloadLookup::LookUpMap(Node& node, std::string_view uid) {
  const Row& row = GetRow(SheetId::Maps, uid);
  const std::string_view asset = row.GetString(MapsColumnId::AssetName, "");
  if (!asset.empty()) {
    AddAsset(node, ContentLoadingUtils::GetMapAssetPath(asset).Name, ContentType::LevelMap);
  }
  AddAsset(node,
           GetText(row.GetString(MapsColumnId::LightPackUid, ""), LightPacksColumnId::AssetName),
           ContentType::LevelLightpack);

  const Row& contents = GameService::Get().MapContentDatabase->GetRow(
      MapContentsManifestSheetId::MapsManifest, asset);
  for (const std::string_view art : contents.GetStringArray(MapsManifestColumnId::ArtAssets)) {
    AddAsset(node, art, ContentType::LevelAsset);
    if (const auto object = dynamic_objects_.find(art); object != dynamic_objects_.end()) {
      Add(node, Kind::DynamicObject, object->second);
    }
  }
  Add(node, Kind::DynamicObject, contents.GetStringArray(MapsManifestColumnId::DynamicObjects));
  Add(node, Kind::Script, row.GetString(MapsColumnId::OverrideScriptId, ""));
  Add(node, Kind::Script, contents.GetStringArray(MapsManifestColumnId::Scripts));
}

void DownloadLookup::LookUpDynamicObject(Node& node, std::string_view uid) {
  const Row& row = GetRow(SheetId::DynamicObjects, uid);
  Add(node, Kind::Script,
      GetScriptOfComponent(row, DynamicObjectsColumnId::ScriptComponentDataUid));
  AddAsset(node, row.GetString(DynamicObjectsColumnId::AssetName, ""), ContentType::LevelAsset);
  const std::string_view damageable =
      row.GetString(DynamicObjectsColumnId::DamageableComponentDataUid, "");
  for (const std::string_view piece_uid :
       GetRow(SheetId::DamageableComponentData, damageable)
           .GetStringArray(DamageableComponentDataColumnId::DamageablePieceDataUid)) {
    const Row& piece = GetRow(SheetId::DamageablePieceData, piece_uid);
    Add(node, Kind::Action, piece.GetStringArray(DamageablePieceDataColumnId::DamagedActions));
    Add(node, Kind::Action, piece.GetStringArray(DamageablePieceDataColumnId::DestroyedActions));
  }
}

void DownloadLookup::LookUpScript(Node& node, std::string_view id) {
  AddAsset(node, ContentLoadingUtils::GetScriptPath(id).Name, ContentType::Script);
  const Row& row = GameService::Get().ScriptContentDatabase->GetRow(
      ScriptContentsManifestSheetId::ScriptsManifest, id);
  Add(node, Kind::Vfx, row.GetStringArray(ScriptsManifestColumnId::ActionVfxAssets));
  Add(node, Kind::Behavior, row.GetStringArray(ScriptsManifestColumnId::BehaviorAssets));
  Add(node, Kind::Buff, row.GetStringArray(ScriptsManifestColumnId::BuffAssets));
  Add(node, Kind::Character, row.GetStringArray(ScriptsManifestColumnId::CharacterAssets));
  Add(node, Kind::DynamicObject, row.GetStringArray(ScriptsManifestColumnId::DynamicObjectAssets));
  Add(node, Kind::Projectile, row.GetStringArray(ScriptsManifestColumnId::ProjectileAssets));
  Add(node, Kind::Weapon, row.GetStringArray(ScriptsManifestColumnId::WeaponAssets));
}

void DownloadLookup::LookUpBehavior(Node& node, std::string_view id) {
  AddAsset(node, ContentLoadingUtils::GetBehaviorTreePath(id).Name, ContentType::Behavior);
  Add(node, Kind::Behavior,
      GameService::Get()
          .BehaviorContentDatabase->GetRow(BehaviorContentsManifestSheetId::BehaviorsManifest, id)
          .GetStringArray(BehaviorsManifestColumnId::Dependencies));
}

void DownloadLookup::LookUpProjectile(Node& node, std::string_view uid) {
  const Row& row = GetRow(SheetId::Projectiles, uid);
  Add(node, Kind::DynamicObject, row.GetString(ProjectilesColumnId::HitSpawnId, ""));
  AddAsset(node, row.GetString(ProjectilesColumnId::ProjectileAssetName, ""),
           ContentType::LevelVfx);
  Add(node, Kind::Action, row.GetStringArray(ProjectilesColumnId::HitActions));
  Add(node, Kind::Action, row.GetStringArray(ProjectilesColumnId::ReachedActions));
  Add(node, Kind::Action, row.GetStringArray(ProjectilesColumnId::SpawnActions));
  for (const std::string_view worn :
       row.GetStringArray(ProjectilesColumnId::ProjectileAttachment)) {
    AddAsset(node, worn, ContentType::LevelVfx);
  }
}

void DownloadLookup::LookUpWeapon(Node& node, std::string_view uid) {
  const Row& row = GetRow(SheetId::Weapons, uid);
  const std::string_view fire = row.GetString(WeaponsColumnId::FireAction, "");
  Add(node, Kind::Script, row.GetString(WeaponsColumnId::FireScriptId, ""));
  Add(node, Kind::Timeline, fire);
  for (const std::string_view action :
       GetRow(SheetId::ActionTimeline, fire).GetStringArray(ActionTimelineColumnId::Actions)) {
    const Row& projectile =
        GetRow(SheetId::Projectiles, GetText(action, ActionFireColumnId::Projectile));
    for (const std::string_view buff : projectile.GetStringArray(ProjectilesColumnId::BuffIds)) {
      Add(node, Kind::Script, GetText(buff, BuffsColumnId::ApplyScriptId));
    }
  }
  Add(node, Kind::Timeline, row.GetString(WeaponsColumnId::OverheatAction, ""));
  Add(node, Kind::Timeline, row.GetString(WeaponsColumnId::PostCooldownAction, ""));
}

void DownloadLookup::LookUpAction(Node& node, std::string_view uid) {
  if (ActionFactory::IsFireAction(uid)) {
    Add(node, Kind::Projectile, GetText(uid, ActionFireColumnId::Projectile));
  } else if (ActionFactory::IsVfxAction(uid)) {
    LookUpVfx(node, uid);
    const std::string_view by_map = GetText(uid, ActionVFXColumnId::EnvObjectMapping);
    for (const std::string_view asset :
         GetRow(SheetId::EnvironmentObjectMapping, by_map)
             .GetStringArray(EnvironmentObjectMappingColumnId::AssetName)) {
      AddAsset(node, asset, ContentType::LevelVfx);
    }
  }
}

void DownloadLookup::LookUpVfx(Node& node, std::string_view uid) {
  AddAsset(node, GetText(uid, ActionVFXColumnId::Vfx), ContentType::LevelVfx);
}

void DownloadLookup::LookUpBuff(Node& node, std::string_view uid) {
  const Row& row = GetRow(SheetId::Buffs, uid);
  Add(node, Kind::Script, row.GetString(BuffsColumnId::ApplyScriptId, ""));
  Add(node, Kind::Vfx, row.GetString(BuffsColumnId::SpawnVfx, ""));
  Add(node, Kind::Vfx, row.GetString(BuffsColumnId::KillVfx, ""));
}

}  // namespace Vantor
