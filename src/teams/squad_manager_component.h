#pragma once

#include <span>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "entities/component_base.h"

namespace Vantor {

/// The troops that a player brings, and whose turn it is to come.
class SquadManagerComponent final : public CustomComponent<SquadManagerComponent> {
 public:
  /// That of a player of the current simulation's battle; null if he is not there.
  static SquadManagerComponent* Find(int player_number);

  /// `squad_uid`: a row of the sheet `Squads`, or empty for none.
  void Initialize(std::string_view squad_uid);

  const std::string& GetSquadUid() const { return squad_uid_; }
  int GetSquadSize() const { return static_cast<int>(characters_.size()); }
  bool HasCharacters() const { return !characters_.empty(); }

  /// A row of the sheet `Characters`; empty without a squad.
  std::string_view GetCharacterToSpawn() const {
    return HasCharacters() ? characters_[spawn_index_] : "";
  }
  /// The first follows the last.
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
