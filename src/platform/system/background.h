#pragma once

#include <functional>

#include "platform/scenes/operation.h"

namespace Pellix::inline Platform {

/// Runs work that would block a frame, such as reading files, on threads of its own.
class Background {
 public:
  /// `work` must not touch the game. The operation is done in a later frame, and failed if `work`
  /// threw; the exception is reported on the console.
  static Operation Run(std::function<void()> work);

 private:
  friend class Application;

  static bool HasWork();
  /// Finishes what has been asked for, then ends the threads.
  static void Stop();
};

}  // namespace Pellix::inline Platform
