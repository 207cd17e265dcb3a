#pragma once

namespace Vantor {

/// Those that battles and menus use, on devices and servers alike.
void CreateGameManagers();

}  // namespace Vantor
