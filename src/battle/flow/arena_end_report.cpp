#include "battle/flow/arena_end_report.h"

#include <algorithm>

#include "battle/flow/battle_manager.h"
#include "battle/network/battle_command_utils.h"
#include "battle/network/player_join_manager.h"
#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "game/game_utils.h"
#include "match/battle_match_info.h"
#include "network/replication/network_connection.h"
#include "player_model/rules/bots.h"
#include "player_model/rules/character_stats.h"
#include "teams/battle_results_tracker.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {
namespace {

using TarvoShared::BattleEndArgs;
using TarvoShared::BattlePlayerStats;

char GetLosingSide(char winner) {
  if (winner == Constants::LOSS_TEAM || winner == Constants::CANCEL_TEAM) return winner;
  const char loser = TeamUtils::GetEnemyTeam(winner);
  return loser != Constants::TEAM_INVALID ? loser : Constants::DRAW_TEAM;
}

/// A report without players and scores.
BattleEndArgs MakeReport(const BattleManager& battle, char winner) {
  BattleEndArgs report;
  report.RoomName = battle.GetMatchInfo()->Room;
  report.WinningPlayers.emplace();
  report.WinningSideOfMap = std::string(1, winner);
  report.LosingPlayers.emplace();
  report.LosingSideOfMap = std::string(1, GetLosingSide(winner));
  report.BattleDurationMs = BattleManager::GetBattleTime();
  report.IsBotMatch = battle.GetMatchInfo()->IsBotMatch;
  return report;
}

std::shared_ptr<BattlePlayerStats> DescribePlayer(const PlayerManagerComponent& player,
                                                  const std::string& player_id) {
  auto stats = std::make_shared<BattlePlayerStats>();
  stats->PlayerId = player_id;
  stats->Characters.emplace();
  for (const auto& character : player.GetBattleResultsTracker().GetCharacterStats()) {
    auto used = std::make_shared<TarvoShared::BattleEndCharacterStats>();
    used->CharacterUid = character.CharacterUid;
    used->TimeUsed = character.TimeUsed;
    stats->Characters->push_back(std::move(used));
  }
  return stats;
}

/// Whether the player counts as present: he hasn't left, or the match has lasted `kLongEnough` ms.
/// In a cancelled fight all count, since all have lost their connection at once.
bool HasTakenPart(const BattlePlayerInfo& player, char winner) {
  constexpr int32_t kLongEnough = 30'000;
  const int32_t time = BattleManager::GetBattleTime();
  return !player.Connection->IsClosed() || time >= kLongEnough ||
         (winner == Constants::CANCEL_TEAM && time > 0);
}

TarvoShared::TextList GetUids(const BattlePlayerSelectionInfo& selection) {
  TarvoShared::TextList uids;
  for (const auto& character : selection.Characters) uids.push_back(character->Uid);
  return uids;
}

bool HasHeroRivalry(const PlayerSelections& selections) {
  if (selections.size() >= 2) {
    return TarvoShared::CharacterStatsUtils::HasHeroRivalry(GetUids(selections[0]),
                                                            GetUids(selections[1]));
  }
  Debug::LogWarning("Reporting battle end without two player selections");
  return false;
}

}  // namespace

std::optional<BattleEndArgs> MakeArenaEndReport(const BattleManager& battle,
                                                const PlayerJoinManager& players, char winner) {
  BattleEndArgs report = MakeReport(battle, winner);
  std::vector<std::string> reported;
  for (const PlayerManagerComponent* player : PlayerManagerComponent::GetAll()) {
    const BattlePlayerInfo* info = players.GetPlayer(player->PlayerNumber);
    const auto& result = player->GetBattleResultsTracker().GetBattleResults();
    if (!info || !result) {
      Debug::LogError(info ? "BattleResult is null" : "BattlePlayerInfo is null");
      return std::nullopt;
    }
    // A draw counts as a victory.
    const bool has_won = player->GetPlayerTeam() == winner || winner == Constants::DRAW_TEAM;
    if (!info->IsBotControlled() && HasTakenPart(*info, winner)) {
      auto& side = has_won ? report.WinningPlayers : report.LosingPlayers;
      side->push_back(DescribePlayer(*player, info->PlayerId));
      reported.push_back(info->PlayerId);
    }
    (has_won ? report.WinningScore : report.LosingScore) = result->ComputeTotalScore();
  }

  // Adds the players who never joined, or left early. The backend recognises them by their unused
  // heroes, and counts them as absent.
  const PlayerSelections& selections = battle.GetSelectionInfo();
  for (const BattlePlayerSelectionInfo& selection : selections) {
    const std::string& id = selection.PlayerId;
    if (id.empty() || TarvoShared::BotUtils::IsBotId(id) || std::ranges::count(reported, id) > 0) {
      continue;
    }
    report.LosingPlayers->push_back(
        TarvoShared::CharacterStatsUtils::GetCharacterStats(id, selection.Characters));
  }
  report.HasHeroRivalry = HasHeroRivalry(selections);
  return report;
}

BattleEndArgs MakeArenaCancelReport(const BattleManager& battle) {
  BattleEndArgs report = MakeReport(battle, Constants::CANCEL_TEAM);
  const auto add = [&](TarvoShared::OptionalText player_id) {
    report.LosingPlayers->push_back(std::make_shared<BattlePlayerStats>());
    report.LosingPlayers->back()->PlayerId = std::move(player_id);
  };
  add(BattleCommandUtils::GetPlayerId());
  const auto& opponent = battle.GetMatchInfo()->OpponentInfo;
  if (opponent && opponent->OpponentId) add(opponent->OpponentId);
  return report;
}

}  // namespace Vantor
