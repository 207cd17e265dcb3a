#include <gtest/gtest.h>

#include "camera_input/camera_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "presentation/audio/audio_payloads.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(CameraNodes, AScriptGivesBackOnlyWhatItHasTakenAndAtTheLatestWhenItEnds) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  GameService::Get().CameraManager.Create();
  const MainCamera& camera = GameService::Get().CameraManager->MainWorldCamera;
  constexpr std::string_view kNodes =
      "take: TakeCameraControlNode\n\nfree: ReleaseCameraControlNode";
  TestScript holder(kNodes);
  TestScript other(kNodes);

  holder.Fire("take.Trigger");
  holder.Fire("take.Trigger");
  other.Fire("free.Trigger");
  EXPECT_FALSE(camera.HasControl());
  holder.Fire("free.Trigger");
  EXPECT_TRUE(camera.HasControl());

  holder.Fire("take.Trigger");
  holder->Cleanup();
  EXPECT_TRUE(camera.HasControl());
}

TEST(AudioNodes, TellOnlyOfSoundsThatAreNamed) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  std::string heard;
  EventObservers events;
  events.OnClient(EventId::ScriptAudioMusicTriggered,
                  [&](const AudioEventInfo& info) { heard += Format("[{0}]", info.Uid); });
  TestScript script("none: PlayMusicNode\n\nquay: PlayMusicNode\n Audio UID = audio_mus_quay");
  EXPECT_EQ(script.Fire("none.Trigger"), "none.Out");
  EXPECT_EQ(script.Fire("quay.Trigger"), "quay.Out");
  EXPECT_EQ(heard, "[audio_mus_quay]");
}

}  // namespace
}  // namespace Vantor
