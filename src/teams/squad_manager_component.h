#pragma once

#include <span>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "entities/component_base.h"

namespace Vantor {

/// A player's squad: the troops that support the player's heroes. They are spawned in turn, and
/// this component stores whose turn it is.
class SquadManagerComponent final : public CustomComponent<SquadManagerComponent> {
 public:
  /// The squad of a player in the current simulation; null if there is no such player.
  static SquadManagerComponent* Find(int player_number);

  /// `squad_uid`: a row of the sheet `Squads`; empty if the player has no squad.
  void Initialize(std::string_view squad_uid);

  const std::string& GetSquadUid() const { return squad_uid_; }
  int GetSquadSize() const { return static_cast<int>(characters_.size()); }
  bool HasCharacters() const { return !characters_.empty(); }

  /// The character that is spawned next, a row of the sheet `Characters`; empty if the player has
  /// no squad.
  std::string_view GetCharacterToSpawn() const {
    return HasCharacters() ? characters_[spawn_index_] : "";
  }
  /// Advances to the next character. The first one follows after the last.
  void UpdateSpawnIndex() {
    if (HasCharacters()) spawn_index_ = (spawn_index_ + 1) % characters_.size();
  }
  void ResetSpawnIndex() { spawn_index_ = 0; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  std::string squad_uid_;
  std::span<const std::string_view> characters_;
  size_t spawn_index_ = 0;
};

}  // namespace Vantor
