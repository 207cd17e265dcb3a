/*
 * Checks quality tiers, colour lookup tables, light packs and weapon trails against a
 * `TestFramework`, which advances frames and collects errors. Tests that read sheets first install
 * a content database and patch it with the sample files, so their expected values depend on those
 * samples. Loading and resizing take effect over frames, which is why these tests step the
 * framework before they check.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "assets/asset_manager.h"
#include "camera_input/camera_manager.h"
#include "camera_input/rendering/color_correction_engine_behavior.h"
#include "camera_input/rendering/device_quality.h"
#include "camera_input/rendering/rendering_manager.h"
#include "camera_input/rendering/scene_gi_data.h"
#include "camera_input/rendering/scene_gi_utils.h"
#include "camera_input/rendering/weapon_trail.h"
#include "content/schema/device_sheets.h"
#include "content/schema/game_schema.h"
#include "core/host/service.h"
#include "game/game_service.h"
#include "platform/blueprints/component_types.h"
#include "platform/rendering/mesh.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/texture.h"
#include "platform/scenes/scene.h"
#include "testing/sample_files.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

TEST(DeviceQuality, NoQualityTierRendersMorePixelsThanTheWindowHas) {
  TestFramework framework;
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  ApplySamplePatches(Service::GetContentDatabase());
  // Read before the first `Apply`, which changes the size that the screen reports.
  const Resolution window = Screen::GetCurrentResolution();
  struct Case {
    int Tier;
    int Height;
    bool HasShadows;
    int NextLowest;
  };
  // `NextLowest` depends on the quality that the `Apply` just before it has set. Tier 0 has
  // nothing cheaper and stays at 0, while the automatic choice ranks above tier 2 in the sample.
  for (const Case& c : {Case{0, 640, false, 0}, Case{2, window.Height, true, 1},
                        Case{DeviceQuality::AUTOMATIC_TIER, window.Height, true, 2}}) {
    SCOPED_TRACE(c.Tier);
    DeviceQuality::Apply(c.Tier);
    framework.Step();
    EXPECT_EQ(Screen::GetHeight(), c.Height);
    // The width keeps the window's aspect ratio. For a window of 1920 by 1080, a height of 640
    // gives 640 * 1920 / 1080 = 1137 after integer division; the tolerance of 1 allows for other
    // rounding.
    EXPECT_NEAR(Screen::GetWidth(), c.Height * window.Width / window.Height, 1);
    EXPECT_EQ(QualitySettings::Get().Shadows != ShadowQuality::Disable, c.HasShadows);
    EXPECT_EQ(DeviceQuality::GetNextLowestTier(), c.NextLowest);
  }
  // In a tall window, the width decides whether texts can be read.
  Screen::Resize(1080, 1920);
  DeviceQuality::Apply(0);
  framework.Step();
  // The 640 that was the height in the first case is now the width, the shorter side of 1080 by
  // 1920.
  EXPECT_EQ(Screen::GetWidth(), 640);
  EXPECT_TRUE(framework.GetErrors().empty());
}

TEST(DeviceQuality, TheSampleGameUsesOnlyExistingQualityLevels) {
  TestFramework framework;
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  ApplySamplePatches(Service::GetContentDatabase());
  const auto& devices = Service::GetContentDatabase().GetRows(SheetId::DeviceLOD);
  // Without this, an empty sheet would pass, since the loop would check nothing.
  ASSERT_FALSE(devices.empty());
  for (const Row& device : devices) {
    const std::string_view profile = device.GetString(DeviceLODColumnId::QualityProfile, "");
    // A count of 0 means an unknown profile, and 2 an ambiguous one.
    EXPECT_EQ(std::ranges::count(QualitySettings::GetNames(), profile), 1) << profile;
  }
}

TEST(ColorCorrection, ReadsItsLookupTableFromAPictureOfSlices) {
  const TestFramework framework;
  // A table with 2 steps per colour needs 2 slices of 2 by 2, side by side: 4 by 2 pixels. Red
  // grows within a slice, blue selects the slice, and green selects the row.
  const auto slices = CreateAsset<Texture2D>("slices", 4, 2);
  std::vector<Color32> pixels;
  // The lowest row of a picture comes first.
  for (const uint8_t green : {255, 0}) {
    for (const uint8_t blue : {0, 255}) {
      for (const uint8_t red : {0, 255}) pixels.emplace_back(red, green, blue);
    }
  }
  slices->SetPixels(pixels);
  const auto lut = ColorCorrectionEngineBehavior::CreateLUT(slices);
  EXPECT_EQ(lut->GetPixel(1, 0, 0), Color32(255, 0, 0));
  // Green 255 was written to the lowest row but is found at y = 1, so the table counts rows from
  // the top of the picture.
  EXPECT_EQ(lut->GetPixel(0, 1, 0), Color32(0, 255, 0));
  EXPECT_EQ(lut->GetPixel(0, 0, 1), Color32(0, 0, 255));
  // Slices of height 4 would need a width of 4 * 4 = 16.
  EXPECT_THROW(ColorCorrectionEngineBehavior::CreateLUT(CreateAsset<Texture2D>("flat", 4, 4)),
               ArgumentException);
}

TEST(SceneGIData, ReadsWhereObjectsLieInTheLightmaps) {
  TestFramework framework;
  SceneGIData::Register();
  const Ref<SceneGIData> pack = SceneObject::Create("pack")->Add<SceneGIData>();
  const ComponentSetting& setting =
      *ComponentType::Find("SceneGIData")->FindSetting("RendererData");
  const AssetFinder no_assets;
  // Commas separate entries and spaces separate their parts. The first entry has no scale and
  // offset; the last number of the second, 0.25, becomes `W`.
  EXPECT_TRUE(setting.Apply(*pack, {"ground 0, west/wall 2 0.5 0.5 0 0.25", no_assets}));
  ASSERT_EQ(pack->RendererData.size(), 2U);
  EXPECT_EQ(pack->RendererData[0].ObjectId, "ground");
  EXPECT_EQ(pack->RendererData[0].Place.Index, 0);
  EXPECT_EQ(pack->RendererData[1].OwnerId + "+" + pack->RendererData[1].ObjectId, "west+wall");
  EXPECT_EQ(pack->RendererData[1].Place.Index, 2);
  EXPECT_EQ(pack->RendererData[1].Place.ScaleOffset.W, 0.25F);
  // In turn: no index, an index that isn't a number, and a scale and offset that can't be read.
  for (const char* unsound : {"ground", "ground x", "ground 0 left"}) {
    EXPECT_FALSE(setting.Apply(*pack, {unsound, no_assets})) << unsound;
  }
}

TEST(SceneGIData, UsesTheOldSkyBoxFieldOnlyIfTheNewFieldIsEmpty) {
  TestFramework framework;
  SceneGIData::Register();
  const Ref<SceneGIData> pack = SceneObject::Create("pack")->Add<SceneGIData>();
  EXPECT_NE(ComponentType::Find("SceneGIData")->FindSetting("SkyBox"), nullptr);
  pack->SkyBox = CreateAsset<Cubemap>("old", 1);
  EXPECT_EQ(pack->GetSky(), pack->SkyBox);
  // The old field stays set, so the next check shows that the new one takes precedence.
  pack->SkyboxSettings.SkyboxTexture = CreateAsset<Cubemap>("new", 1);
  EXPECT_EQ(pack->GetSky(), pack->SkyboxSettings.SkyboxTexture);
}

TEST(SceneGIData, LightsTheSceneUntilTheLightPackIsCleared) {
  TestFramework framework;
  const Ref<MeshRenderer> ground = SceneObject::Create("ground")->Add<MeshRenderer>();
  const Ref<SceneGIData> pack = SceneObject::Create("pack")->Add<SceneGIData>();
  pack->RendererData = {{.ObjectId = "ground", .OwnerId = "", .Place = {.Index = 1}}};
  pack->RealtimeLighting.ShadowStrength = 1;
  pack->RealtimeLighting.ShadowDistance = 10;
  SceneGIUtils::ApplyBundledSceneGIData(*pack);
  EXPECT_EQ(ground->Lightmap.Index, 1);
  EXPECT_EQ(Light::GetSun()->GetShadowDistance(), 10);
  // Clearing must undo both effects: the renderer's index goes from 1 back to -1, and the sun
  // disappears.
  SceneGIUtils::Clear(*pack);
  EXPECT_EQ(ground->Lightmap.Index, -1);
  EXPECT_EQ(Light::GetSun(), nullptr);
}

TEST(RenderingManager, LoadsTheGlobalLightPackAgainAfterAFailure) {
  TestFramework framework;
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  ApplySamplePatches(Service::GetContentDatabase());
  GameService::Get().CameraManager.Create();
  // Points the pack's asset at a file that can't be loaded. This must precede the manager, whose
  // constructor starts the load.
  Service::GetAssets().AddToManifest("light_default", "missing", WebAssetType::BundledObject,
                                     WebAssetLocation::StreamingAssets);
  RenderingManager rendering;
  // Errors accumulate, so the second failure has to raise the count to exactly 2.
  const auto has_failed = [&](int times) {
    return framework.StepUntil([&] {
      return std::ranges::count_if(framework.GetErrors(), [](const std::string& error) {
               return error.ends_with("Failed to load the default global light pack");
             }) == times;
    });
  };
  EXPECT_TRUE(has_failed(1));
  // Neither a global nor a current pack exists here, so `ApplyLightPack` returns at once and only
  // the new load remains.
  rendering.UnloadCurrentLightPack();
  EXPECT_TRUE(has_failed(2));
}

TEST(WeaponTrail, IsSmoothAndFadesAndIsDestroyedWithItsWeapon) {
  TestFramework framework;
  const Ref<SceneObject> blade = SceneObject::Create("blade");
  const Ref<WeaponTrail> trail = blade->Add<WeaponTrail>();
  trail->WeaponBase = blade;
  trail->WeaponTip = blade->AddChild("tip");
  trail->WeaponTip->SetLocalPosition({0, 1, 0});
  // Seven positions, 30 degrees and 0.05 seconds apart, lie on a circle of radius 2.
  for (int step = 0; step <= 6; step++) {
    blade->SetPosition(Quaternion::FromAxis(30.0F * step, Vector3::Up()) * Vector3{0, 0, 2});
    framework.Step(0.05);
  }
  const Ref<Mesh> mesh = Scene::Find("Trail")->Get<MeshFilter>()->GetSharedMesh();
  // Vertices come in pairs, one for each edge of the trail: 26 pairs make 52.
  ASSERT_EQ(mesh->GetVertices().size(), 2U * (1 + 5 * 5));
  // Straight lines between the points would come within 1.932 of the centre.
  for (size_t i = 20; i < 40; i += 2) EXPECT_NEAR(Length(mesh->GetVertices()[i]), 2, 0.05F);
  EXPECT_LT(mesh->GetColors().front().A, mesh->GetColors().back().A);

  framework.Step(1.1);
  EXPECT_TRUE(mesh->GetVertices().empty());
  blade->Destroy();
  // `mesh` is still held here, yet must read as null once the trail is destroyed.
  EXPECT_FALSE(Scene::Find("Trail") || mesh);
}

}  // namespace
}  // namespace Vantor
