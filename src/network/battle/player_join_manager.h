#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <string_view>

#include "battle/match/player_selections.h"
#include "core/vantor.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class BattleNetworkManager;

/// Somebody who has joined a match, with what he brings along.
struct BattlePlayerInfo : BattlePlayerSelectionInfo {
  int PlayerNumber = -1;
  /// Of his device; below 0 for a bot.
  int16_t PlayerControllerId = 0;

  bool IsBotControlled() const { return PlayerControllerId < 0; }
  /// For the log.
  std::string ToString() const;
};

/// Lets players into the arena, in the simulation that decides: gives each a side, and brings in
/// his heroes and the entity that stands for him.
class PlayerJoinManager {
 public:
  /// `network` must outlive it.
  explicit PlayerJoinManager(BattleNetworkManager& network) : network_(network) {}

  /// The player of this device, with what he has selected for this match. False, with the reason in
  /// the log, if that is nothing.
  bool AddLocalPlayer(std::string_view player_id);
  /// Who plays by himself needs no id.
  void AddBot(BattlePlayerSelectionInfo selection);

  /// Null if nobody has joined under this number.
  const BattlePlayerInfo* GetPlayer(int player_number) const;
  int GetPlayerCount() const { return static_cast<int>(players_.size()); }

  /// The characters' uids, for the log.
  static std::string FormatCharacterSelection(const BattlePlayerSelectionInfo& selection);

 private:
  void Join(BattlePlayerInfo player);
  char ChooseTeam(int player_number);
  static void SpawnPlayer(BattlePlayerInfo& player, char team);

  BattleNetworkManager& network_;
  /// Stays where it is when more players join.
  std::deque<BattlePlayerInfo> players_;
  /// In a match against a bot chance gives the sides.
  std::optional<bool> is_reversed_;
};

}  // namespace Vantor
