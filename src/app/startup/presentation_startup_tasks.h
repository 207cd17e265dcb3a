#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

void LoadAudio(const OnStepDone& done);
/// Informs new players about in-app purchases.
void ShowIapDisclosure(const OnStepDone& done);
void CreateRenderingManagers();
/// Also applies the settings `ShowFps`, `ShowWatermark` and `LogPerformance`.
void StartPerformanceMonitoring();

}  // namespace Vantor
