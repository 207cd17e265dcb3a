#pragma once

namespace Vantor {

/// Those that battles and menus use, on devices and servers alike.
void CreateGameManagers();

/// From here on the account's changes are told and counted.
void EnterFirstState();

}  // namespace Vantor
