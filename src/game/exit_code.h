#pragma once

namespace Vantor {

/// The process's exit codes; services/README.md describes them for operators.
enum class ExitCode {
  /// For a battle server: the backend has the result, or a signal came before any player.
  Ok = 0,
  NoDisplay = 1,
  BadArguments = 2,
  // Only for battle servers.
  CannotLoad = 3,
  NobodyCame = 4,
  ConnectionLost = 5,
  NotReported = 6,
  /// A signal ended the server during the match, or before the backend had the result.
  EndedEarly = 7,
  /// The number of the `FatalErrorEnum` is added to this.
  Fatal = 10,
};

}  // namespace Vantor
