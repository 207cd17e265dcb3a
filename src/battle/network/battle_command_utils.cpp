#include "battle/network/battle_command_utils.h"

#include <chrono>
#include <utility>

#include "backend/args/battle_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_queue.h"
#include "backend/results/battle_results.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::BattleCommandUtils {
namespace {

void Send(std::string_view name, AnyRecord args, Handler handler) {
  if (!Settings::GetInstance().IsHeadlessServer) PlayerMetaUtils::UpdateTime();
  TarvoClient& client = *GameService::Get().TarvoClient;
  client.CallCommand(
      client.CreateNewCommand2(name).SetArgs(std::move(args)).SetCallback(std::move(handler)));
}

void SendForPlayer(std::string_view name, std::string_view player_id, Handler handler) {
  Send(name, TarvoShared::PlayerIdArgs{std::string(player_id)}, std::move(handler));
}

}  // namespace

std::string GetPlayerId() {
  const TarvoContext* account = GameService::Get().TarvoContext.Get();
  return account && !account->PlayerId.empty() ? account->PlayerId : "unused";
}

bool TryConsume(CommandCallResult& result) {
  if (Debug::Guard([&] { result.Consume(); })) return true;
  result.Skip();
  return false;
}

void Resend(CommandCallResult& result) {
  constexpr std::chrono::seconds kDelay(3);
  try {
    result.Consume();
  } catch (const UnexpectedStatusException&) {
    result.Resend(kDelay);
  }
}

void SendBattleGetAllPlayerSelections(std::string_view room, Handler handler) {
  TarvoShared::BattleGetAllPlayerSelectionsArgs args;
  args.PlayerId = GetPlayerId();
  args.RoomId = room;
  Send("battle.getAllSelections", std::move(args), std::move(handler));
}

void SendBattleGetSelection(std::string_view player_id, Handler handler) {
  SendForPlayer("battle.getSelection", player_id, std::move(handler));
}

void SendBattleGetBotInfo(std::string_view player_id, Handler handler) {
  SendForPlayer("battle.getBotInfo", player_id, std::move(handler));
}

void SendArenaBattleEndCommand(TarvoShared::BattleEndArgs args, Handler handler) {
  args.PlayerId = GetPlayerId();
  Send("battle.end", std::move(args), std::move(handler));
  GameService::Get().TarvoClient->GetRequestQueue()->Flush();
}

/// Updates the account from the reply. Null if the backend has no result.
static std::shared_ptr<TarvoShared::ArenaEndResult> TakeArenaResult(CommandCallResult& reply) {
  const auto results = reply.Consume<TarvoShared::BattleGetResultsResult>();
  if (!results || !results->ArenaResult) return nullptr;
  TarvoClient& client = *GameService::Get().TarvoClient;
  if (results->PlayerModel) client.UpdatePlayerModel(results->PlayerModel);
  client.UpdatePlayerRank(results->Rank);
  SendClientEvent(EventId::ArenaBattleResultsRetrieved, Boxed(results->ArenaResult));
  return results->ArenaResult;
}

void GetArenaResult(int retries,
                    std::function<void(std::shared_ptr<TarvoShared::ArenaEndResult>)> on_result) {
  PlayerMetaUtils::GetBattleEndResults(
      [retries, on_result = std::move(on_result)](CommandCallResult& reply) {
        auto result = TakeArenaResult(reply);
        if (result || retries <= 0) return on_result(std::move(result));
        // With input enabled, the player could start a match, during which the result would arrive.
        UIUtils::DisableUiInput();
        GameService::Get().TarvoClient->GetScheduler().Schedule(
            std::chrono::seconds(1), [retries, on_result] {
              UIUtils::EnableUiInput();
              GetArenaResult(retries - 1, on_result);
            });
      });
}

}  // namespace Vantor::BattleCommandUtils
