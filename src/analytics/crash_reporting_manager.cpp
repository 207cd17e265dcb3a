/*
 * Starts the crash reporter, or takes over one that already exists, and feeds it the player's id,
 * a tutorial flag and a trail of breadcrumbs. Construction only obtains the reporter; the game's
 * events are followed once `ObserveEvents` has run. Each handler then reduces its payload to a
 * short text, which goes both to the reporter and, if there is one, to the file log.
 */
#include "analytics/crash_reporting_manager.h"

#include "backend/results/login_results.h"
#include "content/configs/auth_constants.h"
#include "content/configs/pref_constants.h"
#include "core/collections/tuples.h"
#include "core/host/service.h"
#include "core/logging/file_log_appender.h"
#include "core/states/state_machine.h"
#include "platform/scenes/scene.h"
#include "platform/system/preferences.h"
#include "platform/text/format.h"
#include "player_meta/home_link.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

namespace {

/// Events that leave a breadcrumb, and the breadcrumb's name.
constexpr std::pair<EventId, const char*> kBreadcrumbs[] = {
    {EventId::ApplicationFinishedLoading, "ApplicationFinishedLoading"},
    {EventId::BattleAllPlayersFinishedLoading, "BattleAllPlayersFinishedLoading"},
    {EventId::BattleLocalPlayerFinishedLoading, "BattleLocalPlayerFinishedLoading"},
    {EventId::MapLoaded, "MapLoaded"},
    {EventId::GameReloadStarted, "GameReloadStarted"},
    {EventId::UIScreenOpened, "UIScreenOpened"},
    {EventId::UIScreenOpenedTutorial, "UIScreenOpened"},
    {EventId::UIScreenClosedTutorial, "UIScreenClosed"},
    {EventId::ReloadScreenOpened, "ReloadScreenOpened"},
    {EventId::ButtonPressed, "ButtonPressed"},
    {EventId::TutorialCompleted, "TutorialCompleted"},
};

/// The payload's text or screen type; empty if it has neither.
std::string GetDetail(Object* payload) {
  // A failed cast gives null, also for a null payload, so events without a payload end up with an
  // empty detail and leave just their name.
  if (const auto* text = dynamic_cast<const Boxed<std::string>*>(payload)) return text->Value;
  const auto* menu = dynamic_cast<const Boxed<ScreenTypes>*>(payload);
  return menu ? EnumTable<ScreenTypes>::GetName(menu->Value) : "";
}

Ref<CrashReporter> StartCrashReporter() {
  constexpr const char* kName = CrashReportingManager::GAME_OBJECT_NAME;
  // The object is kept across scenes, so a later manager finds it by name and shares its reporter
  // instead of adding a second one.
  if (const Ref<SceneObject> kept = Scene::Find(kName)) return kept->Get<CrashReporter>();
  const Ref<SceneObject> object = SceneObject::Create(kName);
  Scene::KeepAcrossScenes(object);
  // The object stays inactive until both app ids are set, so the reporter is not activated without
  // them.
  object->SetActive(false);
  const Ref<CrashReporter> reporter = object->Add<CrashReporter>();
  reporter->IosAppId = AuthConstants::CRASH_REPORTER_APP_ID_IOS;
  reporter->AndroidAppId = AuthConstants::CRASH_REPORTER_APP_ID_ANDROID;
  object->SetActive(true);
  reporter->ReportsUnhandled = true;
  return reporter;
}

}  // namespace

CrashReportingManager::CrashReportingManager() : reporter_(StartCrashReporter()) {}

void CrashReportingManager::ObserveEvents() {
  for (const auto& row : kBreadcrumbs) {
    events_.OnClient(row.first, [this, name = row.second](Object* payload) {
      LeaveBreadcrumb(name, GetDetail(payload));
    });
  }
  // This event is also in `kBreadcrumbs`, so it has two observers: one leaves the breadcrumb, this
  // one updates the flag in the metadata.
  events_.OnClient(EventId::TutorialCompleted, [this] { NoteFue(); });
  events_.OnClient(EventId::PlayerLoginCompleted,
                   [this](const Boxed<std::shared_ptr<TarvoShared::LoginResult>>& login) {
                     // The id and the flag are refreshed before the breadcrumb, so they are up to
                     // date when the login appears in the trail.
                     SetPlayerId();
                     NoteFue();
                     LeaveBreadcrumb("PlayerLoginCompleted",
                                     Format("Daily Count #{0}", login.Value->DailyLoginCount));
                   });
  events_.OnClient(EventId::GameStateChanged, [this] {
    const IState* state = Service::GetStateMachine()->GetCurrentState();
    // The name comes from the state's dynamic type, so new states need no entry here. Without a
    // current state only the event's name is left.
    LeaveBreadcrumb("GameStateChanged", state ? Type::Of(*state).GetShortName() : "");
  });
}

void CrashReportingManager::LogHandledException(const std::exception& exception) const {
  // At the end of the process the reporter may be destroyed before the game.
  if (reporter_) reporter_->LogHandledException(exception);
}

void CrashReportingManager::SetPlayerId() const {
  const std::string id = Preferences::GetText(PrefConstants::GetPlayerIdPref());
  // An empty preference must not overwrite a name that was set earlier.
  if (!id.empty()) reporter_->UserName = id;
}

void CrashReportingManager::LeaveBreadcrumb(std::string_view name, std::string_view detail) const {
  // The detail follows a colon: a third login of the day gives `PlayerLoginCompleted:Daily Count
  // #3`, while an event without detail gives its bare name.
  const std::string crumb = detail.empty() ? std::string(name) : Format("{0}:{1}", name, detail);
  LeaveBreadcrumb(crumb);
  // Also written to the player's own log, where it shows what led to a crash.
  if (const auto file = Service::GetFileLogAppender()) file->LogInfo("Breadcrumb: " + crumb);
}

void CrashReportingManager::NoteFue() const {
  SetMetaData(METADATA_KEY_FUE, PlayerMetaUtils::HasCompletedFue() ? "1" : "0");
}

}  // namespace Vantor
