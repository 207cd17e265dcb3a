#pragma once

namespace Vantor {

void CreateRenderingManagers();
/// Also the overlays that the settings `ShowFps` and `ShowWatermark` ask for.
void StartPerformanceMonitoring();

}  // namespace Vantor
