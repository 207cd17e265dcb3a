/*
 * Searches for an opponent by handing the work to a MatchmakingController and copying its reply
 * into the shared match info. StartSearch sets up the controller and its callbacks; a match comes
 * back through Match, which fills in the info, sends MatchFound and then calls on_match_. The
 * callbacks hold weak pointers, so a controller that outlives the manager doesn't reach into it.
 */
#include "match/battle_match_manager.h"

#include <utility>

#include "backend/client/connection/matchmaking_controller.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/battle_results.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/relay/relay_qos_service.h"

namespace Vantor {

BattleMatchManager::BattleMatchManager() : match_info_(BattleMatchInfo::CreateBattleDefaults()) {}

void BattleMatchManager::StartSearch(std::function<void()> on_match, OnResult on_get_result,
                                     std::vector<std::string> characters, std::string squad,
                                     std::string map_id) {
  on_match_ = std::move(on_match);
  // Copied here, because map_id is moved into the search below.
  match_info_->MapId = map_id;
  const TarvoClient* client = TarvoClient::GetInstance();
  // If the first search ends here, there is no controller, and Stop and Cleanup have nothing to
  // do.
  if (!client || !client->IsInitialized()) {
    return Debug::LogError("Tarvo client is not initialized");
  }

  using TarvoShared::FindMatchResult;
  controller_ = std::make_shared<MatchmakingController>(MatchmakingController::Search{
      .Players = match_info_->Players,
      .Characters = std::move(characters),
      .Squad = std::move(squad),
      .MapId = std::move(map_id),
      .OnMatch =
          [weak = weak_from_this()](const FindMatchResult& match) {
            // The locked pointer keeps the manager alive until Match returns, even if a callback
            // drops the last other reference.
            if (const auto self = weak.lock()) self->Match(match);
          },
      .OnGetMatchResult =
          [weak = weak_from_this(),
           tell = std::move(on_get_result)](const FindMatchResult& result) {
            if (tell && !weak.expired()) tell(result);
          },
      .GetPing =
          [](std::string_view region) {
            const auto& qos = GameService::Get().Qos;
            return qos ? qos->GetPingForServerRegion(region) : 0;
          }});
  controller_->FindMatch();
}

void BattleMatchManager::Match(const TarvoShared::FindMatchResult& match) {
  match_info_->Room = match.RoomId.value_or("");
  match_info_->Token = match.Token.value_or("");
  match_info_->OpponentInfo = match.OpponentInfo;
  match_info_->BotLevel = match.BotLevel;
  // A reply without a map keeps the one that the search asked for.
  if (match.MapId) match_info_->MapId = *match.MapId;
  match_info_->SetIfBotMatch(match.IsBotMatch);
  // Comes after the fields are set, so observers and on_match_ see the complete match.
  SendClientEvent(EventId::MatchFound, *match_info_);
  if (on_match_) on_match_();
}

void BattleMatchManager::Stop() {
  if (controller_) controller_->Cancel();
}

void BattleMatchManager::Cleanup() {
  if (controller_) controller_->Cleanup();
}

int32_t BattleMatchManager::GetNumberOfOpponents() const {
  return controller_ ? controller_->GetCount() : match_info_->Players;
}

}  // namespace Vantor
