#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

/// Done when the title screen has loaded or has failed to.
void OpenTitleScreen(const OnStepDone& done);
/// Done when the frame of popups has loaded or has failed to. Not for servers.
void CreateUIManagers(const OnStepDone& done);

}  // namespace Vantor
