#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "backend/results/battle_results.h"
#include "platform/scenes/object.h"

namespace Vantor {

/// The players of a match, and its map. Shared, since the search for an opponent fills it in while
/// the battle is being prepared. The payload of `EventId::MatchFound`.
struct BattleMatchInfo final : Pellix::Object {
  /// A match of two players who are not known yet.
  static std::shared_ptr<BattleMatchInfo> CreateBattleDefaults();
  /// The match for which a headless server was started.
  static std::shared_ptr<BattleMatchInfo> CreateServerDefaults();

  /// If the setting `IsBotMatch` is true, every match is one against a bot.
  void SetIfBotMatch(bool is_bot_match);
  /// "Self" if there is no opponent.
  std::string GetOpponentName() const;

  /// The match's room on the relay.
  std::string Room;
  std::string Token;
  uint8_t Players = 0;
  /// A row of the sheet `Maps`.
  std::string MapId;
  bool IsBotMatch = false;
  std::shared_ptr<TarvoShared::OpponentMatchmakingInfoResult> OpponentInfo;
  int32_t BotLevel = 0;
  bool JoinAsServer = false;
};

}  // namespace Vantor
