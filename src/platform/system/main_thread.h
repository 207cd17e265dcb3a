#pragma once

#include <functional>

namespace Pellix::inline Platform {

/// The thread that runs the game. Other threads pass their results to it by `Post`.
class MainThread {
 public:
  /// From any thread: `function` runs on the main thread, at the start of the next frame or, while
  /// no frames run, soon. Functions that are still waiting when the application ends are dropped.
  static void Post(std::function<void()> function);

  static bool IsCurrent();

 private:
  friend class Application;

  /// Makes the calling thread the main one.
  static void Start();
  static void RunPosted();
  static void Stop();
};

}  // namespace Pellix::inline Platform
