#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

/// Done when it stands, or has failed to load. That ends a server, whose files are damaged.
void OpenTitleScreen(const OnStepDone& done);
/// Done when popups have their frame. Not for servers.
void CreateUIManagers(const OnStepDone& done);

}  // namespace Vantor
