#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/exception.h"
#include "platform/system/subscription.h"
#include "platform/window/display.h"

namespace Pellix::inline Platform {

enum class DevicePlatform { Ios, Android, Other };

struct ApplicationOptions {
  /// Program path first.
  std::vector<std::string> Arguments = {};
  /// Created if it is missing.
  std::string DataFolder = {};
  std::string ShippedFolder = {};
  /// False for battle servers: several on one machine must not share what they store.
  bool StoresPreferences = true;
  /// False for servers: frames then skip input, drawing and sound.
  bool HasAudience = true;
  /// Time moves only by `Step`, so that tests are exact.
  bool HasManualClock = false;
  Display ShownOn = Display::None;
  /// The screen's size in pixels, also without a window. A window may get another size.
  int ScreenWidth = 1334;
  int ScreenHeight = 750;
  /// The program's name, as players see it.
  std::string Name = {};
  /// The device model that `Device` reports.
  std::string DeviceModel = "linux";
};

/// The data folder belongs to another user, or all users share it.
class DataFolderError : public Exception {
 public:
  using Exception::Exception;
};

/// The engine. Only one may exist at a time, and most classes of the platform layer only work while
/// it does. Its destructor destroys the scene and stops those classes.
///
/// A frame does, in this order: input, calls from other threads, pause and focus, events of the
/// user interface, the change of scene, `OnStart` and `OnFrame`, routines, animators,
/// `OnLateFrame`, particles and sound, the layout of the user interface, drawing, routines at the
/// end of the frame.
class Application {
 public:
  /// Throws `DisplayError` if there is no suitable display, or `DataFolderError`.
  explicit Application(ApplicationOptions options);
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;
  ~Application();

  /// Runs frames at the target rate until `Quit` is called or a signal such as SIGTERM arrives.
  /// Returns the exit code.
  int Run();
  /// Runs one frame, `seconds` after the last one on a manual clock.
  void Step(double seconds = 0);

  /// For manual clocks, before they advance: waits until all web requests, realtime answers and
  /// background work are done. False if that takes more than `seconds`.
  static bool AwaitAnswers(double seconds);
  /// Sends `OnQuit`, awaits `BeforeEnd`, and returns the exit code. Not needed after `Run`.
  static int Finish();
  /// `Finish` continues routines until `is_ready` returns true, for at most two seconds, so that
  /// last requests to the backend can complete. There is only one such callback at a time.
  [[nodiscard]] static Subscription BeforeEnd(std::function<bool()> is_ready);
  static bool IsQuitRequested();

  /// Until this is called, other games that start in the same data folder wait, for some seconds.
  /// Otherwise two new games would each create a player there, and one of them would be lost.
  static void ShareDataFolder();

  /// A request: `Run` completes the current frame, then calls `Finish`.
  static void Quit();
  static void Quit(int exit_code);
  /// The exit code if a signal or `Quit()` ends the program; 0 at the start. Ignored once the
  /// program is ending.
  static void SetExitCode(int exit_code);
  /// Frames a second, 30 at the start; 0 or less means no limit.
  static void SetTargetFrameRate(int frames_per_second);
  /// Raises the frame rate while it exists. For loads, which proceed frame by frame while the
  /// player waits.
  class Haste {
   public:
    Haste();
    Haste(const Haste&) = delete;
    Haste& operator=(const Haste&) = delete;
    ~Haste();
  };
  /// How many frames have begun.
  static int GetFrameCount();
  /// The target time between the starts of two frames; 0 without a limit.
  static double GetFrameSeconds();
  /// Whether frames continue while the window is hidden or has no focus; true at the start.
  static void SetRunsInBackground(bool runs);

  // Called by the window; paused means that it is hidden. Repeated calls change nothing.
  static void SetPaused(bool paused);
  static void SetFocused(bool focused);

  static bool IsFocused();

  static DevicePlatform GetPlatform() { return DevicePlatform::Other; }
  static const std::vector<std::string>& GetArguments();
  static bool IsDebugBuild();

 private:
  static void RunFrame();
  static void TellChanges();
};

}  // namespace Pellix::inline Platform
