/*
 * Runs the model controls against a real scene, with an image of 400 x 300 on the canvas of the UI
 * camera. The fixture builds that image, and each test creates a control on it and steps the
 * framework until loads, layouts or springs have done their work. Results are read from the
 * image's texture, the model and the camera, which is found by the name that the control derives
 * from the image.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "assets/asset_manager.h"
#include "camera_input/camera_manager.h"
#include "core/host/service.h"
#include "game/game_service.h"
#include "platform/input/input.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"
#include "ui/framework/controls/geometry_manipulation_control.h"
#include "ui/framework/engine/engine_element_factory.h"

namespace Pellix {
namespace {

class ModelViews : public testing::Test {
 protected:
  ModelViews() {
    cameras_.MainUICamera.SetEnabled(true);
    const Ref<SceneObject> object = cameras_.MainUICamera.GetCanvasTransform()->AddChild("frame");
    // The controls below use layer 10 for their models, so that their cameras do not render this
    // image.
    object->SetLayer(5);
    object->Add<RawImage>();
    object->Get<RectTransform>()->SetSizeDelta({400, 300});
    frame_ = factory_.CreateElement(object, ElementType::TextureImage);
  }
  ITextureImage& GetFrame() const { return static_cast<ITextureImage&>(*frame_); }
  static Ref<SceneObject> FindCamera() { return Scene::Find("Geometry Camera (frame)"); }

  TestFramework framework_;
  Vantor::CameraManager& cameras_ = *Vantor::GameService::Get().CameraManager;
  EngineElementFactory factory_;
  std::unique_ptr<IElement> frame_;
};

// Neither the model, its controller nor its attachment exists, yet the control must become
// visible. The inner scope ends the control's life before the last check.
TEST_F(ModelViews, ACubeReplacesAMissingModelAndIsDestroyedWithTheControl) {
  {
    GeometryAnimationControl control(GetFrame(), 1, 10, 60, cameras_.Locator);
    control.SetAsset("nobody", "no controller", {{"no hat", "head"}}, {});
    control.SetEnabled(true);
    control.RotateAsset(-90);
    EXPECT_FALSE(GetFrame().IsVisible());
    ASSERT_TRUE(framework_.StepUntil([&] { return GetFrame().IsVisible(); }));
    EXPECT_EQ(control.GetModel()->GetName(), "nobody");
    // -90 was requested while the model was loading; `RotateAsset` adds 180.
    EXPECT_NEAR(control.GetModel()->GetLocalEulerAngles().Y, 90, 0.01);
    EXPECT_EQ(GetFrame().GetTexture()->GetWidth(), 400);
    EXPECT_TRUE(FindCamera());
  }
  EXPECT_FALSE(FindCamera() || GetFrame().GetTexture() || Scene::Find("nobody"));
}

TEST_F(ModelViews, WaitForTheirModelDuringAnOutage) {
  // Declared before the server, whose handler refers to it, and atomic so that the handler may
  // read it on another thread.
  std::atomic<bool> is_away = true;
  TestServer server([&](TestServer::Connection& connection) {
    is_away ? connection.Reset() : connection.Answer(404, "");
  });
  AssetManager& assets = Service::GetAssets();
  assets.SetContentManager(std::make_unique<ContentManager>(
      ContentManagerOptions{.ContentBaseUrl = server.GetAddress()}));
  assets.AddToManifest("rook", "rook", WebAssetType::BundledObject, WebAssetLocation::WebServer);
  GeometryAnimationControl control(GetFrame(), 1, 10, 60, cameras_.Locator);
  control.SetAsset("rook", "", {}, {});
  // Simulates a minute in which each connection is reset. This must not count as a failed load, or
  // a cube would appear.
  for (int second = 0; second < 60; second++) {
    Application::AwaitAnswers(10);
    framework_.Step(1);
  }
  EXPECT_FALSE(control.GetModel());
  is_away = false;
  // A 404 is an answer, so now the load ends and the cube takes the model's place.
  EXPECT_TRUE(framework_.StepUntil([&] { return control.GetModel() != nullptr; }, 0.1));
}

TEST_F(ModelViews, AdaptTextureAndFieldOfViewWhenTheWindowIsResized) {
  GeometryControl control(GetFrame(), 1, 10, 60, cameras_.Locator);
  control.SetCustomAsset(SceneObject::CreateCube(), {0, 0, -3}, {});
  const auto get_angle = [] { return FindCamera()->Get<Camera>()->GetFieldOfView(); };
  EXPECT_NEAR(get_angle(), 60, 0.01);
  // The new size alone changes nothing; the resize of the screen starts the fitting.
  GetFrame().SetSize({100, 800});
  Screen::Resize(Screen::GetWidth() + 100, Screen::GetHeight());
  const auto get_shape = [&] {
    const Ref<Texture> picture = GetFrame().GetTexture();
    return static_cast<float>(picture->GetHeight()) / static_cast<float>(picture->GetWidth());
  };
  ASSERT_TRUE(framework_.StepUntil([&] { return get_shape() > 1; }));
  EXPECT_NEAR(get_shape(), 8, 0.1);
  // At an eighth of the height, the 60 degrees become about 133.
  EXPECT_GT(get_angle(), 120);
}

TEST_F(ModelViews, ASnapshotKeepsItsPictureButNoModelOrCamera) {
  GeometrySnapshotControl control(GetFrame(), 1, 10, 60, cameras_.Locator);
  control.SetCustomAsset(SceneObject::CreateCube(), {0, 0, -3}, {});
  // Matches `WAIT_FRAMES`: the camera survives four steps and is gone after the fifth.
  for (int i = 0; i < 4; i++) framework_.Step(0.02);
  EXPECT_TRUE(FindCamera());
  framework_.Step(0.02);
  EXPECT_FALSE(FindCamera() || control.GetModel());
  EXPECT_TRUE(GetFrame().GetTexture());
}

TEST_F(ModelViews, ADraggedModelKeepsTurningWhenItIsReleased) {
  GeometryManipulationControl control(GetFrame(), 1, 10, 60, cameras_.Locator);
  control.SetCustomAsset(SceneObject::CreateCube(), {0, 0, -3}, {});
  const auto get_yaw = [&] { return control.GetModel()->GetLocalEulerAngles().Y; };
  framework_.Step(0.05);
  InputEvents::PressFinger(1, {700, 375});
  framework_.Step(0.05);
  for (int x = 680; x >= 640; x -= 10) {
    InputEvents::MoveFinger(1, {static_cast<float>(x), 375});
    framework_.Step(0.5);
  }
  // The first move, to 680, only starts the drag. The remaining 40 pixels on a screen 1334 wide
  // turn the model by about 60 degrees.
  const float turn = 2000.0F * 40 / 1334;
  EXPECT_NEAR(get_yaw(), turn, 2);
  InputEvents::LiftFinger(1, {640, 375});
  for (int i = 0; i < 60; i++) framework_.Step(0.05);
  // If each of the five moves records one angle, the history spans four moves of 10 pixels, about
  // 60 degrees. The release adds that to the turn already made.
  EXPECT_NEAR(get_yaw(), 2 * turn, 3);
}

}  // namespace
}  // namespace Pellix
