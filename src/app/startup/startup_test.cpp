/*
 * Runs the game in a test application. The first test follows one start from the loading of the
 * scene to the running game, sends pause and focus events in the middle, and then measures how
 * much the heap grows in a simulated minute. The second uses a scripted player to check that
 * frames get longer while a text waits to be read.
 */
#include <gtest/gtest.h>

#include "app/main_scene.h"
#include "camera_input/input_manager.h"
#include "content/lang.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/startup/startup_task.h"
#include "game/event_id.h"
#include "platform/scenes/scene.h"
#include "platform/system/memory.h"
#include "testing/play/scripted_player.h"
#include "testing/test_application.h"
#include "testing/test_services.h"

namespace Vantor {
namespace {

using Pellix::Application;
using Pellix::Service;

// Keeps the ids in order of arrival, so that a missing, repeated or misplaced event fails the
// comparison.
struct EventRecorder : Pellix::IEventObserver {
  std::vector<EventId> Events;
  Pellix::EatResponse OnEvent(int id, Pellix::Object*) override {
    Events.push_back(static_cast<EventId>(id));
    return Pellix::EatResponse::NotEaten;
  }
};

TEST(Startup, StartsTheGameWithoutErrorsOrLeaks) {
  EventRecorder recorder;
  Pellix::TestApplication application({.ShippedFolder = Pellix::GetSampleContent()});
  RegisterScenes();
  Pellix::Scene::Load("MainScene");
  // Observers need the event manager, which a start-up task creates, so the test steps until it
  // exists and has events.
  ASSERT_TRUE(application.StepUntil([] {
    return Service::HasInstance() && Service::GetWebManager() &&
           Service::GetClientEventManager().GetEventCount() > 0;
  }));
  for (const EventId id :
       {EventId::ApplicationPaused, EventId::ApplicationResumed, EventId::ApplicationLostFocus}) {
    Service::GetClientEventManager().RegisterObserver(&recorder, id);
  }
  EXPECT_FALSE(Service::GetUserInput().IsEnabled());
  Application::SetPaused(true);
  application.Step(5);
  Application::SetPaused(false);
  // Focus is not given back, so the start has to finish without it.
  Application::SetFocused(false);
  application.Step(1);
  ASSERT_TRUE(application.StepUntil(TestServices::HasGameStarted));
  EXPECT_EQ(recorder.Events,
            (std::vector<EventId>{EventId::ApplicationPaused, EventId::ApplicationResumed,
                                  EventId::ApplicationLostFocus}));
  EXPECT_EQ(Service::GetLang().GetDisplayLanguage("en-US"), "English") << "content has been read";
  EXPECT_NE(Service::GetLang().GetOptional("SETTINGS_LANGUAGE"), std::nullopt);

  // The first minute is for one-time work, such as the download of better pictures. `AwaitAnswers`
  // keeps such work out of the second minute, which is measured.
  const auto pass_minute = [&](int steps) {
    for (int step = 0; step < steps; step++) {
      ASSERT_TRUE(Application::AwaitAnswers(10));
      application.Step(60.0 / steps);
    }
  };
  // Steps of 60 / 1200 = 0.05 s.
  pass_minute(1200);
  ASSERT_TRUE(application.StepUntil([] { return Service::GetUserInput().IsEnabled(); }));
  const int64_t heap_bytes = Pellix::Memory::GetHeapBytes();
  // Steps of 60 / 3600 = 1/60 s. The limit of 16 << 10 = 16384 bytes leaves about 4.5 bytes for
  // each of them.
  pass_minute(3600);
  // Allows far less than one heap block for each step.
  EXPECT_LT(Pellix::Memory::GetHeapBytes() - heap_bytes, 16 << 10)
      << "a minute must cost no memory";
  EXPECT_TRUE(application.GetErrors().empty());
}

TEST(Startup, LowersTheFrameRateWhileThePlayerReads) {
  ScriptedPlayer player({.TakesPictures = false, .IsGreeted = true});
  player.WaitToSee("Before you begin");
  player.Pass(10);
  EXPECT_GT(Application::GetFrameSeconds(), 0.03);
}

}  // namespace
}  // namespace Vantor
