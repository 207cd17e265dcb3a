// What is asked about characters; what is done to them is in `character_utils_changes.cpp`.

#include "battle/character_utils.h"

#include "ai/perception/vision.h"
#include "battle/battle_context.h"
#include "battle/entity_tag_utils.h"
#include "battle/entity_utils.h"
#include "battle/tag_team/player_manager_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limbs.h"
#include "combat/weapons/target_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "game/game_service.h"
#include "network/network_utils.h"
#include "player_model/model/character_data.h"

namespace Vantor {
namespace {

// Reads one text of a content row, or an empty text when there is none, so callers test for
// `empty()` instead of handling a missing value.
std::string_view ReadText(std::string_view uid, Column column) {
  return Service::GetContentDatabase().GetString(uid, column, "");
}

/// The missing row for what is no character.
const Row& GetCharacterRow(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character
             ? Service::GetContentDatabase().GetRow(SheetId::Characters, character->CharacterUid)
             : Row::GetMissing();
}

// Points from the first entity to the second, between their ground positions. Both must have a
// `LocationSimComponent`; it is not checked here.
Vector3 GetGroundOffset(const Entity& from, const Entity& to) {
  return to.Get<LocationSimComponent>()->GetGroundPosition() -
         from.Get<LocationSimComponent>()->GetGroundPosition();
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
  // The UI animation is optional in the content; a character without one uses its battle
  // animation.
  return name.empty() ? GetAnimationNameForBattle(uid) : name;
}

// The two arrays are separate columns of the same row, returned together as assets and the
// locators for them.
CharacterUtils::Attachments CharacterUtils::GetAttachmentsAssetsUI(std::string_view uid) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Characters, uid);
  return {row.GetStringArray(CharactersColumnId::AttachmentAssetsUI),
          row.GetStringArray(CharactersColumnId::AttachmentLocatorsUI)};
}

std::string_view CharacterUtils::GetBehaviorUidToLoad(std::string_view uid) {
  // Behaviors run only where the simulation is authoritative. Elsewhere the uid is empty, so there
  // is nothing to load.
  return NetworkUtils::IsAuthoritativeSim() ? ReadText(uid, CharactersColumnId::BehaviorUid) : "";
}

std::string_view CharacterUtils::GetCoverAbilityScriptId(std::string_view uid) {
  // Two lookups: the character's row gives the ability's id, and the ability's row gives the
  // script.
  return ReadText(ReadText(uid, CharactersColumnId::CoverAbilityId),
                  AbilitiesColumnId::AbilityScript);
}

// Tells player characters by whether their row has a development status, whatever that status
// says. An unknown uid has none and gives false.
bool CharacterUtils::IsPlayerCharacterUid(std::string_view uid) {
  return !ReadText(uid, CharactersColumnId::DevelopmentStatus).empty();
}

// An entity that is no character reads the missing row, so it ends up with no value just like a
// character without a cover ability.
std::optional<std::string_view> CharacterUtils::TryGetCoverAbilityId(const Entity& entity) {
  const auto id = GetCharacterRow(entity).GetString(CharactersColumnId::CoverAbilityId, "");
  return id.empty() ? std::nullopt : std::optional(id);
}

std::optional<int> CharacterUtils::TryGetCoverAbilityCooldown(const Entity& entity) {
  const auto id = TryGetCoverAbilityId(entity);
  if (!id) return std::nullopt;
  return Service::GetContentDatabase().GetInt(*id, AbilitiesColumnId::AbilityCooldown);
}

// No value means that there is no cover ability. An ability without a script gives an empty text
// instead, so callers may have to check both.
std::optional<std::string_view> CharacterUtils::TryGetCoverAbilityScriptId(const Entity& entity) {
  const auto id = TryGetCoverAbilityId(entity);
  if (!id) return std::nullopt;
  return ReadText(*id, AbilitiesColumnId::AbilityScript);
}

float CharacterUtils::GetHitRateSizeModifier(const Entity& entity) {
  return GetCharacterRow(entity).GetFloat(CharactersColumnId::HitRateSizeModifier);
}

bool CharacterUtils::HasForceSeekTargetSet(const Entity& entity) {
  return GetCharacterRow(entity).GetBool(CharactersColumnId::ForceSeekTarget);
}

// Null outside a battle, as well as for an id that the battle doesn't know.
const BattleCharacterInfo* CharacterUtils::GetCharacterInfo(InstanceId id) {
  const auto& battle = GameService::GetSim().BattleContext;
  return battle ? battle->GetCharacterInfo(id) : nullptr;
}

const TarvoShared::CharacterData* CharacterUtils::GetCharacterData(InstanceId id) {
  const BattleCharacterInfo* info = GetCharacterInfo(id);
  // The battle's own data wins over the component's. With no info the result is null; with info
  // but no data, the lookup goes on to the character component.
  if (!info || info->Data) return info ? info->Data.get() : nullptr;
  // The entity is reached through a handle, as it may have been destroyed while the battle still
  // keeps its info.
  const auto* character = info->Entity.Find<CharacterComponent>();
  return character ? character->Data.get() : nullptr;
}

// Missing data counts as power 0 with a warning, so a caller can't tell it from a real 0 by the
// result.
int CharacterUtils::GetPowerFor(InstanceId id, int slot) {
  if (const auto* data = GetCharacterData(id)) return data->GetPowerFor(slot);
  Debug::LogWarningFormat("[GetPowerFor] No character data for instanceId:{0}, defaulting to 0",
                          id.Value);
  return 0;
}

// Null for what is no character and outside a battle. The manager is found by the character's
// player number, so characters with the same number share one.
Entity* CharacterUtils::GetPlayerManager(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  const auto& battle = GameService::GetSim().BattleContext;
  return character && battle ? battle->GetPlayerManager(character->PlayerNumber) : nullptr;
}

// The tracker belongs to the player's manager component; the pointer must not outlive it.
BattleResultsTracker* CharacterUtils::GetPlayerResults(const Entity& entity) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Of(&entity);
  return player ? &player->GetBattleResultsTracker() : nullptr;
}

bool CharacterUtils::IsPlayer(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character && character->IsPlayer();
}

bool CharacterUtils::IsCharacterActive(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character && character->IsActive;
}

bool CharacterUtils::IsCharacterDead(const Entity& entity) {
  const auto* health = entity.Get<HealthSimComponent>();
  // The order matters: without a health component the left side decides and nothing is
  // dereferenced.
  return !health || health->IsDead();
}

bool CharacterUtils::IsCharacterAnEnemy(const Entity& entity, const Entity& other) {
  const auto* groups = other.Get<GroupComponent>();
  // Asks the groups of `other`, not those of `entity`, so swapping the arguments can change the
  // answer. Without groups, `other` has no enemies.
  return groups && groups->HasRelationshipTo(GroupRelationship::RelationshipEnemy, entity);
}

bool CharacterUtils::IsSummonedCharacter(const Entity& entity) {
  return EntityTagUtils::HasTag(entity, EntityTagUtils::SUMMON_TAG);
}

bool CharacterUtils::IsInSameTagTeam(const Entity& entity, const Entity& other) {
  const auto* character = entity.Get<CharacterComponent>();
  // A negative player number means that the character belongs to no player. Without this check,
  // two such characters could pass for team mates by sharing the number.
  return character && character->PlayerNumber >= 0 && character->IsOnSameTagTeam(other);
}

bool CharacterUtils::IsOnTeam(const Entity& entity, char team) {
  // The component check is needed because `GetTeam` gives `TEAM_INVALID` for what is no character;
  // a query for that very team would otherwise match such entities.
  return entity.Has<CharacterComponent>() && GetTeam(entity) == team;
}

char CharacterUtils::GetTeam(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character ? character->GetTeam() : Constants::TEAM_INVALID;
}

char CharacterUtils::GetOppositeTeam(char team) { return TeamUtils::GetEnemyTeam(team); }

// Takes the single character after the team prefix and ignores what follows: the prefix plus `B2`
// gives `B`. A tag that is just the prefix is not a team and goes on to the checks for a draw and
// for a loss of all; anything else gives the null character.
char CharacterUtils::GetTeamFromTag(std::string_view tag) {
  const std::string_view prefix = Constants::TEAM_PREFIX;
  if (tag.starts_with(prefix) && tag.size() > prefix.size()) return tag[prefix.size()];
  if (tag == Constants::DRAW_TEAM_ID) return Constants::DRAW_TEAM;
  return tag == Constants::ALL_LOSS_TEAM_ID ? Constants::LOSS_TEAM : '\0';
}

// Takes the squared range to avoid a square root, so pass 25 for a range of 5. The comparison is
// strict: an offset of (3, 0, 4) has the square 25 and is out of that range. Height counts too, as
// the offset is not flattened.
bool CharacterUtils::IsInRange(const Entity& entity, const Entity& other, float sqr_threshold) {
  const Vector3 offset = GetGroundOffset(entity, other);
  return Dot(offset, offset) < sqr_threshold;
}

bool CharacterUtils::IsInVisionRange(const Entity& entity, const Entity& other) {
  const auto* vision = entity.Get<VisionComponent>();
  // An entity without vision sees nothing, however close the other is.
  return vision && IsInRange(entity, other, vision->GetVisionRangeSqr());
}

// Without a target component the range is 0.
float CharacterUtils::GetCurrentAttackRange(const Entity& entity) {
  const auto* target = entity.Get<TargetSimComponent>();
  return target ? target->GetTargetRange() : 0;
}

// The angle is measured on the ground plane, so a target straight ahead but higher up still gives
// 0. Where the source looks takes precedence over where its body faces; the latter serves entities
// without a `LookSimComponent`, which must then have a `RotationSimComponent`.
float CharacterUtils::GetAngleDegToEntity(const Entity& source, const Entity& other) {
  const Vector3 to = MathUtils::Flatten(GetGroundOffset(source, other));
  const auto* look = source.Get<LookSimComponent>();
  if (!look) return AngleBetween(source.Get<RotationSimComponent>()->GetCurrentFacingDir(), to);
  const Vector3& feet = source.Get<LocationSimComponent>()->GetGroundPosition();
  // The point of interest is a position, so the feet are subtracted to get a direction from the
  // same origin as `to`.
  return AngleBetween(MathUtils::Flatten(look->GetPointOfInterest() - feet), to);
}

// Tries the chest locator first, then the model's position plus a fixed offset. Without a model
// the result is the zero vector, which callers can't tell from a real position at the origin.
Vector3 CharacterUtils::GetEntityTargetPosition(const Entity& entity) {
  if (const auto* locators = EntityUtils::GetEntityLocators(entity)) {
    if (const auto chest = locators->Get(LOCATOR_TARGET_CHEST_NAME)) return chest->GetPosition();
  }
  const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(entity);
  return model ? model->GetPosition() + TARGET_RETICLE_OFFSET : Vector3();
}

bool CharacterUtils::IsViewInitialized(const Entity& entity) {
  // Both are needed: the model alone doesn't mean that the view's location has been attached.
  return EntityUtils::GetEntitySceneObject(entity) && entity.Has<LocationViewComponent>();
}

// The checks go from strongest to weakest. An incapacitated character never crouches, a moving one
// follows its own `CrouchWhenRunning` setting even near cover, and only one that stands still is
// asked about cover.
bool CharacterUtils::ShouldCharacterBeCrouching(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  if (!character || EntityUtils::IsIncapacitated<MovementSimComponent>(entity)) return false;
  if (EntityUtils::IsMoving(entity)) return character->CrouchWhenRunning;
  // Only who is idle counts as in cover, so the stance need not be asked.
  return EntityUtils::IsInCover(entity);
}

Vector3 CharacterUtils::GetLowerCenter(const CharacterLimb& limb) {
  // Halves the height of the limb's centre and leaves the other axes alone: a centre at (0.2, 1.6,
  // 0) becomes (0.2, 0.8, 0).
  return limb.Default.Center - Vector3::Up() * (limb.Default.Center.Y * 0.5F);
}

}  // namespace Vantor
