/*
 * Drives the input manager and the back button handling with simulated fingers and keys, and
 * compares what observers were told with the expected text. The framework's steps advance the
 * frames between one simulated event and the next.
 */
#include "camera_input/input_manager.h"

#include <gtest/gtest.h>

#include "camera_input/back_button_manager.h"
#include "core/host/service.h"
#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/text/format.h"
#include "testing/test_framework.h"

namespace Pellix {
namespace {

// Writes down the calls in order, eating none. Drags are noted as the previous and the new X.
struct TouchLog final : IInputObserver {
  EatResponse Note(const std::string& what) {
    Text += what + " ";
    return EatResponse::NotEaten;
  }
  EatResponse OnPress(const TouchInfo&) override { return Note("press"); }
  EatResponse OnDrag(const TouchInfo& touch) override {
    return Note(Format("{0}-{1}", touch.LastPosition.X, touch.Position.X));
  }
  EatResponse OnRelease(const TouchInfo&) override { return Note("release"); }
  EatResponse OnTap(Entity*, Vector2) override { return Note("tap"); }
  EatResponse OnSwipe(Vector2, Vector2) override { return Note("swipe"); }

  std::string Text;
};

TEST(InputManager, TellsTapsAndSwipesAndDragsApart) {
  struct Case {
    std::vector<float> Way;
    const char* Told;
  };
  // At 0.02 seconds a step, 10 pixels make 500 a second and 200 make 10000. In the last case the
  // jump to 300 is still a swipe and stays silent; the pause there turns it into a drag, whose
  // first step is 100-300.
  for (const Case& c :
       {Case{{101, 102, 101}, "press release tap "}, Case{{300, 500}, "press release swipe "},
        Case{{110, 120}, "press 100-110 110-120 release "},
        Case{{300, 300, 600}, "press 100-300 300-600 release "}}) {
    TestFramework framework;
    TouchLog log;
    const Subscription observing =
        Service::GetUserInput().RegisterObserver(&log, InputLayer::WorldObjects);
    InputEvents::PressFinger(0, {100, 50});
    framework.Step(0.02);
    for (const float x : c.Way) {
      InputEvents::MoveFinger(0, {x, 50});
      framework.Step(0.02);
    }
    InputEvents::LiftFinger(0, {c.Way.back(), 50});
    framework.Step(0.02);
    EXPECT_EQ(log.Text, c.Told);
  }
}

TEST(InputManager, DisablingInputAfterPushEnableTakesEffectAtPopEnable) {
  const TestFramework framework;
  InputManager& input = Service::GetUserInput();
  input.IncDisable();
  input.PushEnable();
  input.IncDisable();
  // Two reasons to disable are outweighed by one PushEnable. PopEnable leaves the two, the first
  // DecDisable leaves one, and only the second enables input.
  EXPECT_TRUE(input.IsEnabled());
  input.PopEnable();
  input.DecDisable();
  EXPECT_FALSE(input.IsEnabled());
  input.DecDisable();
  EXPECT_TRUE(input.IsEnabled());
  EXPECT_TRUE(framework.GetErrors().empty());
}

TEST(BackButtonManager, AsksTheNewestHandlerFirstAndThenShowsTheQuitPrompt) {
  TestFramework framework;
  BackButtonManager& back = Service::GetDeviceBackButtonManager();
  std::string asked;
  const auto handler = [&](char name) {
    // The name is copied because the parameter is gone by the time the handler runs.
    return [&asked, name] {
      asked += name;
      return false;
    };
  };
  const Subscription oldest = back.RegisterBackButtonHandler(handler('a'));
  Subscription ended = back.RegisterBackButtonHandler(handler('b'));
  // Ends the subscription of b while the handlers are being asked, so b must be missing from the
  // text.
  const Subscription newest = back.RegisterBackButtonHandler([&] {
    ended.End();
    return handler('c')();
  });
  InputEvents::SetKey(KeyCode::ESCAPE, true);
  framework.Step();
  // The prompt is set only after the first step and must still appear. The key stays down for all
  // three steps, yet each answer may occur just once.
  back.SetQuitPrompt([&] { asked += '!'; });
  framework.Step();
  framework.Step();
  EXPECT_EQ(asked, "ca!");
}

}  // namespace
}  // namespace Pellix
