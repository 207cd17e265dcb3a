#include <gtest/gtest.h>

#include "assets/content_loading_utils.h"
#include "battle/cinematics/cinematic.h"
#include "camera_input/camera_manager.h"
#include "entities/entity_asset_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "presentation/animation/animation_component_base.h"
#include "presentation/audio/audio_payloads.h"
#include "script/value_type.h"
#include "testing/test_screens.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(CameraNodes, OnlyTheScriptThatControlsTheCameraReleasesIt) {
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

TEST(CinematicNodes, SetAnimatorParametersOfCinematicsAndEntities) {
  TestScreens screens;
  Service::GetAssets().AddToManifest(
      "cinematic_bell_home",
      "content/" + ContentLoadingUtils::GetQualityBundlePath("cinematics", false),
      WebAssetType::BundledObject, WebAssetLocation::StreamingAssets);
  TestScript script(R"(
load: LoadCinematicNode
  Cinematic UID = cinematic_bell_home
ready: OnCinematicLoadedEventNode
freeze: FreezeFrameCinematicNode
  Cinematic <- ready.Cinematic
)");
  EXPECT_EQ(script.Fire("load.Trigger"), "load.Out");
  std::shared_ptr<Cinematic> cinematic;
  EventObservers events;
  events.OnClient(EventId::CinematicLoaded,
                  [&](Cinematic& loaded) { cinematic = loaded.shared_from_this(); });
  screens.WaitFor([&] { return cinematic != nullptr; });
  EXPECT_EQ(script.TakeFired(), "ready.Loaded");
  ASSERT_TRUE(cinematic->GetAnimator());
  cinematic->SetVisible(true);

  AnimatorController controller("stage");
  controller.Parameters = {{"is_dark", ParameterType::Bool},
                           {"boats", ParameterType::Integer},
                           {"wind", ParameterType::Float},
                           {"ring", ParameterType::Trigger}};
  Animator& animator = *cinematic->GetAnimator();
  animator.SetController(&controller);
  Entity& entity = Service::GetAssetManager().CreateEntity();
  entity.Attach<AnimationComponentBase>().Initialize(&animator);
  struct Case {
    const char* Type;
    const char* Parameter;
    const char* Value;
    float Expected;
  };
  for (const char* family : {"CinematicAnimation", "AnimationParameter"}) {
    for (const auto& [type, parameter, value, expected] :
         std::initializer_list<Case>{{"Bool", "is_dark", "Value = true", 1},
                                     {"Int", "boats", "Value = 3", 3},
                                     {"Float", "wind", "Value = 2.5", 2.5F},
                                     {"Trigger", "ring", "Trigger Or Reset = true", 1},
                                     {"Trigger", "ring", "Trigger Or Reset = false", 0},
                                     {"Bool", "is_dark", "Value = false", 0},
                                     {"Int", "boats", "Value = 0", 0},
                                     {"Float", "wind", "Value = 0", 0}}) {
      TestScript set(
          Format("n: {0}{1}Node\n Parameter Name = {2}\n {3}", family, type, parameter, value),
          &entity);
      if (family == std::string_view("CinematicAnimation")) {
        EXPECT_EQ(set.Fire("n.Trigger"), "n.Out") << "without a cinematic";
        set.Set("n.Cinematic", ToAny(cinematic));
      }
      EXPECT_EQ(set.Fire("n.Trigger"), "n.Out");
      EXPECT_EQ(animator.GetFloat(parameter), expected) << family << type;
    }
  }

  EXPECT_EQ(script.Fire("freeze.Trigger"), "freeze.Out");
  EXPECT_FALSE(cinematic->IsVisible());

  bool is_over = false;
  cinematic->PlayScene(
      Cinematic::ANIMATION_SCENE_MAIN, [&] { is_over = true; }, true);
  screens.Pass(0.9);
  EXPECT_FALSE(is_over);
  screens.Pass(0.5);
  EXPECT_TRUE(is_over) << "there is no clip that would say so";
  EXPECT_EQ(screens.GetErrors(), std::vector<std::string>());
}

TEST(CinematicNodes, ACinematicThatCannotPlayCompletesOnlyAfterItsStart) {
  TestScreens screens;
  TestScript script(R"(
load: LoadCinematicNode
  Cinematic UID = cinematic_bell_home
ready: OnCinematicLoadedEventNode
  Loaded -> play.Trigger
play: StartCinematicNode
  Cinematic <- ready.Cinematic
over: OnCinematicCompletedEventNode
)");
  script.Fire("load.Trigger");
  std::string fired;
  screens.WaitFor([&] { return !(fired = script.TakeFired()).empty(); });
  EXPECT_EQ(fired, "play.Out, over.Completed");
}

TEST(AudioNodes, SendNoEventWithoutAnAudioUid) {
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
