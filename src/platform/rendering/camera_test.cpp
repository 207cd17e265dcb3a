/*
 * Checks how a camera converts between world and screen positions, which aspect ratio it falls
 * back to, and how the shadow box of a light follows it. Each test first creates a
 * `TestApplication`, then builds its objects in code. The expected positions are worked out by
 * hand from the screen size and the camera's settings.
 */
#include "platform/rendering/camera.h"

#include <gtest/gtest.h>

#include "platform/rendering/light.h"
#include "platform/rendering/lighting.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

void ExpectNear(const Vector3& a, const Vector3& b) {
  EXPECT_LT(Length(a - b), 1e-3F) << a.X << " " << a.Y << " " << a.Z;
}

TEST(Camera, ConvertsBetweenWorldAndScreenPositions) {
  TestApplication application(ApplicationOptions{.ScreenWidth = 200, .ScreenHeight = 100});
  const Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  camera->GetObject()->SetPosition({10, 0, 0});
  camera->GetObject()->SetEulerAngles({0, 90, 0});  // Looks along x; right is -z.
  camera->SetFieldOfView(90);
  struct Case {
    const char* Name;
    bool IsOrthographic;
    Vector3 World;
    Vector3 Screen;
  };
  // At 90 degrees the view is as high as 4 units above the axis at distance 4 and, with an aspect
  // of 2, 8 units wide to each side. So {14, 4, -8}, which is 4 ahead, 4 up and 8 to the right,
  // lands on the corner (200, 100). The orthographic cases use the default size of 5, hence 10
  // units to each side at every distance.
  for (const Case& c : {
           Case{"ahead", false, {14, 0, 0}, {100, 50, 4}},
           Case{"upper right corner", false, {14, 4, -8}, {200, 100, 4}},
           Case{"behind", false, {6, 0, 0}, {100, 50, -4}},
           Case{"at the eye", false, {10, 0, 0}, {100, 50, 0}},
           Case{"five units are half the height", true, {12, 5, 10}, {0, 100, 2}},
           Case{"behind, yet seen", true, {8, 0, -10}, {200, 50, -2}},
       }) {
    SCOPED_TRACE(c.Name);
    camera->SetOrthographic(c.IsOrthographic);
    ExpectNear(camera->WorldToScreenPoint(c.World), c.Screen);
    ExpectNear(camera->ScreenToWorldPoint(c.Screen), c.World);
    const Ray ray = camera->ScreenPointToRay({c.Screen.X, c.Screen.Y, 0});
    // The ray starts at the near plane, 0.3 in front of the eye, and runs forward. Only points
    // beyond that plane can lie on it, so the cases at or behind the eye are left out.
    if (c.Screen.Z > 0) ExpectNear(ray.Direction, Normalized(c.World - ray.Origin));
  }
}

TEST(Camera, HasTheAspectRatioOfItsTargetByDefault) {
  TestApplication application(ApplicationOptions{.ScreenWidth = 200, .ScreenHeight = 100});
  const Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  EXPECT_FLOAT_EQ(camera->GetAspect(), 2);
  const auto target = CreateAsset<RenderTexture>(30, 0, 16);
  camera->SetTargetTexture(target);
  EXPECT_FLOAT_EQ(camera->GetAspect(), 30) << "a height of 0 counts as 1";
  Destroy(target);
  EXPECT_FLOAT_EQ(camera->GetAspect(), 2) << "without its texture it looks at the screen";
  camera->SetAspect(0.5F);
  EXPECT_FLOAT_EQ(camera->GetAspect(), 0.5F);
  camera->Render();
  application.Step();
  EXPECT_TRUE(application.GetErrors().empty());
}

TEST(Shadows, CoverTheViewAndDoNotShimmerWithStableFit) {
  TestApplication application;
  const Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  const Ref<Light> sun = SceneObject::Create("Sun")->Add<Light>();
  sun->GetObject()->SetEulerAngles({50, 30, 0});
  sun->SetShadowDistance(20);
  for (const ShadowProjection fit : {ShadowProjection::CloseFit, ShadowProjection::StableFit}) {
    sun->SetShadowProjection(fit);
    constexpr int kMapSize = 1024;
    Vector4 first;
    for (int step = 0; step < 10; step++) {
      camera->GetObject()->SetPosition({static_cast<float>(step) * 0.37F, 1, 0});
      const ShadowBox box = FitShadows(*camera, *sun, kMapSize);
      for (const float x : {0.01F, 0.99F}) {
        // Two opposite corners of the picture, (0.01, 0.99) and (0.99, 0.01), at distance 19, just
        // within the shadow distance of 20. The bounds tested below have no size, so the point
        // itself must be in the box.
        const Vector3 seen = camera->ViewportToWorldPoint({x, 1 - x, 19});
        EXPECT_TRUE(Frustum(box.Projection).Touches({seen, {}}));
      }
      if (fit == ShadowProjection::CloseFit) continue;
      // A point of the world must move by whole pixels of the shadow map.
      const Vector4 place = box.Projection * Vector4{3, 0, 5, 1};
      if (step == 0) first = place;
      // Clip space is 2 wide, from -1 to 1, so 1024 pixels make 512 pixels per unit: a shift of
      // 1/512 is one pixel.
      const float moved = (place.X - first.X) * kMapSize / 2;
      EXPECT_NEAR(moved, std::round(moved), 0.01F);
    }
  }
}

}  // namespace
}  // namespace Pellix
