#pragma once

#include <string_view>

namespace Vantor {

/// Players see the number and report it to support: never renumber.
enum class FatalErrorEnum {
  None = 0,
  AudioManagerInitialization = 1,
  ClientConfigRequest = 2,
  ContentManagerStartup = 3,
  EmbeddedStringsStartup = 4,
  PatchFileLoad = 5,
  TarvoException = 7,
  SluicewayAuth = 10,
  StartupTask = 11,
  /// A `LoggedException` was thrown.
  Crash = 12,
};

/// The exit code of a battle server that ends with this error.
int GetExitCode(FatalErrorEnum code);

/// For errors after which the game cannot go on. Logs the description; then a player gets an alert
/// whose button reloads the game, and a battle server exits after this frame. Returns at once. An
/// empty `button_text` means "Reload". `advice`, shown instead of the error's number, tells the
/// player what to do; if the disk is full, the alert says that instead.
void FailFatally(FatalErrorEnum code, std::string_view description,
                 std::string_view button_text = {}, std::string_view advice = {});

}  // namespace Vantor
