#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

void LoadAudio(const OnStepDone& done);
/// Tells new players what the game costs them.
void ShowIapDisclosure(const OnStepDone& done);
void CreateRenderingManagers();
/// Also what the settings `ShowFps`, `ShowWatermark` and `LogPerformance` ask for.
void StartPerformanceMonitoring();

}  // namespace Vantor
