#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

void LoadAudio(const OnStepDone& done);
void CreateRenderingManagers();
/// Also the overlays that the settings `ShowFps` and `ShowWatermark` ask for.
void StartPerformanceMonitoring();

}  // namespace Vantor
