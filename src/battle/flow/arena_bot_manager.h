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

/// Controls the opponent in a match against a bot: lets him join, and gives his heroes and the
/// troops of both sides an AI of the bot's level.
class ArenaBotManager {
 public:
  /// To be created where the authoritative simulation runs, between its steps. Logs missing data.
  ArenaBotManager(const BattleMatchInfo& match, BattleNetworkManager& network);

  /// The uid of the first row of `PvPBots` with this level; empty if there is none.
  static std::string_view GetPvPBotTypeUidForLevel(int bot_level);
  /// The uid of the character's behaviour tree: the one for missions, with a suffix from `PvPBots`.
  /// The suffix depends on the bot's level, and differs for heroes and the troops of each side.
  static std::string GetBehaviorUid(const Entity& character, int bot_level);

 private:
  void Init(const TarvoShared::OpponentMatchmakingInfoResult* opponent,
            BattleNetworkManager& network);
  void SetUpAI(Entity& character) const;

  const int bot_level_;
  EventObservers events_;
};

}  // namespace Vantor
