#pragma once

namespace Vantor {

/// How the process has ended, for whoever has started it; services/README.md tells operators.
enum class ExitCode {
  /// A battle server: the match is over, and the backend knows how.
  Ok = 0,
  NoDisplay = 1,
  BadArguments = 2,
  // Of battle servers.
  CannotLoad = 3,
  NobodyCame = 4,
  ConnectionLost = 5,
  NotReported = 6,
  /// The first of those for a `FatalErrorEnum`, whose number is added.
  Fatal = 10,
};

}  // namespace Vantor
