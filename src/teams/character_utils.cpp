#include "teams/character_utils.h"

#include <algorithm>

#include "camera_input/camera_layer.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/aim_assist_component.h"
#include "combat/limbs/character_body.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/limbs/character_limbs.h"
#include "combat/perception/targeting_utils.h"
#include "combat/perception/vision.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "combat/weapons/target_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/characters/group_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "network/replication/network_utils.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/character_stats.h"
#include "teams/bench.h"
#include "teams/player_manager_component.h"

namespace Vantor {
namespace {

std::string_view ReadText(std::string_view uid, Column column) {
  return Service::GetContentDatabase().GetString(uid, column, "");
}

}  // namespace

std::string_view CharacterUtils::GetAssetName(std::string_view uid) {
  return ReadText(uid, CharactersColumnId::AssetName);
}

std::string_view CharacterUtils::GetAnimationNameForBattle(std::string_view uid) {
  return ReadText(uid, CharactersColumnId::AnimationAssetBattle);
}

std::string_view CharacterUtils::GetAnimationNameForUI(std::string_view uid) {
  const std::string_view name = ReadText(uid, CharactersColumnId::AnimationAssetUI);
  return name.empty() ? GetAnimationNameForBattle(uid) : name;
}

CharacterUtils::Attachments CharacterUtils::GetAttachmentsAssetsUI(std::string_view uid) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Characters, uid);
  return {row.GetStringArray(CharactersColumnId::AttachmentAssetsUI),
          row.GetStringArray(CharactersColumnId::AttachmentLocatorsUI)};
}

std::string_view CharacterUtils::GetBehaviorUidToLoad(std::string_view uid) {
  return NetworkUtils::IsAuthoritativeSim() ? ReadText(uid, CharactersColumnId::BehaviorUid) : "";
}

bool CharacterUtils::IsPlayerCharacterUid(std::string_view uid) {
  return !ReadText(uid, CharactersColumnId::DevelopmentStatus).empty();
}

std::optional<std::string_view> CharacterUtils::TryGetCoverAbilityId(const Entity& entity) {
  const auto id =
      CharacterComponent::RowOf(entity).GetString(CharactersColumnId::CoverAbilityId, "");
  return id.empty() ? std::nullopt : std::optional(id);
}

std::optional<int> CharacterUtils::TryGetCoverAbilityCooldown(const Entity& entity) {
  const auto id = TryGetCoverAbilityId(entity);
  if (!id) return std::nullopt;
  return Service::GetContentDatabase().GetInt(*id, AbilitiesColumnId::AbilityCooldown);
}

bool CharacterUtils::IsGiantCharacter(const Entity& entity) {
  return entity.Is(&CharacterComponent::IsGiant);
}

bool CharacterUtils::HasForceSeekTargetSet(const Entity& entity) {
  return entity.Is(&CharacterComponent::HasForceSeekTargetSet);
}

const BattleCharacterInfo* CharacterUtils::GetCharacterInfo(InstanceId id) {
  return BattleContext::FindCharacterInfo(id);
}

const TarvoShared::CharacterData* CharacterUtils::GetCharacterData(InstanceId id) {
  return BattleContext::FindCharacterData(id);
}

int CharacterUtils::GetPowerFor(InstanceId id, int slot) {
  return BattleContext::GetPowerFor(id, slot);
}

Entity* CharacterUtils::GetPlayerManager(const Entity& entity) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Of(&entity);
  return player ? player->GetAttachedEntity() : nullptr;
}

BattleResultsTracker* CharacterUtils::GetPlayerResults(const Entity& entity) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Of(&entity);
  return player ? &player->GetBattleResultsTracker() : nullptr;
}

bool CharacterUtils::IsPlayer(const Entity& entity) {
  return entity.Is(&CharacterComponent::IsPlayer);
}

bool CharacterUtils::IsCharacterActive(const Entity& entity) {
  return entity.Is(&CharacterComponent::IsActive);
}

bool CharacterUtils::IsCharacterDead(const Entity& entity) {
  return !entity.Is(&HealthSimComponent::IsAlive);
}

bool CharacterUtils::IsCharacterValid(const Entity& entity) {
  return HealthSimComponent::CanFight(entity);
}

bool CharacterUtils::IsCharacterAnEnemy(const Entity& entity, const Entity& other) {
  return GroupComponent::IsEnemy(entity, other);
}

bool CharacterUtils::IsSummonedCharacter(const Entity& entity) {
  return EntityTagUtils::HasTag(entity, EntityTagUtils::SUMMON_TAG);
}

bool CharacterUtils::IsInSameTagTeam(const Entity& entity, const Entity& other) {
  const auto* character = entity.Get<CharacterComponent>();
  return character && character->IsOnSameTagTeam(other);
}

bool CharacterUtils::IsOnTeam(const Entity& entity, char team) {
  return entity.Has<CharacterComponent>() && GetTeam(entity) == team;
}

static bool AreAllOnTeamDead(const std::vector<EntityHandle>& characters, char team) {
  return std::ranges::none_of(characters, [team](const EntityHandle& character) {
    return character && CharacterUtils::IsOnTeam(*character.Get(), team) &&
           !CharacterUtils::IsCharacterDead(*character.Get());
  });
}

bool CharacterUtils::ArePlayersOnTeamDead(char team) {
  return AreAllOnTeamDead(GameService::GetSim().BattleContext->GetPlayerCharacters(), team);
}

bool CharacterUtils::AreNPCsOnTeamDead(char team) {
  return AreAllOnTeamDead(GameService::GetSim().BattleContext->GetNonPlayerCharacters(), team);
}

char CharacterUtils::GetTeam(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character ? character->GetTeam() : Constants::TEAM_INVALID;
}

char CharacterUtils::GetOppositeTeam(char team) { return TeamUtils::GetEnemyTeam(team); }

char CharacterUtils::GetTeamFromTag(std::string_view tag) {
  const std::string_view prefix = Constants::TEAM_PREFIX;
  if (tag.starts_with(prefix) && tag.size() > prefix.size()) return tag[prefix.size()];
  if (tag == Constants::DRAW_TEAM_ID) return Constants::DRAW_TEAM;
  return tag == Constants::ALL_LOSS_TEAM_ID ? Constants::LOSS_TEAM : '\0';
}

bool CharacterUtils::IsInRange(const Entity& entity, const Entity& other, float sqr_threshold) {
  const Vector3 offset = other.Get<LocationSimComponent>()->GetGroundPosition() -
                         entity.Get<LocationSimComponent>()->GetGroundPosition();
  return Dot(offset, offset) < sqr_threshold;
}

bool CharacterUtils::IsInVisionRange(const Entity& entity, const Entity& other) {
  const auto* vision = entity.Get<VisionComponent>();
  return vision && IsInRange(entity, other, vision->GetVisionRangeSqr());
}

float CharacterUtils::GetCurrentAttackRange(const Entity& entity) {
  const auto* target = entity.Get<TargetSimComponent>();
  return target ? target->GetTargetRange() : 0;
}

float CharacterUtils::GetAngleDegToEntity(const Entity& source, const Entity& other) {
  return TargetingUtils::GetAngleDegToEntity(source, other);
}

Vector3 CharacterUtils::GetEntityTargetPosition(const Entity& entity) {
  if (const auto* locators = entity.Get<ModelLocatorComponent>()) {
    if (const auto chest = locators->Get(LOCATOR_TARGET_CHEST_NAME)) return chest->GetPosition();
  }
  const Ref<SceneObject> model = PrimaryAssetComponent::FindObject(entity);
  return model ? model->GetPosition() + TARGET_RETICLE_OFFSET : Vector3();
}

bool CharacterUtils::IsViewInitialized(const Entity& entity) {
  return entity.Has<CharacterComponent>() && PrimaryAssetComponent::FindObject(entity) &&
         entity.Has<LocationViewComponent>();
}

bool CharacterUtils::ShouldCharacterBeCrouching(const Entity& entity) {
  return CharacterBody::ShouldCharacterBeCrouching(entity);
}

Vector3 CharacterUtils::GetLowerCenter(const CharacterLimb& limb) {
  return limb.Default.Center - Vector3::Up() * (limb.Default.Center.Y * 0.5F);
}

void CharacterUtils::SetUpCharacterSimObject(Entity& entity) {
  SceneObject& object = *entity.Get<LocationSimComponent>()->GetSimObject();
  object.SetName(CHARACTER_SIM_OBJECT_NAME);
  object.SetLayer(CameraLayer::GetSimLayer());
  object.Add<EntityRef>(&entity);
  entity.Attach<CharacterLimbSimComponent>().Initialize(
      GameService::Get().CharacterColliderFactory->GetCharacterLimbs(
          entity.Get<CharacterComponent>()->CharacterUid));
}

void CharacterUtils::SetUpCharacterAimAssist(Entity& entity) {
  const Ref<SceneObject> model = PrimaryAssetComponent::FindObject(entity);
  if (!model) return;
  entity.GetOrAttach<AimAssistComponent>().SetUp(*model);
}

void CharacterUtils::UpdateCharacterColliders(Entity& entity) {
  CharacterBody::UpdateCharacterColliders(entity);
}

void CharacterUtils::EnableCharacterColliders(Entity& entity, bool is_enabled) {
  CharacterBody::EnableCharacterColliders(entity, is_enabled);
}

void CharacterUtils::SetCharacterRankLevelUpgrades(Entity& character, int rank, int level,
                                                   int upgrades) {
  auto* component = character.Get<CharacterComponent>();
  if (!component) return;
  auto data = std::make_shared<TarvoShared::CharacterData>();
  data->Uid = component->CharacterUid;
  data->Rank = rank;
  data->Level = level;
  for (int slot = 0; slot < TarvoShared::CharacterData::SLOT_COUNT; slot++) {
    const bool has_slot = TarvoShared::CharacterStatsUtils::HasSlotAt(level, slot);
    (*data->SlotTiers)[slot] = has_slot ? upgrades : 0;
  }
  component->Data = std::move(data);
}

void CharacterUtils::PlayActivationTimeline(Entity& entity, std::string_view uid, bool is_active) {
  const std::string_view timeline = Service::GetContentDatabase().GetString(
      uid,
      is_active ? CharactersColumnId::OnActiveTimeline : CharactersColumnId::OnDeactivateTimeline,
      "");
  if (timeline.empty()) return;
  GameService::GetSim().TimelineManager->TriggerTimelineAction(entity, timeline);
}

void CharacterUtils::ActivateCharacter(Entity& entity) { Bench::ActivateCharacter(entity); }

void CharacterUtils::DeactivateCharacter(Entity& entity) { Bench::DeactivateCharacter(entity); }

char TeamUtils::GetEnemyTeam(char team) {
  if (team == Constants::TEAM_A) return Constants::TEAM_B;
  return team == Constants::TEAM_B ? Constants::TEAM_A : Constants::TEAM_INVALID;
}

}  // namespace Vantor
