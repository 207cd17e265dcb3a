#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/system/subscription.h"

/// The connection to the backend as players see it: dialogs and disabled input.
namespace Vantor::TarvoHelper {

/// Tells the player that a command or the connection has failed. `action`: the command, for the
/// log; may be empty. If `is_fatal`, he can only reload the game. A battle server shows nothing,
/// but exits if `is_fatal`.
void ShowAlertDialog(std::string_view action, const std::exception_ptr& error, bool is_fatal);
inline void ShowExceptionDialog(std::string_view action, const std::exception_ptr& error) {
  ShowAlertDialog(action, error, true);
}
inline void ShowDesyncDialog(std::string_view action, const std::exception_ptr& error) {
  ShowAlertDialog(action, error, false);
}

// Dialogs after asking the director, the service that tells the game where its servers are. Their
// buttons reload the game.
void ShowDirectorError(const std::exception_ptr& error);
void ShowUpdateDialog();
/// `message`: the id of a text, or the text itself.
void ShowMaintenanceDialog(const std::string& message);

/// Whether the player is in a fight that goes on without the backend.
bool IsFighting();
/// Shows that the backend doesn't answer, until the subscription ends. The player can give up,
/// which reloads the game.
[[nodiscard]] Pellix::Subscription ShowOutage();

/// Warns that the new account could not be stored on this device.
void ShowNothingStored();

// These functions also show and hide the spinner. Calls are counted: each `DisableInput` needs an
// `EnableInput`.
void DisableInput();
void EnableInput();

}  // namespace Vantor::TarvoHelper
