#include "game/tarvo_helper.h"

#include <cstdlib>

#include "analytics/analytics.h"
#include "backend/client/command_status_code.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "camera_input/input_manager.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/logging/debug.h"
#include "core/web/iweb_manager.h"
#include "game/fatal_error.h"
#include "game/game_utils.h"
#include "match/running_battle.h"
#include "platform/system/clock.h"
#include "platform/system/folders.h"
#include "player_model/game_status.h"
#include "screens/base/alert_screen.h"
#include "screens/base/choice_popups.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace {

using Corvane::Tarvo::CommandStatusCode;

struct Failure {
  std::string Message;
  int32_t Status = 0;
  bool IsUnreachable = false;
};

Failure GetFailure(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const UnexpectedStatusException& e) {
    return {e.what(), e.Status};
  } catch (const Corvane::Tarvo::SecurityException& e) {
    return {e.what(), e.Status};
  } catch (const Corvane::Tarvo::ServerNotReachableException& e) {
    return {.Message = e.what(), .IsUnreachable = true};
  } catch (const std::exception& e) {
    // A failure that a command's callback ignores arrives nested in another exception.
    const auto* outer = dynamic_cast<const std::nested_exception*>(&e);
    return outer && outer->nested_ptr() ? GetFailure(outer->nested_ptr()) : Failure{e.what()};
  }
}

/// Empty if there is no advice for this failure.
std::string GetAdvice(const Failure& failure) {
  const Lang& lang = Service::GetLang();
  if (failure.IsUnreachable) return lang.Get(StringId::CONNECTION_ERROR_DESC);
  using TarvoShared::GameStatus;
  if (failure.Status == static_cast<int32_t>(GameStatus::TooManyNewPlayers)) {
    return lang.Get(StringId::NEW_PLAYERS_DESC);
  }
  if (failure.Status == static_cast<int32_t>(GameStatus::OldContent)) {
    return lang.Get(StringId::OLD_CONTENT_DESC);
  }
  const TarvoClient* client = TarvoClient::GetInstance();
  if (failure.Status != static_cast<int32_t>(CommandStatusCode::SecurityAuthenticationFailed) ||
      !client || !client->GetRequestQueue()) {
    return "";
  }
  // The usual causes of a refused login: the device's clock is wrong by a day or more, or the
  // player's secret belongs to another backend.
  constexpr int64_t kDay = 24 * 3600;
  const bool is_clock_wrong =
      std::abs(client->GetRequestQueue()->GetRawServerTime().ToUnixSeconds() -
               Clock::GetUtcNow().ToUnixSeconds()) >= kDay;
  return is_clock_wrong ? lang.Get(StringId::CLOCK_ERROR_DESC)
                        : lang.Get(StringId::UNKNOWN_PLAYER_DESC, Folders::GetData());
}

std::string GetText(const Failure& failure) {
  const Lang& lang = Service::GetLang();
  return Format("{0}\n\n{1}",
                lang.Get(failure.IsUnreachable ? StringId::CONNECTION_ERROR_DESC
                                               : StringId::SERVER_ERROR_DESC),
                lang.Get(StringId::SERVER_ERROR_INFO, failure.Status));
}

void ShowDuplicateLogin() {
  const Lang& lang = Service::GetLang();
  const Ref<ConfirmationPopupScreen> popup = CreateScreen<ConfirmationPopupScreen>();
  popup->EnableOnButtonMode(true);
  popup->SetText(lang.Get(StringId::UI_ACCT_SYNC_DUPE_LOGIN_TITLE),
                 lang.Get(StringId::UI_ACCT_SYNC_DUPE_LOGIN_BODY));
  popup->ShouldPreventClose = true;
  // Input may be disabled until a reply that will never arrive.
  Service::GetUserInput().PushEnable();
  popup->SetCallback([popup] {
    Service::GetUserInput().PopEnable();
    popup->ShouldPreventClose = false;
    SendClientEvent(EventId::PlayerDupeLoginRestartConfirmed);
  });
  popup->Open(ScreenMode::Overlay);
}

}  // namespace

void TarvoHelper::ShowAlertDialog(std::string_view action, const std::exception_ptr& error,
                                  bool is_fatal) {
  if (TarvoClient* client = TarvoClient::GetInstance()) client->FlushLog();
  const Failure failure = GetFailure(error);
  const bool is_playing_elsewhere =
      failure.Status == static_cast<int32_t>(CommandStatusCode::LoginTimeMismatch);
  if (is_playing_elsewhere) {
    Debug::LogInfo(failure.Message);
  } else if (action.empty()) {
    Debug::LogException(error);
  } else {
    Debug::LogErrorFormat("The {0} command failed. Status: {1}. Message: {2}", action,
                          failure.Status, failure.Message);
  }
  if (Settings::GetInstance().IsHeadlessServer) {
    if (is_fatal) FailFatally(FatalErrorEnum::TarvoException, failure.Message);
  } else if (is_playing_elsewhere) {
    ShowDuplicateLogin();
  } else if (is_fatal) {
    FailFatally(FatalErrorEnum::TarvoException, GetText(failure), "", GetAdvice(failure));
  } else {
    AlertScreen::ShowModal(
        Service::GetLang().Get(failure.IsUnreachable ? StringId::CONNECTION_ERROR_TITLE
                                                     : StringId::ERROR_TITLE),
        GetText(failure));
  }
}

void TarvoHelper::ShowDirectorError(const std::exception_ptr& error) {
  const Failure failure = GetFailure(error);
  Analytics::LogHandledException(Exception(failure.Message));
  FailFatally(FatalErrorEnum::ClientConfigRequest,
              Settings::GetInstance().IsHeadlessServer
                  ? failure.Message
                  : Service::GetLang().Get(StringId::SERVER_ERROR_DESC),
              "", GetAdvice(failure));
}

void TarvoHelper::ShowUpdateDialog() {
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::UPDATE_NOW_TITLE), lang.Get(StringId::UPDATE_NOW_DESC),
                         lang.Get(StringId::UPDATE_NOW_BUTTON), [] {
                           GameUtils::OpenStorePage();
                           SendClientEvent(EventId::UpdateNowButtonClicked);
                         });
}

void TarvoHelper::ShowMaintenanceDialog(const std::string& message) {
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::MAINTENANCE_TITLE),
                         lang.GetOptional(message).value_or(message), lang.Get(StringId::RELOAD),
                         [] { SendClientEvent(EventId::AlertReloadButtonClicked); });
}

bool TarvoHelper::IsFighting() {
  const RunningBattle* battle = RunningBattle::GetCurrent();
  return battle && !battle->IsOver() && !Service::GetWebManager()->IsPlayerWaitingInVain();
}

Subscription TarvoHelper::ShowOutage() {
  const Lang& lang = Service::GetLang();
  const Ref<AlertScreen> alert = CreateScreen<AlertScreen>(
      AlertScreen::Message{.Title = lang.Get(StringId::CONNECTION_ERROR_TITLE),
                           .Description = lang.Get(StringId::OUTAGE_DESC),
                           .ButtonText = lang.Get(StringId::OUTAGE_BUTTON),
                           .IsFatal = true,
                           .IsButtonRisky = true});
  alert->Open(ScreenMode::Overlay);
  return Subscription([alert] {
    if (alert) alert->Close();
  });
}

void TarvoHelper::ShowNothingStored() {
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::NOTHING_STORED_TITLE),
                         lang.Get(StringId::NOTHING_STORED_DESC, Folders::GetData()));
}

void TarvoHelper::DisableInput() { UIUtils::DisableUiInput(); }
void TarvoHelper::EnableInput() { UIUtils::EnableUiInput(); }

}  // namespace Vantor
