/*
 * Sets up what the player sees and hears: sound, the notice about purchases, rendering, and the
 * performance overlays. The two functions that take `done` must see that it gets called on every
 * path, since the start-up may wait for it; the other two finish their work before they return.
 */
#include "app/startup/presentation_startup_tasks.h"

#include "analytics/client_performance_analytics_manager.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "camera_input/overlays/performance_display_manager.h"
#include "camera_input/overlays/watermark_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "game/game_service.h"
#include "presentation/audio/audio_manager.h"
#include "presentation/vfx_manager.h"
#include "screens/base/alert_screen.h"

namespace Vantor {

void LoadAudio(const OnStepDone& done) {
  if (!Settings::GetInstance().EnableAudio) return done();
  GameService::Get().AudioManager.Create().LoadAppStartupAudio(done);
}

void ShowIapDisclosure(const OnStepDone& done) {
  const bool is_new = GameService::Get().TarvoContext->IsNewPlayer;
  // Only a new player gets the notice, and only if the settings report a reader. Otherwise the
  // step is done at once, and anything that waits for it goes on.
  if (!is_new || !Settings::GetInstance().HasReader()) return done();
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::UI_IAP_DISCLOSURE_TITLE),
                         lang.Get(StringId::UI_IAP_DISCLOSURE_BODY), lang.Get(StringId::OK), done);
}

void CreateRenderingManagers() {
  const RenderingManager& rendering = GameService::GetView().RenderingManager.Create();
  // The quality is not logged on a headless server, though both managers are created there too.
  if (!Settings::GetInstance().IsHeadlessServer) rendering.GetQuality().LogDeviceSupport();
  GameService::GetView().VFXManager.Create();
}

void StartPerformanceMonitoring() {
  PerformanceDisplayManager& display = GameService::GetView().PerformanceDisplayManager.Create();
  if (Settings::GetInstance().ShowFps) display.DisplayFPS();
  // The analytics need the backend client, which is dereferenced here, so this must run after
  // `LoadPlayerStartupTask` has created it. They take their frame rates from the display's
  // monitor, even if `ShowFps` is off.
  if (Settings::GetInstance().LogPerformance && !Settings::GetInstance().IsHeadlessServer) {
    GameService::Get().Keep<ClientPerformanceAnalyticsManager>(*GameService::Get().TarvoClient,
                                                               display.GetFPSMonitor());
  }
  if (Settings::GetInstance().ShowWatermark) GameService::Get().Keep<WatermarkManager>();
}

}  // namespace Vantor
