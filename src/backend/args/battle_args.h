#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/battle_stats.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about missions and battles.

/// Arguments of "player.mission.end".
struct MissionEndArgs : PlayerIdChecksumArgs {
  OptionalText MissionUid;
  std::shared_ptr<struct BattleResult> BattleResult;

  JSON_RECORD(MissionUid, BattleResult, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.mission.simulate".
struct MissionSimulateArgs : PlayerIdChecksumArgs {
  OptionalText MissionUid;

  JSON_RECORD(MissionUid, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.battle.register".
struct BattleRegisterArgs : PlayerIdArgs {
  OptionalText MissionUid;
  int32_t Stars = 0;
  std::optional<RecordList<BattleCharacterStats>> Stats;

  JSON_RECORD(MissionUid, Stars, Stats, MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.battle.end" and "external2.battle.end".
struct BattleEndArgs : PlayerIdArgs {
  OptionalText RoomName;
  std::optional<RecordList<BattlePlayerStats>> WinningPlayers;
  /// One character: a team's code, or `DRAW_TEAM`, `LOSS_TEAM` or `CANCEL_TEAM` of `Constants`.
  OptionalText WinningSideOfMap;
  int32_t WinningScore = 0;
  std::optional<RecordList<BattlePlayerStats>> LosingPlayers;
  OptionalText LosingSideOfMap;
  int32_t LosingScore = 0;
  int64_t BattleDurationMs = 0;
  bool IsBotMatch = false;
  bool HasHeroRivalry = false;

  JSON_RECORD(RoomName, WinningPlayers, WinningSideOfMap, WinningScore, LosingPlayers,
              LosingSideOfMap, LosingScore, BattleDurationMs, IsBotMatch, HasHeroRivalry,
              MembersOf<PlayerIdArgs>());
};

/// Arguments of "external2.battle.getAllSelections".
struct BattleGetAllPlayerSelectionsArgs : PlayerIdArgs {
  OptionalText RoomId;

  JSON_RECORD(RoomId, MembersOf<PlayerIdArgs>());
};

/// Arguments of "external2.battle.init".
struct BattleInitArgs : PlayerIdArgs {
  JSON_RECORD(MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
