/*
 * Sets up just enough of the game to show its interface, then plays a user who looks, waits and
 * taps. The constructor loads content and texts before it creates the interface's managers.
 * Afterwards time passes only while a method steps the framework, and input events are set between
 * frames. Elements are found by path through a new `Sight` at each look, so nothing remembered
 * from an earlier frame is used.
 */
#include "testing/test_screens.h"

#include <optional>

#include "app/startup/manifest_startup_tasks.h"
#include "app/startup/ui_startup_tasks.h"
#include "camera_input/camera_manager.h"
#include "content/configs/constants.h"
#include "content/lang.h"
#include "content/qvy_file.h"
#include "content/schema/game_schema.h"
#include "game/game_service.h"
#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/scenes/resources.h"
#include "testing/play/sight.h"
#include "testing/sample_files.h"
#include "ui/widgets/atlas_manager.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

namespace {

void LoadSampleTexts() {
  const auto get_file = [](const std::string& prefix) {
    return ContentLoadingUtils::GetQvyFileWithExtension(prefix + Lang::DEFAULT_LOCALE);
  };
  Lang& lang = Service::GetLang();
  lang.AddStrings(
      QvyFile(Resources::LoadBytes("strings/" + get_file(Constants::EMBEDDED_STRINGS_FILE_PREFIX))
                  .value()));
  lang.AddStrings(QvyFile(ReadSampleFile(ContentLoadingUtils::GetDataFile(
      Constants::STRINGS_SUBDIR, get_file(Constants::STRINGS_FILE_PREFIX)))));
}

std::optional<Vector2> FindPointToTouch(std::string_view path) {
  const std::optional<Sight::Thing> thing = Sight().Find(path);
  std::string why_not;
  return thing ? Sight::FindTouchPoint(*thing, why_not) : std::nullopt;
}

}  // namespace

TestScreens::TestScreens()
    : framework_(ApplicationOptions{.ShippedFolder = GetSampleContent()}, {}) {
  RegisterGameUiComponents();
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  ApplySamplePatches(Service::GetContentDatabase());
  LoadSampleTexts();
  GameService& game = GameService::Get();
  game.CameraManager->MainUICamera.SetEnabled(true);
  game.AtlasManager.Create();
  // A step may report its end only frames later, and the managers are created only after the
  // manifest has loaded.
  for (const auto step : {LoadUIManifest, CreateUIManagers}) {
    bool is_done = false;
    step([&] { is_done = true; });
    WaitFor("the start", [&] { return is_done; });
  }
}

void TestScreens::Pass(double seconds) {
  constexpr double kFrame = 0.05;
  // Half a frame of tolerance keeps rounding errors from adding a frame: 0.4 seconds make eight
  // frames, though the repeated subtraction may not end at exactly 0.
  for (double left = seconds; left > kFrame / 2; left -= kFrame) Step(kFrame);
}

void TestScreens::WaitFor(const std::function<bool()>& condition) {
  WaitFor("a condition", condition);
}

void TestScreens::WaitFor(std::string_view what, const std::function<bool()>& condition) {
  if (framework_.StepUntil(condition)) return;
  // Describes what is on the screen, so that a failed test shows what was there instead.
  throw Exception(Format("Waited in vain for {0}. {1}", what, Sight().Describe()));
}

bool TestScreens::Sees(std::string_view path) const { return Sight().Find(path).has_value(); }
bool TestScreens::CanTouch(std::string_view path) const {
  return FindPointToTouch(path).has_value();
}

void TestScreens::WaitToSee(std::string_view path) {
  WaitFor(path, [&] { return Sees(path); });
}

void TestScreens::Click(std::string_view path) {
  WaitToSee(path);
  // The element may still be moving in, and a person first has to notice it.
  Pass(0.4);
  // Being visible is not enough: something may cover the element, or it may have no point to
  // touch.
  WaitFor(path, [&] { return CanTouch(path); });
  // Taken after all the waiting, since a moving element would have left an earlier point.
  const Vector2 point = FindPointToTouch(path).value();
  InputEvents::PressFinger(1, point);
  // Press and release need a frame each, or the interface might not notice the finger. The frame
  // after the release lets the tap take effect before the caller looks.
  Step();
  InputEvents::LiftFinger(1, point);
  Step();
}

void TestScreens::Press(int key) {
  InputEvents::SetKey(key, true);
  Step();
  // Released after a frame, so that the key does not stay down for later steps.
  InputEvents::SetKey(key, false);
  Step();
}

void TestScreens::PressBackButton() {
  // A person needs that long to see what has appeared.
  Pass(0.5);
  Press(KeyCode::ESCAPE);
}

}  // namespace Vantor
