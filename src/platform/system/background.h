#pragma once

#include <functional>

#include "platform/scenes/operation.h"

namespace Pellix::inline Platform {

/// Runs work that would block a frame, such as reading files, on threads of its own.
class Background {
 public:
  /// `work` must not use the game's objects. The operation finishes later, on the main thread. If
  /// `work` throws, the operation fails, and the exception is reported on the console.
  static Operation Run(std::function<void()> work);

 private:
  friend class Application;

  static bool HasWork();
  /// Finishes all pending work, then ends the threads.
  static void Stop();
};

}  // namespace Pellix::inline Platform
