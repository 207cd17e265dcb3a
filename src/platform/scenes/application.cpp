#include "platform/scenes/application.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cassert>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <thread>
#include <utility>

#include "platform/animation/animator.h"
#include "platform/animation/component_settings.h"
#include "platform/animation/particle_system.h"
#include "platform/animation/trail_renderer.h"
#include "platform/audio/audio_events.h"
#include "platform/audio/component_settings.h"
#include "platform/audio/voices.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/device/device.h"
#include "platform/input/input.h"
#include "platform/realtime/awaited_answer.h"
#include "platform/rendering/component_settings.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/gl/gl_back_end.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/routine.h"
#include "platform/scenes/scene.h"
#include "platform/shapes/component_settings.h"
#include "platform/system/background.h"
#include "platform/system/clock.h"
#include "platform/system/console.h"
#include "platform/system/file_lock.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "platform/system/main_thread.h"
#include "platform/system/preferences.h"
#include "platform/system/standard_streams.h"
#include "platform/ui/component_settings.h"
#include "platform/ui/user_interface.h"
#include "platform/web/web_request.h"
#include "platform/window/window.h"

namespace Pellix::inline Platform {

namespace {

/// A state, and the value that the behaviours were last told.
struct Notification {
  bool Current;
  bool Told;
};

struct State {
  std::vector<std::string> Arguments;
  int ExitCode = 0;
  int FramesPerSecond = 30;
  int FrameCount = 0;
  bool RunsInBackground = true;
  bool HasAudience = true;
  Notification Paused = {false, false};
  Notification Focused = {true, true};
};

State state;
bool exists = false;
volatile std::sig_atomic_t quit_requested = 0;
int hasty_loads = 0;
std::function<bool()> is_ready_to_end;

void OnEndSignal(int signal) {
  quit_requested = 1;
  // The same signal again ends the process at once, even if a frame hangs.
  std::signal(signal, SIG_DFL);
}

/// Runs if a library calls `exit`, as display libraries do when a session closes. Threads are still
/// running then, so the process must end without destroying what they use.
void OnExit() {
  if (!exists) return;
  Preferences::Save();
  std::_Exit(EXIT_FAILURE);
}

/// Held until `ShareDataFolder` is called.
std::unique_ptr<FileLock> folder_lock;

/// Waits some seconds for a process that is starting in the same folder.
std::unique_ptr<FileLock> LockFolder(const std::string& path) {
  constexpr int kMostSeconds = 20;
  try {
    auto lock = std::make_unique<FileLock>(path + "/lock");
    for (int i = 0; i < kMostSeconds * 10 && !lock->TryLockAlone(); i++) {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return lock;
  } catch (const FileError&) {
    return nullptr;  // Nothing can be stored in the folder anyway.
  }
}

/// Creates the folder. Returns the error message if that fails, else an empty text. May throw
/// `DataFolderError`, since another user could have put links to this user's files there.
std::string OpenDataFolder(const std::string& path) {
  std::string error;
  try {
    Files::CreateFolder(path);
  } catch (const FileError& e) {
    error = e.what();
  }
  struct stat status {};
  // If a link can't be followed, checks the owner of the link, who could redirect it later. With a
  // slash at the end, `lstat` would follow it, too.
  const std::string link = path.substr(0, path.find_last_not_of('/') + 1);
  if (stat(path.c_str(), &status) != 0 && lstat(link.c_str(), &status) != 0) return error;
  if (status.st_uid != geteuid() && status.st_uid != 0) {
    throw DataFolderError(path + " belongs to another user");
  }
  // Folders such as /tmp have both bits. Some file systems set only S_IWOTH, but for every folder.
  constexpr mode_t kShared = S_ISVTX | S_IWOTH;
  if ((status.st_mode & kShared) == kShared) throw DataFolderError(path + " is for all users");
  return error;
}

}  // namespace

Application::Application(ApplicationOptions options) {
  assert(!exists && "there is one application for the process");
  OutliveReaders();
  std::string folder_error;
  if (!options.DataFolder.empty()) folder_error = OpenDataFolder(options.DataFolder);
  const bool has_preferences = options.StoresPreferences && !options.DataFolder.empty();
  if (has_preferences) folder_lock = LockFolder(options.DataFolder);
  // Opened before anything is started, since opening a display can fail.
  std::unique_ptr<GlContext> context =
      OpenDisplay(options.ShownOn, options.Name, options.ScreenWidth, options.ScreenHeight);
  if (context && context->GetWindowWidth() > 0) {
    // The window may be smaller, to fit into the display.
    options.ScreenWidth = context->GetWindowWidth();
    options.ScreenHeight = context->GetWindowHeight();
  }
  exists = true;
  [[maybe_unused]] static const int guard = std::atexit(&OnExit);
  quit_requested = 0;
  state = {};
  state.Arguments = std::move(options.Arguments);
  state.HasAudience = options.HasAudience;
  MainThread::Start();
  Clock::Start(options.HasManualClock);
  if (!folder_error.empty()) {
    Console::Write(ConsoleType::Error, "Nothing will be stored. " + folder_error);
  }
  Preferences::Start(has_preferences ? options.DataFolder + "/preferences" : "");
  Folders::Start(std::move(options.DataFolder), std::move(options.ShippedFolder));
  Device::Start({.HasPlayer = options.ShownOn != Display::None,
                 .AppName = std::move(options.Name),
                 .Model = std::move(options.DeviceModel)});
  Screen::Start({options.ScreenWidth, options.ScreenHeight, Window::GetRefreshRate()},
                Window::GetDpi());
  RegisterRenderingComponents();
  RegisterShapeComponents();
  RegisterAnimationComponents();
  RegisterAudioComponents();
  RegisterUiComponents();
  Voices::StartDevice(options.ShownOn == Display::Window);
  Drawing::Start(context ? std::make_unique<GlBackEnd>(std::move(context)) : nullptr);
}

Application::~Application() {
  Scene::Stop();
  AudioEvents::Stop();
  Voices::StopDevice();
  Routines::Stop();
  UserInterface::Stop();
  Bundle::Stop();
  Shader::Stop();
  CreatedAssets::Stop();
  Drawing::Stop();
  InputEvents::Stop();
  WebRequest::Stop();
  Preferences::Save();
  Background::Stop();
  BundleCache::Stop();
  MainThread::Stop();
  ShareDataFolder();
  exists = false;
}

void Application::ShareDataFolder() { folder_lock.reset(); }

int Application::Run() {
  std::signal(SIGINT, OnEndSignal);
  std::signal(SIGTERM, OnEndSignal);
  // SIGHUP: the terminal was closed. Under "nohup" the signal is ignored, and must stay so.
  if (std::signal(SIGHUP, OnEndSignal) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  using SteadyClock = std::chrono::steady_clock;
  auto next_frame = SteadyClock::now();
  while (!quit_requested) {
    const bool sleeps = !state.RunsInBackground && (state.Paused.Current || !state.Focused.Current);
    if (sleeps) {
      // No frames run, but behaviours must still be notified of pausing and resuming.
      Window::ReadEvents();
      MainThread::RunPosted();
      TellChanges();
    } else {
      RunFrame();
    }
    if (quit_requested) break;
    next_frame +=
        std::chrono::nanoseconds(std::llround(1e9 * (sleeps ? 1 / 30.0 : GetFrameSeconds())));
    const auto now = SteadyClock::now();
    // A late frame is not made up for by shorter ones.
    if (next_frame < now) next_frame = now;
    std::this_thread::sleep_until(next_frame);
  }
  return Finish();
}

int Application::Finish() {
  Scene::SendQuit();
  // The window closes at once; the rest of the shutdown takes longer.
  Window::Hide();
  Voices::StopDevice();
  using std::chrono::steady_clock;
  const auto last_moment = steady_clock::now() + std::chrono::seconds(2);
  while (is_ready_to_end && !is_ready_to_end() && steady_clock::now() < last_moment) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Clock::BeginFrame();
    Routines::BeginFrame();
    MainThread::RunPosted();
    Routines::StepFrame();
  }
  return state.ExitCode;
}

Subscription Application::BeforeEnd(std::function<bool()> is_ready) {
  is_ready_to_end = std::move(is_ready);
  return Subscription([] { is_ready_to_end = nullptr; });
}

bool Application::AwaitAnswers(double seconds) {
  const auto last_moment =
      std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  while (WebRequest::HasUnanswered() || Background::HasWork() || AwaitedAnswer::AreMissing()) {
    if (std::chrono::steady_clock::now() >= last_moment) return false;
    std::this_thread::sleep_for(std::chrono::microseconds(100));
    MainThread::RunPosted();
  }
  return true;
}

bool Application::IsQuitRequested() { return quit_requested != 0; }

void Application::Step(double seconds) {
  Clock::Advance(seconds);
  RunFrame();
}

void Application::RunFrame() {
  const auto dt = static_cast<float>(Clock::BeginFrame());
  state.FrameCount++;
  Routines::BeginFrame();
  if (state.HasAudience) {
    Window::ReadEvents();
    InputEvents::BeginFrame();
    Screen::BeginFrame();
    Drawing::BeginFrame();
  }
  MainThread::RunPosted();
  TellChanges();
  if (state.HasAudience) UserInterface::SendEvents();
  Scene::StepFrame(dt);
  Routines::StepFrame();
  Animator::StepFrame(dt);
  Scene::StepLateFrame();
  if (state.HasAudience) {
    ParticleSystem::StepFrame(dt);
    TrailRenderer::StepFrame(dt);
    AudioEvents::StepFrame();
    Voices::StepFrame(dt);
    UserInterface::Arrange(dt);
    // Paused means that the window is hidden.
    if (!state.Paused.Current) Drawing::DrawFrame();
  }
  Routines::StepEndOfFrame();
  Scene::FinishFrame();
  Bundle::FinishFrame();
  Preferences::FinishFrame();
}

void Application::TellChanges() {
  const auto has_changed = [](Notification& notification) {
    return std::exchange(notification.Told, notification.Current) != notification.Current;
  };
  if (has_changed(state.Paused)) {
    Voices::SetSilent(state.Paused.Current);  // Paused means that the window is hidden.
    Scene::SendPause(state.Paused.Current);
  }
  if (has_changed(state.Focused)) Scene::SendFocus(state.Focused.Current);
}

void Application::Quit() { quit_requested = 1; }

void Application::Quit(int exit_code) {
  SetExitCode(exit_code);
  Quit();
}

void Application::SetExitCode(int exit_code) {
  if (!quit_requested) state.ExitCode = exit_code;
}

void Application::SetTargetFrameRate(int frames_per_second) {
  state.FramesPerSecond = frames_per_second;
}

// `hasty_loads` is not part of `state`, since a `Haste` may outlive the application.
Application::Haste::Haste() { hasty_loads++; }
Application::Haste::~Haste() { hasty_loads--; }

int Application::GetFrameCount() { return state.FrameCount; }

double Application::GetFrameSeconds() {
  constexpr int kHastyRate = 250;
  const int rate = hasty_loads > 0 ? kHastyRate : state.FramesPerSecond;
  return rate > 0 ? 1.0 / rate : 0;
}

void Application::SetRunsInBackground(bool runs) { state.RunsInBackground = runs; }
void Application::SetPaused(bool paused) { state.Paused.Current = paused; }
void Application::SetFocused(bool focused) { state.Focused.Current = focused; }
bool Application::IsFocused() { return state.Focused.Current; }

const std::vector<std::string>& Application::GetArguments() { return state.Arguments; }

bool Application::IsDebugBuild() {
#ifdef NDEBUG
  return false;
#else
  return true;
#endif
}

}  // namespace Pellix::inline Platform
