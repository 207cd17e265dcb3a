#include "app/startup/presentation_startup_tasks.h"

#include "camera_input/overlays/performance_display_manager.h"
#include "camera_input/overlays/watermark_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/configs/settings.h"
#include "game/game_service.h"
#include "presentation/audio/audio_manager.h"
#include "presentation/vfx_manager.h"

namespace Vantor {

void LoadAudio(const OnStepDone& done) {
  if (!Settings::GetInstance().EnableAudio) return done();
  GameService::Get().AudioManager.Create().LoadAppStartupAudio(done);
}

void CreateRenderingManagers() {
  GameService::GetView().RenderingManager.Create();
  GameService::GetView().VFXManager.Create();
}

void StartPerformanceMonitoring() {
  PerformanceDisplayManager& display = GameService::GetView().PerformanceDisplayManager.Create();
  if (Settings::GetInstance().ShowFps) display.DisplayFPS();
  if (Settings::GetInstance().ShowWatermark) GameService::Get().Keep<WatermarkManager>();
}

}  // namespace Vantor
