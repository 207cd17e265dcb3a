/*
 * Creates the rendering manager and the performance display, whose frame rate and watermark appear
 * only if the settings ask for them.
 */
#include "app/startup/rendering_startup_tasks.h"

#include "camera_input/overlays/performance_display_manager.h"
#include "camera_input/overlays/watermark_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/configs/settings.h"
#include "game/game_service.h"

namespace Vantor {

void CreateRenderingManagers() { GameService::GetView().RenderingManager.Create(); }

void StartPerformanceMonitoring() {
  // The display is created even if both settings are off, so other code can rely on it.
  PerformanceDisplayManager& display = GameService::GetView().PerformanceDisplayManager.Create();
  if (Settings::GetInstance().ShowFps) display.DisplayFPS();
  if (Settings::GetInstance().ShowWatermark) GameService::Get().Keep<WatermarkManager>();
}

}  // namespace Vantor
