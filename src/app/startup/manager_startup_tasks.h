#pragma once

namespace Vantor {

/// Creates the managers that battles and menus use; also called on servers.
void CreateGameManagers();

/// The last start-up task. A server enters its match. A player goes home, or where the tutorials'
/// master script leads: at first into a battle.
void EnterFirstState();

}  // namespace Vantor
