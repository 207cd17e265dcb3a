#pragma once

namespace Vantor {

/// Those that battles and menus use, on devices and servers alike.
void CreateGameManagers();

/// The start's last task: the player comes home, and the title screen is wiped away.
void EnterFirstState();

}  // namespace Vantor
