#pragma once

namespace Pellix::inline Platform {

/// The application's calls for the UI toolkit.
class UserInterface {
 private:
  friend class Application;

  /// Called before the frame steps of behaviours: passes the player's input to the controls.
  static void SendEvents();
  /// Called before drawing: updates layouts, scrolling and fades. `dt`: real seconds.
  static void Arrange(float dt);
  static void Stop();
};

}  // namespace Pellix::inline Platform
