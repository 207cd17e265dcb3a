#pragma once

#include <functional>

// What the game's start does for its screens, in this order.

namespace Vantor {

/// Calls back when it stands, or has failed to load. That ends a server, whose files are damaged.
void OpenTitleScreen(const std::function<void()>& on_done);
/// Calls back when popups have their frame. Not for servers.
void CreateUIManagers(const std::function<void()>& on_done);

}  // namespace Vantor
