#pragma once

#include <memory>
#include <optional>
#include <string>

#include "content/schema/character_words.h"
#include "entities/component_base.h"

namespace Pellix {
class Row;
}

namespace Vantor {

namespace TarvoShared {
struct CharacterData;
}

/// A character's identity and its player.
struct CharacterInfo {
  std::string CharacterUid;  // A row of the sheet `Characters`.
  std::string SpawnerUid;    // The script node that spawned the character.
  std::string CharacterName;
  std::string CombatIcon;
  Vantor::CharacterType CharacterType = Vantor::CharacterType::Mechoid;
  bool UsesCover = false;
  bool CrouchWhenRunning = false;

  int PlayerNumber = -1;  // -1 without a player.
  std::string PlayerId;
  std::string PlayerName;
  /// The character's level and upgrades. Shared, since a new login replaces the player's records.
  std::shared_ptr<const TarvoShared::CharacterData> Data;
};

class CharacterComponent final : public CustomComponent<CharacterComponent>, public CharacterInfo {
 public:
  /// Reads the character's row of content, and loads the script of the cover ability.
  void Initialize(std::string_view character_uid);

  /// The character's row of content; the missing row if the entity is not a character.
  static const Row& RowOf(const Entity& entity);

  /// False while the character is out of play, for instance because a teammate replaces it.
  bool IsActive() const { return is_active_; }
  void SetActive(bool is_active) { is_active_ = is_active; }
  bool CanUseCover() const { return UsesCover; }
  /// Whether the character's size makes it easier to hit.
  bool IsGiant() const;
  /// Whether all projectiles that are fired at the character follow it.
  bool HasForceSeekTargetSet() const;
  /// Whether the character belongs to a player or a bot. Call `SetIsPlayer` first.
  bool IsPlayer() const;
  void SetIsPlayer(bool is_player) { is_player_ = is_player; }

  // The letters of the character's team and of its enemies' team, from the entity's groups;
  // `Constants::TEAM_INVALID` if there is none.
  char GetTeam() const;
  char GetEnemyTeam() const;
  /// Also true for the character itself. False for characters without a player.
  bool IsOnSameTagTeam(const Entity& other) const;

  /// Whether the character was removed from the battle permanently, see `Bench::DespawnCharacter`.
  bool IsForcedDespawn() const { return is_despawned_; }
  void SetForcedDespawn() { is_despawned_ = true; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool is_active_ = true;
  std::optional<bool> is_player_;
  bool is_despawned_ = false;
};

}  // namespace Vantor
