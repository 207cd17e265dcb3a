#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

void LoadAudio(const OnStepDone& done);
/// Tells new players what the game costs them.
void ShowIapDisclosure(const OnStepDone& done);
void CreateRenderingManagers();
/// Also applies the settings `ShowFps`, `ShowWatermark` and `LogPerformance`.
void StartPerformanceMonitoring();

}  // namespace Vantor
