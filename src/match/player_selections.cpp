#include "match/player_selections.h"

#include "backend/client/connection/tarvo_context.h"
#include "backend/results/battle_results.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/bots.h"

namespace Vantor {
namespace {

using Team = TarvoShared::RecordList<TarvoShared::CharacterData>;

/// Returns the team without null entries, which the backend's reply may contain.
Team ReadTeam(const std::optional<Team>& sent) {
  Team team = sent.value_or(Team());
  std::erase(team, nullptr);
  return team;
}

void SetBotAsOpponent(BattleMatchInfo& match, std::optional<Team> team,
                      std::optional<std::string> squad) {
  match.OpponentInfo = std::make_shared<TarvoShared::OpponentMatchmakingInfoResult>();
  match.OpponentInfo->OpponentCharacterSelection = std::move(team);
  match.OpponentInfo->OpponentSquadSelection = std::move(squad);
}

void AddLocalPlayer(PlayerSelections& selections) {
  const std::string player_id = GameService::Get().TarvoContext->PlayerId;
  const auto uids = PlayerMetaUtils::GetCharacterSelection();
  if (uids.empty()) {
    return Debug::LogWarningFormat(
        "[ProcessPlayerSelectionsUsingMatchInfo] User selection is incomplete! id:{0}", player_id);
  }
  Team team;
  for (const std::string& uid : uids) {
    if (auto data = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid)) {
      team.push_back(std::move(data));
    } else {
      Debug::LogWarningFormat(
          "[ProcessPlayerSelectionsUsingMatchInfo] User character data not available! uid:{0}",
          uid);
    }
  }
  selections.push_back({player_id, PlayerMetaUtils::GetName(), std::move(team),
                        PlayerMetaUtils::GetSquadSelection()});
}

void AddOpponent(PlayerSelections& selections, const BattleMatchInfo& match) {
  const auto& opponent = *match.OpponentInfo;
  const std::string id = opponent.OpponentId.value_or("");
  const std::string squad = opponent.OpponentSquadSelection.value_or("");
  if (!opponent.OpponentCharacterSelection || squad.empty()) {
    return Debug::LogWarningFormat(
        "[ProcessPlayerSelectionsUsingMatchInfo] Opponent selection is incomplete! id:{0}", id);
  }
  selections.push_back(
      {id, match.GetOpponentName(), ReadTeam(opponent.OpponentCharacterSelection), squad});
}

}  // namespace

PlayerSelections ProcessPlayerSelectionUsingResult(
    const TarvoShared::BattleGetAllPlayerSelectionsResult& result, BattleMatchInfo& match) {
  Debug::LogInfo("[ProcessPlayerSelectionUsingResult]");
  PlayerSelections selections;
  if (!result.SelectionResults) return selections;
  for (const auto& player : *result.SelectionResults) {
    if (!player) continue;
    selections.push_back({player->PlayerUid.value_or(""), player->PlayerName.value_or(""),
                          ReadTeam(player->Characters), player->Squad.value_or("")});
    if (!match.IsBotMatch) continue;
    selections.push_back({std::string(TarvoShared::BotUtils::BOT_ID), match.GetOpponentName(),
                          ReadTeam(player->BotCharacterSelection),
                          player->BotSquadSelection.value_or("")});
    SetBotAsOpponent(match, player->BotCharacterSelection, player->BotSquadSelection);
  }
  return selections;
}

PlayerSelections ProcessPlayerSelectionsUsingMatchInfo(BattleMatchInfo& match) {
  namespace Bots = TarvoShared::BotUtils;
  Debug::LogInfo("[ProcessPlayerSelectionsUsingMatchInfo]");
  PlayerSelections selections;
  AddLocalPlayer(selections);
  if (match.IsBotMatch && !match.OpponentInfo) {
    // In two statements, since the team must take its random numbers before the squad.
    Team team = Bots::GenerateBotControlledCharacterSelection(
        selections.empty() ? Team() : selections.front().Characters);
    SetBotAsOpponent(match, std::move(team), Bots::GenerateBotControlledSquadSelection());
  }
  if (match.OpponentInfo) AddOpponent(selections, match);
  return selections;
}

}  // namespace Vantor
