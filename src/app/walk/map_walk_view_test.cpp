/*
 * Runs the program with its view and checks what the player would see and hear: a picture against
 * its reference, figures that follow their bodies, art and light for each map, and how the view
 * copes with broken bundles. The tests share `Start`, which loads the main scene and returns when
 * the walk exists and input is enabled, that is when the game can be played. Most of them then
 * step time by hand.
 */
#include "app/walk/map_walk_view.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "app/main_scene.h"
#include "app/walk/map_walk.h"
#include "app/walk/sim_walk.h"
#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "entities/asset_components.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "platform/animation/particle_system.h"
#include "platform/audio/voices.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/render_settings.h"
#include "platform/scenes/scene.h"
#include "testing/picture_application.h"

namespace Vantor {
namespace {

/// In frames of no time the walk has not begun, however long the loading takes.
bool Start(TestApplication& application, double seconds_a_frame = 0) {
  RegisterScenes();
  Scene::Load("MainScene");
  // The time of a frame is passed on to the application; with the default of 0 frames go by, and
  // loading goes on, but the simulation's clock stands still.
  return application.StepUntil(
      [] {
        return Service::HasInstance() && GameService::Get().MapWalk &&
               Service::GetUserInput().IsEnabled();
      },
      seconds_a_frame);
}

// The first in the client's list. The walk has to be running and this hero alive.
Entity& GetHero() { return *GameService::Get().MapWalk->GetClient().GetHeroes()[0].Body.Get(); }

TEST(MapWalkView, ShowsTheSampleMapAsItsReferenceDoes) {
  PictureApplication application(667, 375);
  ASSERT_TRUE(Start(application));
  // Drawing is slow without a graphics card.
  const Ref<Camera> camera = Scene::Find("WalkCamera")->Get<Camera>();
  // Off for the 24 steps, or 1.2 seconds, that bring the heroes to the pose of the reference; just
  // the last picture has to be drawn.
  camera->SetEnabled(false);
  for (int step = 0; step < 24; step++) application.Step(0.05);
  camera->SetEnabled(true);
  // Smoke is a matter of chance.
  std::vector<Ref<ParticleSystem>> effects;
  Scene::FindAll(effects);
  for (const Ref<ParticleSystem>& effect : effects) effect->SetEnabled(false);
  EXPECT_EQ(application.Compare("sample_map"), "");
  EXPECT_EQ(application.GetErrors(), std::vector<std::string>());
}

TEST(MapWalkView, FiguresFollowTheirBodiesRunCrouchSoundAndRaiseDust) {
  TestApplication application({.ShippedFolder = GetSampleContent()});
  ASSERT_TRUE(Start(application));
  // Kept beyond the view's end, to see there that the model was destroyed.
  const Ref<SceneObject> figure = GetHero().Get<PrimaryAssetComponent>()->GetObject();
  const Ref<SceneObject> hips = figure->FindBelow("hips");
  const Vector3 start = figure->GetPosition();
  float furthest = 0;
  bool has_crouched = false;
  bool has_sounded = false;
  bool has_raised_dust = false;
  // 1800 frames of 1/30 second are a minute of play, in which each of the things below has to
  // happen at least once.
  for (int frame = 0; frame < 1800; frame++) {
    application.Step(1 / 30.0);
    const Vector3 body = GetHero().Get<LocationSimComponent>()->GetPosition();
    // Checked in every frame, as a figure that strays for a moment could be back in place at the
    // end.
    ASSERT_LT(Length(figure->GetPosition() - body), 1) << frame;
    furthest = std::max(furthest, Length(body - start));
    // The hips' height in the world serves as the sign of crouching, so this relies on level
    // ground near zero.
    has_crouched |= hips->GetPosition().Y < 0.6F;
    // A voice counts as the hero's if it sounds exactly where the figure stands, which leaves out
    // the music.
    has_sounded |= std::ranges::count(Voices::GetAll(), figure->GetPosition(), &Voice::Place) > 0;
    // The effect may not be there in a given frame, so it is looked up anew each time.
    const Ref<SceneObject> dust = figure->FindChild("fx_footstep");
    has_raised_dust |= dust && dust->Get<ParticleSystem>()->GetParticleCount() > 0;
  }
  EXPECT_GT(furthest, 8);
  EXPECT_TRUE(has_crouched);
  EXPECT_TRUE(has_sounded);
  EXPECT_TRUE(has_raised_dust);
  EXPECT_TRUE(Voices::GetAll()[0].Loops) << "the music";

  // Only the view goes; the walk and its bodies stay. The step after it gives the destruction a
  // frame to take effect.
  GameService::Get().MapWalkView.Reset();
  application.Step(0.1);
  EXPECT_FALSE(figure);
  EXPECT_FALSE(Scene::Find(MapAssetsViewLoader::MAP_ROOT_NAME));
  EXPECT_FALSE(RenderSettings::Get().SceneFog.Enabled) << "the global light pack is back";
  EXPECT_TRUE(Voices::GetAll().empty());
  EXPECT_EQ(application.GetErrors(), std::vector<std::string>());
}

TEST(MapWalkView, FindsArtAndLightForEveryMap) {
  TestApplication application({.ShippedFolder = GetSampleContent()});
  ASSERT_TRUE(Start(application));
  // Otherwise the map and the light already shown could pass for those loaded below.
  GameService::Get().MapWalkView.Reset();
  const auto& maps = Service::GetContentDatabase().GetRows(SheetId::Maps);
  ASSERT_GT(maps.size(), 1U);
  for (const Row& map : maps) {
    SCOPED_TRACE(map.GetUid());
    MapDatabaseLoader database;
    // The callback has nothing to do, as the next line waits for the map itself.
    database.LoadMap(map.GetUid(), [](const MapDatabase*) {});
    ASSERT_TRUE(application.StepUntil([&] { return database.GetMap() != nullptr; }));
    const MapAssetsViewLoader art(*database.GetMap(), map.GetUid());
    MapLightingLoader lighting(map.GetUid());
    ASSERT_TRUE(application.StepUntil([&] { return art.IsLoaded() && lighting.IsLoaded(); }));
    lighting.Apply(art.GetMapRoot());
    EXPECT_TRUE(RenderSettings::Get().SkyMaterial);
    EXPECT_EQ(application.GetErrors(), std::vector<std::string>());
  }
}

TEST(MapWalkView, GoesOnWithStandInsWhenNoArtCanBeHad) {
  namespace fs = std::filesystem;
  const TemporaryFolder shipped;
  // Copied, not linked, because some of its bundles are cut short below and the sample must stay
  // whole. The resources are not changed, so a link will do for them.
  fs::copy(GetSampleContent() + "/content", shipped.GetPath() + "/content",
           fs::copy_options::recursive);
  fs::create_directory_symlink(GetSampleContent() + "/resources", shipped.GetPath() + "/resources");
  for (const auto& file : fs::directory_iterator(GetSampleContent())) {
    if (file.is_regular_file()) fs::copy(file, shipped.GetPath());
  }
  // The files are still there but hold only their first 100 bytes, so they are found and then fail
  // to load.
  for (const char* bundle : {"characters", "effects", "light", "objects"}) {
    fs::resize_file(
        shipped.GetPath() + "/content/assets/assetbundles/android/" + bundle + ".hd.assetbundle",
        100);
  }
  TestApplication application({.ShippedFolder = shipped.GetPath()});
  ASSERT_TRUE(Start(application, 0.1));
  for (int frame = 0; frame < 100; frame++) application.Step(0.05);
  EXPECT_TRUE(Scene::Find("WalkCamera")->IsActive());
  // The hero's model is the object that reports the failure by its name, so the figure has
  // something to stand on.
  EXPECT_EQ(Scene::Find("Failed to load charRook"),
            GetHero().Get<PrimaryAssetComponent>()->GetObject());
  // Exactly once: the failure is reported, but not over and over.
  EXPECT_EQ(
      std::ranges::count(application.GetErrors(), "Light Pack failed to load for map: map_quay"),
      1);
}

TEST(SampleContent, NamesOnlyQualityLevelsThatThereAre) {
  TestApplication application({.ShippedFolder = GetSampleContent()});
  ASSERT_TRUE(Start(application));
  const auto& devices = Service::GetContentDatabase().GetRows(SheetId::DeviceLOD);
  ASSERT_FALSE(devices.empty());
  for (const Row& device : devices) {
    const std::string_view profile = device.GetString(DeviceLODColumnId::QualityProfile, "");
    // A row without a profile yields an empty name, which fails here unless a level is called so.
    EXPECT_EQ(std::ranges::count(QualitySettings::GetNames(), profile), 1) << profile;
  }
}

TEST(MapWalkView, IsNotMadeOnAServer) {
  TestApplication application(
      {.Arguments = {"vantor", "IsHeadlessServer=true"}, .ShippedFolder = GetSampleContent()});
  // `Start` waits for the walk, so a server does have one; it is just the view that must be
  // absent.
  ASSERT_TRUE(Start(application));
  EXPECT_FALSE(GameService::Get().MapWalkView);
}

}  // namespace
}  // namespace Vantor
