/*
 * Tests the splash from its first frame to the main scene, with good, missing and damaged bundles,
 * and the scene loader's camera on its own. Frames have chosen lengths, so each check falls at a
 * known point of the fades. The real main scene is replaced by a single object named "main", whose
 * presence shows that the splash is over.
 */
#include "app/splash.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "app/main_scene.h"
#include "camera_input/scene_loader_component.h"
#include "core/vantor.h"
#include "platform/audio/voices.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/scene.h"
#include "platform/system/files.h"
#include "platform/system/preferences.h"
#include "platform/ui/image.h"
#include "testing/picture_application.h"

namespace Vantor {
namespace {

/// Replaces the main scene by one with a single object.
void LoadSplash() {
  RegisterScenes();
  // Must follow `RegisterScenes`, so that this entry takes the place of the real main scene.
  Scene::Register("MainScene", [] { SceneObject::Create("main"); });
  Scene::Load("Splash");
}

/// Runs very short frames until both bundles are loaded and the sound begins.
bool AwaitSound(TestApplication& application) {
  // The sound is played by `Show`, which waits for both bundles, so a voice marks the start of the
  // fade-in.
  return application.StepUntil([] { return !Voices::GetAll().empty(); });
}

float GetAlpha() { return Scene::Find("ui_splash/corvane")->Get<Image>()->GetTint().A; }

TEST(Splash, FadesInAndOutAndThenLoadsTheMainScene) {
  PictureApplication application(667, 375);
  Preferences::SetFloat("effectsVolume", 0.25F);
  LoadSplash();
  ASSERT_TRUE(AwaitSound(application));
  EXPECT_EQ(Voices::GetAll()[0].Volume, 0.25F);
  EXPECT_LT(GetAlpha(), 0.1F);
  // Half of the 0.75 seconds of fading in, hence an alpha near 0.5.
  application.Step(0.375);
  EXPECT_NEAR(GetAlpha(), 0.5F, 0.1F);
  // Now at about 3.08 seconds, still before the hold ends at 3.25.
  application.Step(2.7);
  EXPECT_EQ(GetAlpha(), 1);
  EXPECT_EQ(application.Compare("splash"), "");
  // Passes 3.25 seconds, which starts the fade-out; the next step covers half of its 0.5 seconds.
  application.Step(0.2);
  application.Step(0.25);
  EXPECT_LT(GetAlpha(), 0.6F);

  // This reference does not keep the sprite alive, so it turns false when the bundle is destroyed.
  const Ref<Sprite> logo = Scene::Find("ui_splash/corvane")->Get<Image>()->GetSprite();
  application.Step(60);
  EXPECT_FALSE(Scene::Find("ui_splash"));
  EXPECT_FALSE(logo) << "the bundles are gone";
  EXPECT_TRUE(Voices::GetAll().empty());
  EXPECT_FALSE(Scene::Find("SceneLoader")) << "one step a frame, however long it is";
  // One frame ends the dark pause, and the others let the loader bring in the main scene.
  for (int frame = 0; frame < 4; frame++) application.Step();
  EXPECT_TRUE(Scene::Find("main"));
  EXPECT_FALSE(Scene::Find("Splash"));
  EXPECT_TRUE(application.GetErrors().empty());
}

// A spoilt picture means no splash at all, and a spoilt sound means a silent one. No voice may be
// heard in any of the four cases.
TEST(Splash, LoadsTheMainSceneIfABundleIsMissingOrDamaged) {
  const struct {
    const char* Spoilt;
    bool IsDamaged;
    bool IsShown;
  } kCases[] = {{Splash::UI_ASSET_PATH, false, false},
                {Splash::UI_ASSET_PATH, true, false},
                {Splash::AUDIO_ASSET_PATH, false, true},
                {Splash::AUDIO_ASSET_PATH, true, true}};
  for (const auto& [spoilt, is_damaged, is_shown] : kCases) {
    SCOPED_TRACE(std::string(spoilt) + (is_damaged ? " damaged" : " missing"));
    const TemporaryFolder shipped;
    for (const std::string name : {Splash::UI_ASSET_PATH, Splash::AUDIO_ASSET_PATH}) {
      Bytes file = Files::ReadAll(GetSampleContent() + "/" + name);
      // Overwrites the second half, so the file begins correctly but can't be read to its end.
      if (name == spoilt) std::fill(file.begin() + std::ssize(file) / 2, file.end(), 7);
      // A missing bundle is simply not written to the temporary folder.
      if (name != spoilt || is_damaged) Files::WriteAll(shipped.GetPath() + "/" + name, file);
    }
    TestApplication application({.ShippedFolder = shipped.GetPath()});
    LoadSplash();
    bool was_shown = false;
    EXPECT_TRUE(application.StepUntil([&] {
      // `StepUntil` alone runs very short frames; this extra step lets the fades and the hold pass
      // quickly.
      application.Step(0.1);
      was_shown |= Scene::Find("ui_splash") && GetAlpha() == 1;
      EXPECT_TRUE(Voices::GetAll().empty());
      return static_cast<bool>(Scene::Find("main"));
    }));
    EXPECT_EQ(was_shown, is_shown);
  }
}

TEST(SceneLoader, ClearsTheScreenUntilTheLoadScreenIsActive) {
  TestApplication application;
  Scene::Register("next", [] { SceneObject::Create("title")->SetActive(false); });
  Ref<Camera> camera;
  for (int load = 0; load < 2; load++) {
    SceneLoaderComponent::CreateSceneLoader("next", {0, 0, 0, 1}, "loader", "title");
    // Looked up in the first round only, so the second checks that the same camera survives and is
    // switched on again.
    if (!camera) camera = Scene::Find("loader")->Get<Camera>();
    // Three seconds pass, but the inactive title keeps the camera clearing the screen.
    for (int frame = 0; frame < 10; frame++) application.Step(0.3);
    ASSERT_TRUE(camera);
    EXPECT_TRUE(camera->IsEnabled());
    Scene::Find("title")->SetActive(true);
    application.Step(0.5);
    EXPECT_FALSE(camera->IsEnabled());
  }
}

}  // namespace
}  // namespace Vantor
