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
  std::string SpawnerUid;    // The spawner that has created it.
  std::string CharacterName;
  std::string CombatIcon;
  Vantor::CharacterType CharacterType = Vantor::CharacterType::Mechoid;
  bool UsesCover = false;
  bool CrouchWhenRunning = false;

  /// False while it waits on the bench.
  bool IsActive = true;
  int PlayerNumber = -1;  // -1 if it is no player's.
  std::string PlayerId;
  std::string PlayerName;
  /// Its level and upgrades from the account. Shared, since a new login replaces the player's
  /// records.
  std::shared_ptr<const TarvoShared::CharacterData> Data;
};

class CharacterComponent final : public CustomComponent<CharacterComponent>, public CharacterInfo {
 public:
  /// Takes over what the content says, and loads the script of the cover ability.
  void Initialize(std::string_view character_uid);

  /// The missing row if it is not a character.
  static const Row& RowOf(const Entity& entity);

  bool IsInPlay() const { return IsActive; }
  bool CanUseCover() const { return UsesCover; }
  /// Easier to hit by its size.
  bool IsGiant() const;
  /// Whether every shot at it follows it.
  bool HasForceSeekTargetSet() const;
  /// Whether a player leads it, and not the computer. To be set before it is asked for.
  bool IsPlayer() const;
  void SetIsPlayer(bool is_player) { is_player_ = is_player; }

  // Letters, from the entity's groups; `Constants::TEAM_INVALID` if there is none.
  char GetTeam() const;
  char GetEnemyTeam() const;
  /// True also with itself. False for characters without a player.
  bool IsOnSameTagTeam(const Entity& other) const;

  // Send the events that the character has started on the client, and that it is the player's own.
  void StartClient() const;
  void StartLocalPlayer() const;

  /// Whether it has been taken out of the battle for good, which somebody else sees to.
  bool IsForcedDespawn() const { return is_despawned_; }
  void SetForcedDespawn() { is_despawned_ = true; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  std::optional<bool> is_player_;
  bool is_despawned_ = false;
};

}  // namespace Vantor
