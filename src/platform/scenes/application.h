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
  /// The screen's size in pixels, whether it is shown or not.
  int ScreenWidth = 1334;
  int ScreenHeight = 750;
  /// The program's name, as players see it.
  std::string Name = {};
  /// The device model that the game is told.
  std::string DeviceModel = "linux";
};

/// The data folder belongs to another user.
class DataFolderError : public Exception {
 public:
  using Exception::Exception;
};

/// The engine layer itself. While the one `Application` of the process exists, everything else in
/// this folder works; its destructor ends the scene and resets this folder's whole state.
///
/// A frame does, in this order: input, calls from other threads, pause and focus, events of the
/// user interface, the change of scene, `OnStart` and `OnFrame`, routines, animators,
/// `OnLateFrame`, particles and sound, the layout of the user interface, drawing, routines at the
/// end of the frame.
class Application {
 public:
  /// Throws `DisplayError` if there is nothing to show it on, or `DataFolderError`.
  explicit Application(ApplicationOptions options);
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;
  ~Application();

  /// Steps frames at the target rate until the end is asked for, also by SIGINT or SIGTERM. Returns
  /// the exit code.
  int Run();
  /// One frame, `seconds` after the last one by the manual clock.
  void Step(double seconds = 0);

  /// Between frames: waits for the answers of web requests and of work in the background, so that a
  /// manual clock does not run away from them. False if that takes more than `seconds`.
  static bool AwaitAnswers(double seconds);
  /// What `Run` does after its last frame; returns the exit code.
  static int Finish();
  /// `Finish` lets routines go on until `is_ready`, for two seconds at most. One for the whole
  /// game, whose last words to its backend are still on their way.
  [[nodiscard]] static Subscription BeforeEnd(std::function<bool()> is_ready);
  static bool IsQuitRequested();

  /// Until this is called, other processes that start in the same data folder wait, for some
  /// seconds. Otherwise two new games would each create a player there, and one of them would be
  /// lost.
  static void ShareDataFolder();

  /// A request: the frame is completed first, then `OnQuit` of every behaviour is called.
  static void Quit(int exit_code = 0);
  /// Frames a second, 30 at the start; 0 or less means no limit.
  static void SetTargetFrameRate(int frames_per_second);
  /// While one of these lives, frames follow each other with hardly a pause. For loads, which go on
  /// frame by frame while somebody waits for them.
  class Haste {
   public:
    Haste();
    Haste(const Haste&) = delete;
    Haste& operator=(const Haste&) = delete;
    ~Haste();
  };
  /// How many frames have begun.
  static int GetFrameCount();
  /// From the start of a frame to that of the next; 0 without a limit.
  static double GetFrameSeconds();
  /// Whether frames continue while the window has no focus; true at the start.
  static void SetRunsInBackground(bool runs);

  // For the window, or whatever else the player switches away from. Repeats change nothing.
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
