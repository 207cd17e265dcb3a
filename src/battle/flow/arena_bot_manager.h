#pragma once

#include <string>
#include <string_view>

#include "game/event_observers.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

namespace TarvoShared {
struct OpponentMatchmakingInfoResult;
}
struct BattleMatchInfo;
class BattleNetworkManager;

/// Plays the opponent in a match against a bot: lets him join, and gives his heroes and the troops
/// of both sides the minds that the bot's level asks for.
class ArenaBotManager {
 public:
  /// For the authoritative simulation, between its steps. Missing data is logged.
  ArenaBotManager(const BattleMatchInfo& match, BattleNetworkManager& network);

  /// Rows of the sheet `PvPBots`; the first of the level, or none.
  static std::string_view GetPvPBotTypeUidForLevel(int bot_level);
  /// The behaviour tree for this character: its own, with the ending for its place in the match.
  static std::string GetBehaviorUid(const Entity& character, int bot_level);

 private:
  void Init(const TarvoShared::OpponentMatchmakingInfoResult* opponent,
            BattleNetworkManager& network);
  void SetUpAI(Entity& character) const;

  const int bot_level_;
  EventObservers events_;
};

}  // namespace Vantor
