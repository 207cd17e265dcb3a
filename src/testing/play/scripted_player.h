#pragma once

#include <chrono>
#include <fstream>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "platform/math/vector.h"
#include "platform/system/exception.h"
#include "platform/system/subscription.h"
#include "testing/test_application.h"
#include "testing/test_services.h"

namespace Vantor {

/// Thrown if a play fails. Its message has the reason, what was on the screen, and the paths of the
/// log and of a picture, if pictures are taken.
class PlayFailure : public Exception {
 public:
  using Exception::Exception;
};

struct PlayOptions {
  /// Such as "LogAnalytics=true". The tutorial only runs with "IsTutorialDisabled=false".
  std::vector<std::string> Settings = {};
  int ScreenWidth = 1334;
  int ScreenHeight = 750;
  /// A device that gets the best quality, even if the pictures are drawn by software.
  std::string DeviceModel = "linux workstation";
  /// False draws nothing: the play starts sooner, and no renderer uses heap memory.
  bool TakesPictures = true;
  /// Shows the first message to new players, which `WaitForStart` closes, and a popup with the
  /// daily rewards at home. By default neither appears, so that a play can begin at once.
  bool IsGreeted = false;
  /// Begins with the splash, as the game does for players. Skipped by default, to save time.
  bool HasSplash = false;
  /// Frames and time-outs take real time, as plays with several processes need, and the game may
  /// warn that it is slow.
  bool IsInRealTime = false;
  /// For players who share services, which must outlive this. If null, the player starts services
  /// of his own.
  TestServices* Services = nullptr;
  /// Truncates all files whose names contain this, on the device and on the player's own services.
  std::string_view DamagedFiles = {};
  /// The name of the folder with the player's pictures, if a test runs several players; by default
  /// that of the test.
  std::string Name = {};
};

/// Starts the real game against the real local services, and plays it as a person does: with mouse
/// and keys, by what is on the screen. `sight.h` tells how things are named.
///
///     ScriptedPlayer player;
///     player.WaitForStart();
///     player.Click("ui_settings/btn_language");
///     player.WaitToSee("Deutsch");
///     player.Look("languages");
///
/// Unless `IsInRealTime` is set, the game's clock only advances in calls of this class, and stops
/// for up to 20 real seconds while the game waits for files or servers. All other seconds are the
/// game's. Waits that time out, and frames with an unexpected warning or error, throw a
/// `PlayFailure`.
class ScriptedPlayer {
 public:
  static constexpr double FRAME_SECONDS = 1 / 30.0;
  static constexpr double PATIENCE_SECONDS = 30;
  static constexpr double REACTION_SECONDS = 0.5;
  /// The shortest time-out with `IsInRealTime`, since the machine may be slow and busy.
  static constexpr double REAL_PATIENCE_SECONDS = 300;

  /// Launches the game on a new device, and returns before its first frame.
  explicit ScriptedPlayer(PlayOptions options = {});
  ScriptedPlayer(const ScriptedPlayer&) = delete;
  ScriptedPlayer& operator=(const ScriptedPlayer&) = delete;
  /// Fails the test if an expected warning or error never came.
  ~ScriptedPlayer();

  /// The services keep running after `Quit`. For an advanced account, call `Grow` before the first
  /// frame.
  TestServices& GetServices() const { return *options_.Services; }

  // Time

  /// Runs one frame. To let hours pass, use a single long frame.
  void Step(double seconds = FRAME_SECONDS);
  void Pass(double seconds);
  /// `what` ends the sentence "Waited in vain for".
  void WaitFor(std::string_view what, const std::function<bool()>& condition,
               double seconds = PATIENCE_SECONDS);
  /// Waits until the current start-up, or the one after the current reload, has run all its tasks.
  void WaitForStart();
  /// Waits until the backend has answered all requests of the game, including those that follow
  /// from the answers.
  void WaitForBackend();

  // What is visible

  bool Sees(std::string_view path) const;
  int Count(std::string_view path) const;
  void WaitToSee(std::string_view path, double seconds = PATIENCE_SECONDS);
  void WaitUntilGone(std::string_view path, double seconds = PATIENCE_SECONDS);
  /// Waits to see the element, and returns its texts, a line each.
  std::string Read(std::string_view path);
  /// Waits for `seconds`, in which animations can end, and saves a picture for a person to look at:
  /// "pictures/play/TEST/NUMBER-STATION.png" in the build folder.
  void Look(std::string_view station, double seconds = 0);

  // Input. Positions are pixels from the lower left corner. Except for `TryClick`, functions that
  // take a path first wait until the element is visible, stands still and can be touched.

  Vector2 Reach(std::string_view path);
  /// Pauses between clicks at the same position, so that they are no double click.
  void Click(std::string_view path);
  /// Clicks without waiting. False if the element is not visible, or cannot be touched.
  bool TryClick(std::string_view path);
  void ClickAt(Vector2 place);
  void Hold(std::string_view path, double seconds);
  /// `onto` only has to be visible.
  void Drag(std::string_view from, std::string_view onto);
  void Drag(std::string_view from, Vector2 by);
  void DragBetween(Vector2 from, Vector2 to, double seconds = 0.3);
  // These functions can be combined into other gestures. Each call takes a frame.
  void PressMouse(Vector2 place);
  void MoveMouse(Vector2 place);
  void ReleaseMouse();
  /// Types into the field that was clicked.
  void Type(std::string_view text);
  /// `key`: a lower-case letter, or one of `KeyCode`; held for `seconds`. Waits before Return and
  /// Escape, since a person first looks at the dialog.
  void Press(int key, double seconds = 0);
  // These take effect in the next frame.
  void HoldKey(int key);
  void ReleaseKey(int key);

  // The log, which goes to "log.txt" beside the pictures

  /// From now on warnings and errors that contain `text` don't fail the play, and at least one must
  /// come.
  void Expect(std::string text);
  /// Like `Expect`, but no such warning or error needs to come.
  void Allow(std::string text);
  /// Whether a line since the launch contains `text`. Long plays forget their oldest lines.
  bool HasLogged(std::string_view text) const;

  // The device, which keeps its files when the game ends

  /// Closes the game as a player does, and returns its exit code.
  int Quit();
  /// Ends the game between two frames without sending `OnQuit`, as if it had crashed.
  void Kill();
  /// Starts the game again, after `Quit` or `Kill`.
  void Launch();
  /// From now on the home unloads its screens during battles, as on devices with little memory.
  static void ForgetScreens();
  /// Quits, launches and waits for the start.
  void Restart();

  [[noreturn]] void Fail(std::string_view reason);

 private:
  struct Complaint {
    std::string Text;
    bool IsMissing;
  };

  void OnLogLine(const std::string& line, const std::string& trace, ConsoleType type);
  /// `describe` is only called if the wait fails.
  void Wait(const std::function<bool()>& condition, double seconds,
            const std::function<std::string()>& describe);
  /// Returns the path of the picture; empty if the play takes none.
  std::string TakePicture(std::string_view name);

  /// Waits until the next frame is due. Returns the real seconds since the last one.
  double AwaitFrame();

  PlayOptions options_;
  std::chrono::steady_clock::time_point last_frame_ = std::chrono::steady_clock::now();
  TemporaryFolder data_;
  std::string shipped_folder_ = GetSampleContent();
  std::optional<TestServices> own_services_;
  std::vector<Complaint> expected_;
  std::vector<std::string> unexpected_;
  std::string log_;
  std::string log_path_;
  std::ofstream log_file_;
  bool has_started_ = false;
  Vector2 last_click_;
  double last_click_time_ = -1;
  bool is_answer_overdue_ = false;
  bool has_failed_ = false;
  int pictures_ = 0;
  double age_ = 0;
  Subscription console_;
  std::unique_ptr<TestApplication> application_;
};

}  // namespace Vantor
