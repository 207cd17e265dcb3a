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

/// Queries about characters, and actions on them, in the current simulation; for scripts, screens
/// and the rest of a battle, while the rules of the fight use the components. Without the necessary
/// component, queries return false.
class CharacterUtils {
 public:
  static constexpr std::string_view LOCATOR_TARGET_CHEST_NAME = "targetChest";
  static constexpr std::string_view CHARACTER_SIM_OBJECT_NAME = "Sim_Character";
  /// Stands for an empty slot in a team.
  static constexpr std::string_view CHARACTER_UID_EMPTY = "charEmpty";
  /// Offset from the feet to the chest, for a model without a locator for it.
  static constexpr Vector3 TARGET_RETICLE_OFFSET = {-0.1F, 1, -0.5F};

  // Values of the sheet `Characters`, by uid. Missing texts are empty; all are valid as long as the
  // content.

  static std::string_view GetAssetName(std::string_view uid);
  static std::string_view GetAnimationNameForBattle(std::string_view uid);
  /// That for battles, if there is none for menus.
  static std::string_view GetAnimationNameForUI(std::string_view uid);
  struct Attachments {
    std::span<const std::string_view> Assets;
    std::span<const std::string_view> Locators;
  };
  static Attachments GetAttachmentsAssetsUI(std::string_view uid);
  /// None in a simulation that does not decide: minds run only there.
  static std::string_view GetBehaviorUidToLoad(std::string_view uid);
  /// Whether players can collect it.
  static bool IsPlayerCharacterUid(std::string_view uid);

  // The same by the entity. Nothing for one without a cover ability.
  static std::optional<std::string_view> TryGetCoverAbilityId(const Entity& entity);
  static std::optional<int> TryGetCoverAbilityCooldown(const Entity& entity);
  /// Easier to hit by its size.
  static bool IsGiantCharacter(const Entity& entity);
  /// Whether every shot at it follows it.
  static bool HasForceSeekTargetSet(const Entity& entity);

  // The battle's data on a character, also after its removal. Null for an unknown id.

  static const BattleCharacterInfo* GetCharacterInfo(InstanceId id);
  /// Also during the character's set-up.
  static const TarvoShared::CharacterData* GetCharacterData(InstanceId id);
  /// `slot`: such as `CharacterData::SLOT_ARMOR`. 0, with a warning, without data.
  static int GetPowerFor(InstanceId id, int slot);
  static Entity* GetPlayerManager(const Entity& entity);
  static BattleResultsTracker* GetPlayerResults(const Entity& entity);

  // The character's kind and team

  static bool IsPlayer(const Entity& entity);
  static bool IsCharacterActive(const Entity& entity);
  /// An entity without health counts as dead.
  static bool IsCharacterDead(const Entity& entity);
  static bool IsCharacterValid(const Entity& entity);
  /// Whether `other` sees it so.
  static bool IsCharacterAnEnemy(const Entity& entity, const Entity& other);
  static bool IsSummonedCharacter(const Entity& entity);
  static bool IsInSameTagTeam(const Entity& entity, const Entity& other);

  // Teams, by their letters

  static bool IsOnTeam(const Entity& entity, char team);
  // `Constants::TEAM_INVALID` for an entity that is not a character, and for an invalid side.
  static char GetTeam(const Entity& entity);
  static char GetOppositeTeam(char team);
  /// The letter for "team_a" and the like, "draw" and "all_loss"; 0 for other tags.
  static char GetTeamFromTag(std::string_view tag);
  // Also true if the team has no such characters.
  static bool ArePlayersOnTeamDead(char team);
  static bool AreNPCsOnTeamDead(char team);
  static bool AreCharactersOnTeamDead(char team) {
    return ArePlayersOnTeamDead(team) && AreNPCsOnTeamDead(team);
  }

  // Where it is. Both entities need a location.

  /// On the ground, and strictly nearer.
  static bool IsInRange(const Entity& entity, const Entity& other, float sqr_threshold);
  static bool IsInVisionRange(const Entity& entity, const Entity& other);
  static float GetCurrentAttackRange(const Entity& entity);
  /// Between where `source` looks and `other`, seen from above: 0 to 180.
  static float GetAngleDegToEntity(const Entity& source, const Entity& other);
  /// The chest of its model on the screen.
  static Vector3 GetEntityTargetPosition(const Entity& entity);
  static bool IsViewInitialized(const Entity& entity);
  static bool ShouldCharacterBeCrouching(const Entity& entity);
  /// Halfway between the ground and the middle of the limb.
  static Vector3 GetLowerCenter(const CharacterLimb& limb);

  // Set-up and changes

  /// Lets the queries of the current simulation find a character that has a location.
  static void SetUpCharacterSimObject(Entity& entity);
  /// Once it has its model.
  static void SetUpCharacterAimAssist(Entity& entity);
  /// Brings its limbs into the posture that it has now.
  static void UpdateCharacterColliders(Entity& entity);
  static void EnableCharacterColliders(Entity& entity, bool is_enabled);
  /// Replaces the strength from the player's account. Slots above the level stay locked.
  static void SetCharacterRankLevelUpgrades(Entity& character, int rank, int level, int upgrades);
  static void PlayActivationTimeline(Entity& entity, std::string_view uid, bool is_active);
  /// Brings a character into play.
  static void ActivateCharacter(Entity& entity);
  /// Removes it from the systems that move it or run its AI, as when it is benched.
  static void DeactivateCharacter(Entity& entity);
};

class TeamUtils {
 public:
  /// `Constants::TEAM_INVALID` for an invalid team.
  static char GetEnemyTeam(char team);
};

}  // namespace Vantor
