#pragma once

namespace Vantor {

/// Creates the managers that battles and menus use, on devices and servers alike.
void CreateGameManagers();

/// The start's last task. A server enters its match. A player is led on by the tutorials' master
/// script: home, or into the first battle.
void EnterFirstState();

}  // namespace Vantor
