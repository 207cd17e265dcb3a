#include "testing/play/scripted_player.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "app/main_scene.h"
#include "app/splash.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_queue.h"
#include "core/utils/string_utils.h"
#include "game/game_service.h"
#include "platform/input/input.h"
#include "platform/rendering/drawing.h"
#include "platform/scenes/scene.h"
#include "platform/system/clock.h"
#include "platform/text/format.h"
#include "screens/home/home_menus_manager.h"
#include "testing/picture_application.h"
#include "testing/play/sight.h"
#include "ui/widgets/element_pool_manager.h"

namespace Vantor {

namespace {

/// How long the play waits for a server, in real seconds. After that, the game's time continues.
constexpr double kAnswerSeconds = 20;
/// Limited, so that the log of a long play does not look like a leak.
constexpr size_t kLogBytes = 1 << 20;
/// The game's warnings on a slow or busy machine.
constexpr const char* kSignsOfSlowness[] = {"UpdateTransport dangerous elapsed ms",
                                            "Loading time is greater than expected",
                                            "Intro time is too short"};

std::string GetPlayPictureFolder(const PlayOptions& options) {
  if (!options.Name.empty()) return "play/" + options.Name;
  const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
  return test ? Format("play/{0}.{1}", test->test_suite_name(), test->name()) : "play/benchmark";
}

/// Copies the sample game, and truncates files whose names contain `files`.
void ShipDamaged(std::string_view files, const std::string& folder) {
  namespace fs = std::filesystem;
  fs::copy(GetSampleContent(), folder, fs::copy_options::recursive);
  int count = 0;
  for (const auto& file : fs::recursive_directory_iterator(folder)) {
    if (file.path().filename().string().find(files) == std::string::npos) continue;
    fs::resize_file(file, 20);
    count++;
  }
  if (count == 0) throw Exception(Format("No file is named {0}", files));
}

}  // namespace

ScriptedPlayer::ScriptedPlayer(PlayOptions options)
    : options_(std::move(options)),
      console_(Console::Subscribe([this](const std::string& line, const std::string& trace,
                                         ConsoleType type) { OnLogLine(line, trace, type); })) {
  const std::string folder = GetBuildFolder() + "/pictures/" + GetPlayPictureFolder(options_);
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  log_path_ = folder + "/log.txt";
  log_file_.open(log_path_);
  // Hides the game's messages, among which the test's own result would be hard to find.
  Console::SetMuted(true);
  if (!options_.DamagedFiles.empty()) {
    shipped_folder_ = data_.GetPath() + "/shipped";
    ShipDamaged(options_.DamagedFiles, shipped_folder_);
  }
  if (!options_.Services) {
    options_.Services = &own_services_.emplace(
        data_.GetPath() + "/services", TestServices::Options{.ShippedFolder = shipped_folder_});
  }
  if (options_.IsInRealTime) {
    for (const char* text : kSignsOfSlowness) Allow(text);
  }
  log_.reserve(kLogBytes);
  Launch();
}

ScriptedPlayer::~ScriptedPlayer() {
  Kill();
  Console::SetMuted(false);
  if (has_failed_) return;
  for (const std::string& line : unexpected_) ADD_FAILURE() << "The game has complained: " << line;
  for (const Complaint& complaint : expected_) {
    if (complaint.IsMissing) ADD_FAILURE() << "The game has never said: " << complaint.Text;
  }
}

// The device

void ScriptedPlayer::Launch() {
  assert(!application_ && "the game is running");
  std::vector<std::string> arguments = options_.Settings;
  arguments.insert(arguments.begin(), "vantor");
  log_.clear();
  has_started_ = false;
  application_ = std::make_unique<TestApplication>(
      ApplicationOptions{.Arguments = std::move(arguments),
                         .DataFolder = data_.GetPath(),
                         .ShippedFolder = shipped_folder_,
                         .ShownOn = options_.TakesPictures ? Display::Memory : Display::None,
                         .ScreenWidth = options_.ScreenWidth,
                         .ScreenHeight = options_.ScreenHeight,
                         .Name = "Vantor",
                         .DeviceModel = options_.DeviceModel},
      options_.Services);
  Drawing::SetSkipsFrames(true);
  RegisterScenes();
  Scene::Load(options_.HasSplash ? "Splash" : Splash::MAIN_SCENE_NAME);
}

int ScriptedPlayer::Quit() {
  const int exit_code = Application::Finish();
  Kill();
  return exit_code;
}

void ScriptedPlayer::Kill() { application_.reset(); }

void ScriptedPlayer::Restart() {
  Quit();
  Launch();
  WaitForStart();
}

void ScriptedPlayer::ForgetScreens() {
  GameService& game = GameService::Get();
  game.HomeMenusManager.Reset();
  game.ElementPoolManager->ClearPools();
  game.HomeMenusManager.Create(/*can_cache_ui=*/false).LoadAllMenus({});
}

// The log

void ScriptedPlayer::OnLogLine(const std::string& line, const std::string& trace,
                               ConsoleType type) {
  log_file_ << line << trace << std::endl;
  if (log_.size() + line.size() >= kLogBytes) log_.erase(0, kLogBytes / 2);
  log_.append(line).push_back('\n');
  if (line.find("Started in ") != std::string::npos) has_started_ = true;
  if (line.find("GameReloadStarted") != std::string::npos) has_started_ = false;
  if (type == ConsoleType::Plain) return;
  bool is_expected = false;
  for (Complaint& complaint : expected_) {
    if (line.find(complaint.Text) == std::string::npos) continue;
    complaint.IsMissing = false;
    is_expected = true;
  }
  if (!is_expected) unexpected_.push_back(line);
}

void ScriptedPlayer::Expect(std::string text) { expected_.push_back({std::move(text), true}); }
void ScriptedPlayer::Allow(std::string text) { expected_.push_back({std::move(text), false}); }

bool ScriptedPlayer::HasLogged(std::string_view text) const {
  return log_.find(text) != std::string::npos;
}

void ScriptedPlayer::Fail(std::string_view reason) {
  has_failed_ = true;
  std::string message(reason);
  if (application_) {
    message += "\nOn the screen:" + Sight().Describe();
    if (const std::string path = TakePicture("failure"); !path.empty()) message += "\nSee " + path;
  }
  throw PlayFailure(message + "\nThe log is " + log_path_);
}

// Time

double ScriptedPlayer::AwaitFrame() {
  using Seconds = std::chrono::duration<double>;
  std::this_thread::sleep_until(last_frame_ + Seconds(Application::GetFrameSeconds()));
  const auto now = std::chrono::steady_clock::now();
  return Seconds(now - std::exchange(last_frame_, now)).count();
}

void ScriptedPlayer::Step(double seconds) {
  if (options_.IsInRealTime) seconds = AwaitFrame();
  // After a time-out, frames wait only briefly until the answers have arrived.
  is_answer_overdue_ = !Application::AwaitAnswers(is_answer_overdue_ ? 0.001 : kAnswerSeconds);
  if (!options_.IsGreeted && GameService::HasInstance()) {
    if (const auto& account = GameService::Get().TarvoContext) {
      account->IsNewPlayer = account->HasLoginRewards = false;
    }
  }
  application_->Step(seconds);
  age_ += seconds;
  if (unexpected_.empty()) return;
  Fail("The game has complained:\n" +
       StringUtils::ListToString(std::exchange(unexpected_, {}), "\n"));
}

void ScriptedPlayer::Pass(double seconds) {
  for (long frames = std::lround(seconds / FRAME_SECONDS); frames > 0; frames--) Step();
}

void ScriptedPlayer::Wait(const std::function<bool()>& condition, double seconds,
                          const std::function<std::string()>& describe) {
  if (options_.IsInRealTime) seconds = std::max(seconds, REAL_PATIENCE_SECONDS);
  const double end = age_ + seconds - FRAME_SECONDS / 2;
  while (!condition()) {
    if (Application::IsQuitRequested()) Fail("The game has quit during the wait for " + describe());
    if (age_ >= end) Fail(Format("Waited {0} s in vain for {1}", seconds, describe()));
    Step();
  }
}

void ScriptedPlayer::WaitFor(std::string_view what, const std::function<bool()>& condition,
                             double seconds) {
  Wait(condition, seconds, [&] { return std::string(what); });
}

void ScriptedPlayer::WaitForStart() {
  WaitFor("the start-up to end", [this] {
    constexpr const char* kUnderstood = "ui_dialog_small/OK";
    if (options_.IsGreeted && Sees(kUnderstood)) Click(kUnderstood);
    return has_started_;
  });
}

void ScriptedPlayer::WaitForBackend() {
  WaitFor("the backend to answer", [] {
    const TarvoClient* client = TarvoClient::GetInstance();
    return client && client->IsLoggedIn() && client->GetRequestQueue()->IsIdle();
  });
}

// What is visible

bool ScriptedPlayer::Sees(std::string_view path) const { return Count(path) > 0; }

int ScriptedPlayer::Count(std::string_view path) const {
  return static_cast<int>(Sight().FindAll(path).size());
}

void ScriptedPlayer::WaitToSee(std::string_view path, double seconds) {
  WaitFor(
      Format("\"{0}\" to show", path), [&] { return Sees(path); }, seconds);
}

void ScriptedPlayer::WaitUntilGone(std::string_view path, double seconds) {
  WaitFor(
      Format("\"{0}\" to go", path), [&] { return !Sees(path); }, seconds);
}

std::string ScriptedPlayer::Read(std::string_view path) {
  WaitToSee(path);
  const Sight sight;
  return sight.Read(*sight.Find(path));
}

void ScriptedPlayer::Look(std::string_view station, double seconds) {
  Pass(seconds);
  TakePicture(Format("{0:00}-{1}", ++pictures_, station));
}

std::string ScriptedPlayer::TakePicture(std::string_view name) {
  if (!options_.TakesPictures) return "";
  Drawing::SetSkipsFrames(false);
  application_->Step();
  Drawing::SetSkipsFrames(true);
  return SavePicture(ReadScreen(), Format("{0}/{1}", GetPlayPictureFolder(options_), name));
}

// Input

Vector2 ScriptedPlayer::Reach(std::string_view path) {
  std::optional<Vector2> point;
  std::string why_not;
  const auto is_within_reach = [&] {
    const std::optional<Vector2> before = std::exchange(point, std::nullopt);
    why_not = "it does not show";
    for (const Sight::Thing& thing : Sight().FindAll(path)) {
      if (!point) point = Sight::FindTouchPoint(thing, why_not);
    }
    if (point) why_not = "it keeps moving";
    return point && before && std::hypot(point->X - before->X, point->Y - before->Y) < 2;
  };
  Wait(is_within_reach, PATIENCE_SECONDS, [&] { return Format("\"{0}\": {1}", path, why_not); });
  return *point;
}

bool ScriptedPlayer::TryClick(std::string_view path) {
  std::string why_not;
  const Sight sight;
  const auto thing = sight.Find(path);
  const auto place = thing ? Sight::FindTouchPoint(*thing, why_not) : std::nullopt;
  if (place) ClickAt(*place);
  return place.has_value();
}

void ScriptedPlayer::PressMouse(Vector2 place) {
  InputEvents::MoveMouse(place);
  InputEvents::SetMouseButton(0, true);
  Step();
}

void ScriptedPlayer::MoveMouse(Vector2 place) {
  InputEvents::MoveMouse(place);
  Step();
}

void ScriptedPlayer::ReleaseMouse() {
  InputEvents::SetMouseButton(0, false);
  Step();
}

void ScriptedPlayer::Click(std::string_view path) {
  const Vector2 place = Reach(path);
  constexpr double kGlance = 0.35;
  if (Clock::GetPreciseRealTime() - last_click_time_ < kGlance &&
      Length(place - last_click_) < 20) {
    Pass(kGlance);
  }
  ClickAt(place);
}

void ScriptedPlayer::ClickAt(Vector2 place) {
  PressMouse(place);
  ReleaseMouse();
  last_click_ = place;
  last_click_time_ = Clock::GetPreciseRealTime();
}

void ScriptedPlayer::Hold(std::string_view path, double seconds) {
  PressMouse(Reach(path));
  Pass(seconds);
  ReleaseMouse();
}

void ScriptedPlayer::Drag(std::string_view from, std::string_view onto) {
  WaitToSee(onto);
  const Vector2 start = Reach(from);
  const std::optional<Sight::Thing> target = Sight().Find(onto);
  if (!target) Fail(Format("\"{0}\" has gone before anything could be dragged onto it", onto));
  DragBetween(start, target->Place.GetPoint({0.5F, 0.5F}));
}

void ScriptedPlayer::Drag(std::string_view from, Vector2 by) {
  const Vector2 start = Reach(from);
  DragBetween(start, start + by);
}

void ScriptedPlayer::DragBetween(Vector2 from, Vector2 to, double seconds) {
  const long frames = std::max(std::lround(seconds / FRAME_SECONDS), 1L);
  PressMouse(from);
  for (long frame = 1; frame <= frames; frame++) {
    MoveMouse(from + (to - from) * (static_cast<float>(frame) / static_cast<float>(frames)));
  }
  ReleaseMouse();
}

void ScriptedPlayer::Type(std::string_view text) {
  InputEvents::TypeText(text);
  Step();
}

void ScriptedPlayer::Press(int key, double seconds) {
  if (key == KeyCode::RETURN || key == KeyCode::ESCAPE) Pass(REACTION_SECONDS);
  HoldKey(key);
  Step();
  Pass(seconds);
  ReleaseKey(key);
  Step();
}

void ScriptedPlayer::HoldKey(int key) { InputEvents::SetKey(key, true); }
void ScriptedPlayer::ReleaseKey(int key) { InputEvents::SetKey(key, false); }

}  // namespace Vantor
