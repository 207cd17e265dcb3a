#pragma once

namespace Pellix::inline Platform {

/// The frame loop's calls for the UI toolkit.
class UserInterface {
 private:
  friend class Application;

  /// Before the frame steps of behaviours: what the player does reaches what it is done to.
  static void SendEvents();
  /// After them and before drawing: everything takes its place. `dt`: real seconds.
  static void Arrange(float dt);
  static void Stop();
};

}  // namespace Pellix::inline Platform
