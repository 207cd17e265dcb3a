// Handles matches that lose their connection or are called off: the player returns home, and can
// search for the next match.

#include "backend/args/battle_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/battle_results.h"
#include "battle/flow/arena_battle_manager.h"
#include "battle/flow/arena_end_report.h"
#include "battle/network/battle_command_utils.h"
#include "battle/network/battle_network_manager.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/payloads/hud_payloads.h"
#include "game/payloads/loading_payloads.h"
#include "match/battle_match_info.h"
#include "match/mission_component.h"
#include "network/replication/network_client.h"
#include "player_meta/home_link.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "screens/base/alert_screen.h"
#include "screens/base/choice_popups.h"

namespace Vantor {

/// `result`: null if the backend has none.
static void ShowConnectionError(const TarvoShared::ArenaEndResult* result) {
  if (Settings::GetInstance().AlternateTransport == Constants::TRANSPORT_SOCKET) {
    Debug::LogWarning("Is RoomServer Running? Disable AlternateTransport?");
  }
  const Lang& lang = Service::GetLang();
  std::string message = lang.Get(StringId::BATTLE_ERROR_DISCONNECTED_UNKNOWN);
  if (result) {
    message = PlayerMetaUtils::GetPlayer()->Arena->DidWin
                  ? lang.Get(StringId::BATTLE_ERROR_DISCONNECTED_DESC)
                  : lang.Get(StringId::BATTLE_ERROR_DISCONNECTED_LOST, result->TrophiesEarned);
  }
  AlertScreen::ShowModal(lang.Get(StringId::BATTLE_ERROR_DISCONNECTED_TITLE), message);
}

void ArenaBattleManager::OnDisconnect(ExitCode why) {
  if (!Settings::GetInstance().IsHeadlessServer) {
    // The server can't announce the results any more, so the device asks for them now.
    if (HasMissionEnded()) MissionSimSystem::GetCurrent().CompleteMissionEndCommand();
    return BreakOff(/*is_disconnected=*/true);
  }
  if (!end_.TryGoOn(BattleEnd::Told)) return;
  SetExitCode(why);
  // A failure is not reported, since the report would count the players as absent.
  const bool has_failed = why != ExitCode::NobodyCame;
  // The server exits even if the backend doesn't reply.
  constexpr float kPatience = 10;
  error_timer_.Start(has_failed ? 0 : kPatience, [this] { LeaveBattleState({}); });
  if (!has_failed) CancelBattle([this] { LeaveBattleState({}); });
}

void ArenaBattleManager::WatchConnection() {
  // The server sends its clock every second.
  constexpr float kPatience = 2;
  const auto is_silent = std::make_shared<bool>(false);
  connection_watch_.StartRepeating(kPatience, [this, is_silent, heard = int64_t{-1}]() mutable {
    const NetworkClient* client = network_manager_->GetClient();
    if (!client || end_.Has(BattleEnd::Told)) return;
    const int64_t bytes = client->GetConnection()->StatsIn.Bytes;
    const bool was_silent = std::exchange(*is_silent, std::exchange(heard, bytes) == bytes);
    if (was_silent || !*is_silent) return;
    HudNotificationModel warning;
    warning.IsRed = true;
    warning.StringId = StringId::UI_LINE_SILENT;
    warning.IsTrue = [is_silent] { return *is_silent; };
    SendClientEvent(EventId::HudNotificationShown, warning);
  });
}

void ArenaBattleManager::BreakOff(bool is_disconnected) {
  const bool is_in_battle = is_disconnected ? !IsWaitedFor() : HasBegun();
  if (!TryTellPlayer()) return;
  constexpr float kDelay = 1;
  error_timer_.Start(is_in_battle ? 0 : kDelay, [this, is_disconnected, is_in_battle] {
    CloseSearch();
    network_manager_->EndBattle();
    if (is_in_battle) {
      if (is_disconnected) {
        ArenaCookie cookie;
        cookie.Id = GetMatchInfo()->Room;
        cookie.Context = GetOpposingPlayerId();
        SendClientEvent(EventId::BattleLocalPlayerDisconnected, cookie);
      }
      // One retry is enough: while the player returns home, the server notices his absence.
      constexpr int kRetries = 1;
      LeaveBattleState([] {
        BattleCommandUtils::GetArenaResult(
            kRetries, [](const auto& result) { ShowConnectionError(result.get()); });
      });
    } else if (is_disconnected) {
      // Doesn't wait for the reply, since the backend may be unreachable too.
      CancelBattle([] {});
      OfferNextMatch(StringId::BATTLE_ERROR_DISCONNECTED_DESC);
    } else {
      OfferNextMatch(StringId::BATTLE_ERROR_FINDMATCH_OPPONENT_DISCONNECT_DESC);
    }
  });
}

void ArenaBattleManager::CancelBattle(std::function<void()> then) {
  BattleCommandUtils::SendArenaBattleEndCommand(
      MakeArenaCancelReport(*this),
      [go_on = stay_.Bind(std::move(then))](CommandCallResult& result) {
        BattleCommandUtils::TryConsume(result);
        go_on();
      });
}

void ArenaBattleManager::OfferNextMatch(std::string_view reason) {
  const Lang& lang = Service::GetLang();
  YesNoPopupScreen::ShowCustomChoice(
      lang.Get(StringId::BATTLE_ERROR_DISCONNECTED_TITLE), lang.Get(reason),
      lang.Get(StringId::FIND_MATCH), lang.Get(StringId::CANCEL),
      stay_.Bind([this](bool wants_next) {
        if (wants_next) {
          SendClientEvent(EventId::HomeLinkChosen,
                          Boxed(ScreenDeepLinkInfo{.DeepLinkChoice = ScreenTypes::ArenaMatchmaking,
                                                   .ShowNavBar = false}));
        }
        LeaveBattleState({});
      }));
}

}  // namespace Vantor
