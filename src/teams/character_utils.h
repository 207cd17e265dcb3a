#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

struct BattleCharacterInfo;
class BattleResultsTracker;
struct CharacterLimb;
namespace TarvoShared {
struct CharacterData;
}

/// Queries and actions on characters of the current simulation, for scripts, screens and other code
/// outside of combat. If a character lacks the necessary component, most queries return false or 0.
class CharacterUtils {
 public:
  static constexpr std::string_view LOCATOR_TARGET_CHEST_NAME = "targetChest";
  static constexpr std::string_view CHARACTER_SIM_OBJECT_NAME = "Sim_Character";
  /// The uid that represents an empty slot in a team.
  static constexpr std::string_view CHARACTER_UID_EMPTY = "charEmpty";
  /// The offset from a character's feet to the chest. Used for models that have no point with the
  /// name `LOCATOR_TARGET_CHEST_NAME`.
  static constexpr Vector3 TARGET_RETICLE_OFFSET = {-0.1F, 1, -0.5F};

  // These functions read the row `uid` of the content sheet `Characters`. They return an empty text
  // if the row doesn't contain the value. The returned views are valid as long as the content is
  // loaded.

  static std::string_view GetAssetName(std::string_view uid);
  static std::string_view GetAnimationNameForBattle(std::string_view uid);
  /// The name of the character's animation asset for the UI. If the character's row has none, the
  /// name of the asset for battles.
  static std::string_view GetAnimationNameForUI(std::string_view uid);
  struct Attachments {
    std::span<const std::string_view> Assets;
    std::span<const std::string_view> Locators;
  };
  static Attachments GetAttachmentsAssetsUI(std::string_view uid);
  /// The uid of the character's AI behaviour. Empty unless the current simulation is the
  /// authoritative one, since only that simulation runs AIs.
  static std::string_view GetBehaviorUidToLoad(std::string_view uid);
  /// Whether the character is meant for players. It may still be in development, or disabled.
  static bool IsPlayerCharacterUid(std::string_view uid);

  // The ability that the character uses instead of taking cover, and its cooldown in milliseconds.
  // Empty if the character has no such ability.
  static std::optional<std::string_view> TryGetCoverAbilityId(const Entity& entity);
  static std::optional<int> TryGetCoverAbilityCooldown(const Entity& entity);
  /// Whether the character is a giant, which is easier to hit.
  static bool IsGiantCharacter(const Entity& entity);
  /// Whether all projectiles that are fired at this character follow it.
  static bool HasForceSeekTargetSet(const Entity& entity);

  // The functions with an `id` read the battle's data about a character, which is kept after the
  // character was removed. Pointers are null if there is no such data or player.

  static const BattleCharacterInfo* GetCharacterInfo(InstanceId id);
  /// The character's rank, level and upgrades. Also works while the character is still being
  /// created.
  static const TarvoShared::CharacterData* GetCharacterData(InstanceId id);
  /// The power of one of the character's upgrade slots: a number that depends on the character's
  /// rank and level, and on the slot's upgrades. `slot`: a constant such as
  /// `CharacterData::SLOT_ARMOR`. If there is no data about the character, logs a warning and
  /// returns 0.
  static int GetPowerFor(InstanceId id, int slot);
  static Entity* GetPlayerManager(const Entity& entity);
  static BattleResultsTracker* GetPlayerResults(const Entity& entity);

  // These functions tell what kind of character an entity is, what state it is in, and on whose
  // side it fights.

  static bool IsPlayer(const Entity& entity);
  static bool IsCharacterActive(const Entity& entity);
  /// Also true for an entity without a `HealthSimComponent`.
  static bool IsCharacterDead(const Entity& entity);
  static bool IsCharacterValid(const Entity& entity);
  /// Whether `other` regards `entity` as an enemy.
  static bool IsCharacterAnEnemy(const Entity& entity, const Entity& other);
  static bool IsSummonedCharacter(const Entity& entity);
  static bool IsInSameTagTeam(const Entity& entity, const Entity& other);

  // These functions are about the teams of a battle. Each team is identified by a letter.

  static bool IsOnTeam(const Entity& entity, char team);
  // These functions return `Constants::TEAM_INVALID` if the entity isn't a character, or the given
  // team is invalid.
  static char GetTeam(const Entity& entity);
  static char GetOppositeTeam(char team);
  /// Converts the winner that a script names to a letter: "team_a" to 'a', "draw" to
  /// `Constants::DRAW_TEAM`, and "all_loss" to `Constants::LOSS_TEAM`. Returns 0 for other texts.
  static char GetTeamFromTag(std::string_view tag);
  // These functions return whether the team's players, its other characters, or all of them are
  // dead. Also true if there are none.
  static bool ArePlayersOnTeamDead(char team);
  static bool AreNPCsOnTeamDead(char team);
  static bool AreCharactersOnTeamDead(char team) {
    return ArePlayersOnTeamDead(team) && AreNPCsOnTeamDead(team);
  }

  // These functions are about positions. If they have two entities as parameters, both entities
  // must have a `LocationSimComponent`.

  /// Whether the squared distance between the ground positions of both entities is less than
  /// `sqr_threshold`.
  static bool IsInRange(const Entity& entity, const Entity& other, float sqr_threshold);
  static bool IsInVisionRange(const Entity& entity, const Entity& other);
  static float GetCurrentAttackRange(const Entity& entity);
  /// The horizontal angle between the direction in which `source` looks and the direction to
  /// `other`, from 0 to 180 degrees.
  static float GetAngleDegToEntity(const Entity& source, const Entity& other);
  /// The position of the chest of the entity's visible model.
  static Vector3 GetEntityTargetPosition(const Entity& entity);
  static bool IsViewInitialized(const Entity& entity);
  static bool ShouldCharacterBeCrouching(const Entity& entity);
  /// The point halfway between the ground and the centre of the limb.
  static Vector3 GetLowerCenter(const CharacterLimb& limb);

  // These functions set up or change a character.

  /// Adds colliders for the character's limbs, so that shots and other rays can hit the character
  /// in the current simulation. The character must have a `LocationSimComponent`.
  static void SetUpCharacterSimObject(Entity& entity);
  /// Adds a sphere around the character's model, to which the aim snaps when the player zooms in.
  /// Call this when the model was loaded.
  static void SetUpCharacterAimAssist(Entity& entity);
  /// Adjusts the colliders of the character's limbs to the character's present posture.
  static void UpdateCharacterColliders(Entity& entity);
  static void EnableCharacterColliders(Entity& entity, bool is_enabled);
  /// Replaces the character's rank, level and upgrades. `upgrades`: the new tier of all upgrade
  /// slots that the level unlocks. Other slots get tier 0.
  static void SetCharacterRankLevelUpgrades(Entity& character, int rank, int level, int upgrades);
  static void PlayActivationTimeline(Entity& entity, std::string_view uid, bool is_active);
  /// See `Bench::ActivateCharacter`.
  static void ActivateCharacter(Entity& entity);
  /// See `Bench::DeactivateCharacter`.
  static void DeactivateCharacter(Entity& entity);
};

class TeamUtils {
 public:
  /// Returns the letter of the opposing team; `Constants::TEAM_INVALID` for an invalid team.
  static char GetEnemyTeam(char team);
};

}  // namespace Vantor
