/*
 * Sends plug-in messages by the component's name while the controller is created, reset and
 * created again, and checks which of them reach a client observer.
 */
#include "device/platform_controller.h"

#include <gtest/gtest.h>

#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/device/plugin_receiver.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

TEST(PlatformController, ReportsWhetherTheDevicesMusicPlayerIsPlaying) {
  TestFramework framework;
  std::vector<bool> heard;
  EventObservers events;
  events.OnClient(EventId::DeviceMusicPlayerStateChanged,
                  [&](const Boxed<bool>& plays) { heard.push_back(plays.Value); });
  const auto tell = [&](const char* state) {
    PluginReceiver::Send(PlatformController::COMPONENT_NAME, "PlaybackStateChanged", state);
    framework.Step();
  };
  GameService::Get().DevicePlatformController.Create();
  tell("playing");
  // Without a controller the second "playing" is dropped, so three messages leave two entries.
  GameService::Get().DevicePlatformController.Reset();
  tell("playing");
  // Installs the receiver under the same name again; one message must still give one event.
  GameService::Get().DevicePlatformController.Create();
  tell("paused");
  EXPECT_EQ(heard, (std::vector<bool>{true, false}));
}

}  // namespace
}  // namespace Vantor
