#include "app/reload_game_manager.h"

#include "analytics/analytics.h"
#include "app/splash.h"
#include "assets/asset_manager.h"
#include "backend/client/connection/tarvo_client.h"
#include "camera_input/input_manager.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "core/web/iweb_manager.h"
#include "game/fatal_error.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/render_settings.h"
#include "platform/scenes/scene.h"
#include "platform/system/clock.h"
#include "platform/text/format.h"

namespace Vantor {

static Routine ReloadGame() {
  // The caller is still in the middle of a frame.
  co_await NextFrame();
  TarvoClient* const client = TarvoClient::GetInstance();
  // The player is waiting, so the last messages get two seconds at most.
  const double last_moment = Clock::GetPreciseRealTime() + 2;
  while (client && !client->HasSentEverything() && Clock::GetPreciseRealTime() < last_moment) {
    co_await NextFrame();
  }
  co_await EndOfFrame();
  Service::GetWebManager()->CancelAll();
  if (client) client->CancelAll();
  // The old scene exists for one more frame, without its assets.
  std::vector<Ref<Camera>> cameras;
  Scene::FindAll(cameras);
  for (const Ref<Camera>& camera : cameras) camera->SetEnabled(false);
  Service::GetAssets().ReleaseAll();
  // Otherwise the next game would take a battle's sky and fog for the defaults.
  RenderSettings::Get() = {};
  Splash::LoadMainScene();
}

ReloadGameManager::ReloadGameManager() {
  for (const EventId id : {EventId::AlertReloadButtonClicked, EventId::LocaleConfirmButtonClicked,
                           EventId::UpdateNowButtonClicked, EventId::PlayerLoginUpdatedBySocial,
                           EventId::PlayerDupeLoginRestartConfirmed}) {
    // Reacts last, since a reload stops the analytics, which also report these events.
    events_.OnClient(
        id, [this, id] { StartReload(EnumTable<EventId>::GetName(id)); },
        EventPriority::AfterDefault);
  }
}

void ReloadGameManager::StartReload(std::string_view reload_type) {
  if (std::exchange(is_reloading_, true)) return;
  if (Settings::GetInstance().IsHeadlessServer) {
    FailFatally(FatalErrorEnum::None, Format("A server cannot reload: {0}", reload_type));
    return;
  }
  Analytics::LogKpi(KpiId::EventCountForceReloadLogObject);
  if (TarvoClient* client = TarvoClient::GetInstance()) client->FlushLog();
  Service::GetUserInput().UnregisterAll();
  Service::GetUserInput().IncDisable();
  SendClientEvent(EventId::GameReloadStarted, Boxed<std::string>(std::string(reload_type)));

  Behaviour& host = Service::GetRoutineFactory();
  host.SetEnabled(false);
  host.StartRoutine(ReloadGame());
}

}  // namespace Vantor
