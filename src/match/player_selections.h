#pragma once

#include <string>
#include <vector>

#include "player_model/model/character_data.h"
#include "player_model/model/record_fields.h"

namespace Vantor {

namespace TarvoShared {
struct BattleGetAllPlayerSelectionsResult;
}
struct BattleMatchInfo;

/// A player's team for a battle.
struct BattlePlayerSelectionInfo {
  std::string PlayerId;
  std::string PlayerName;
  /// The heroes that the player can swap during the battle.
  TarvoShared::RecordList<TarvoShared::CharacterData> Characters;
  /// A row of the sheet `Squads`.
  std::string Squad;
};

using PlayerSelections = std::vector<BattlePlayerSelectionInfo>;

// In a match against a bot, both functions leave the bot as the opponent in `match`.

/// For a server: the teams in `result`. In a bot match, a bot's team comes after each player's.
PlayerSelections ProcessPlayerSelectionUsingResult(
    const TarvoShared::BattleGetAllPlayerSelectionsResult& result, BattleMatchInfo& match);
/// For a device: its player, then the opponent. Skips an incomplete selection with a warning.
PlayerSelections ProcessPlayerSelectionsUsingMatchInfo(BattleMatchInfo& match);

}  // namespace Vantor
