/*
 * Tests the spring by itself, then the battle camera and the wipes through the real
 * `CameraManager` inside a simulated game. The fixture installs the sample content, `Follow` puts
 * the camera behind a player, and `Run` plays frames until the expected state should be reached.
 * Most checks compare positions or angles and not internal state, so they hold for any way of
 * steering the camera that gives the same picture.
 */
#include <gtest/gtest.h>

#include "camera_input/camera_manager.h"
#include "content/schema/game_schema.h"
#include "core/utils/math_utils.h"
#include "game/game_service.h"
#include "testing/sample_files.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

TEST(DampedSpring, ComesToRestOnItsAnchorAtAnyStiffness) {
  // `Immediate` is the end of the range because it has no spring.
  for (int method = 0; method < static_cast<int>(EasingMethod::Immediate); method++) {
    SCOPED_TRACE(method);
    DampedSpring spring;
    spring.GoTo({10, 0, 0}, static_cast<EasingMethod>(method));
    // The limit of 1000 steps, or 50 seconds, keeps a spring that never settles from hanging the
    // test.
    for (int step = 0; step < 1000 && spring.IsMoving(); step++) {
      spring.Move(0.05F);
      // Allows an overshoot of 5 percent of the way from 0 to 10. The exact comparison after the
      // loop works because a resting spring is set onto its anchor.
      ASSERT_LT(spring.GetPosition().X, 10.5F);
    }
    EXPECT_FALSE(spring.IsMoving());
    EXPECT_EQ(spring.GetPosition().X, 10);
  }
}

class CamerasTest : public testing::Test {
 protected:
  // The members are initialized before this body runs, so the cameras already exist when the
  // content is installed.
  CamerasTest() {
    Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
    ApplySamplePatches(Service::GetContentDatabase());
  }

  /// Follows a player at `player_`, who looks toward `far_end`.
  void Follow(const Vector3& far_end, std::vector<Vector3> boundary = {}) {
    camera_.SetControlPoints({{}, far_end}, std::move(boundary));
    camera_.IsModeEnabled = true;
    Run(0.5F);
  }

  void Run(float seconds) {
    // One pass is one frame of 0.02 seconds, so `Run(0.02F)` plays a single frame. The camera gets
    // the player's position before each step of the framework.
    for (float time = 0; time < seconds; time += 0.02F) {
      camera_.UpdatePosition(player_);
      framework_.Step(0.02);
    }
  }

  float GetHeading() const {
    return MathUtils::CalculateAngleFacingUsingDirection(camera_.GetCamTransform()->GetForward());
  }
  float GetAngleTo(const Vector3& point) const {
    // Measured from the camera and not from the player, so 0 means that the point is in the middle
    // of the view.
    return AngleBetween(camera_.GetCamTransform()->GetForward(), point - camera_.GetPosition());
  }

  TestFramework framework_;
  CameraManager& cameras_ = *GameService::Get().CameraManager;
  MainCamera& camera_ = cameras_.MainWorldCamera;
  Vector3 player_;
};

TEST_F(CamerasTest, TheCameraStandsBehindTheRightShoulderAndWithinTheBoundary) {
  Follow({0, 0, 40});
  EXPECT_GT(camera_.GetPosition().X, 0.3F);
  EXPECT_LT(camera_.GetPosition().Z, -2);

  // Without a boundary the camera stood beyond z = -2. The near edge at z = -1 must now hold it
  // exactly there.
  Follow({0, 0, 40}, {{-9, 0, -1}, {9, 0, -1}, {9, 0, 50}, {-9, 0, 50}});
  EXPECT_NEAR(camera_.GetPosition().Z, -1, 0.001F);
}

TEST_F(CamerasTest, LookingUpMovesTheCameraNearerRatherThanBelowTheGround) {
  player_ = {0, 5, 0};
  Follow({0, 5, 40});
  // An offset of 5000 is far past the limits of the view, so the camera looks up as steeply as it
  // can, straight ahead and to both sides.
  for (const float aside : {-5000.F, 0.F, 5000.F}) {
    SCOPED_TRACE(aside);
    camera_.SetArenaLookCenter();
    camera_.SetArenaLookOffset({aside, 5000});
    camera_.ZoomIn(40, {1, 2, 0.8F});
    Run(2);
    const Vector3 near_eye = camera_.GetPosition();
    // Only the first value differs from the zoom before, 9 instead of 1. The camera must end 0.3
    // above the player's height of 5, and the earlier position must still lie on its line of
    // sight.
    camera_.ZoomIn(40, {9, 2, 0.8F});
    Run(2);
    EXPECT_NEAR(camera_.GetPosition().Y, 5.3F, 0.001F);
    EXPECT_LT(GetAngleTo(near_eye), 0.1F) << "the reticle has left its line";
  }
}

TEST_F(CamerasTest, ADragBackFromTheLimitTurnsTheViewAtOnce) {
  Follow({0, 0, 40});
  const float straight = GetHeading();
  // Gives the heading relative to the start of the drag, one frame after the finger has moved to
  // `x`.
  const auto drag_to = [&](float x) {
    camera_.SetArenaLookOffset({x, 0});
    Run(0.02F);
    return GetHeading() - straight;
  };
  camera_.SetArenaLookCenter();
  // At these settings 10 pixels turn the view by one degree. The 100 pixels back from 5000 to 4900
  // must therefore turn it by 10 degrees, with nothing of the excess drag left to undo first.
  EXPECT_NEAR(drag_to(100), 10, 0.1F);
  const float limit = camera_.GetMaxHorizontalFieldOfRotation() / 2;
  EXPECT_NEAR(drag_to(5000), limit, 0.1F);
  EXPECT_NEAR(drag_to(4900), limit - 10, 0.1F);
}

TEST_F(CamerasTest, ADragContinuesFromTheDirectionOfAForcedOrAssistedLook) {
  // The four directions cover headings all around the circle, where an error in wrapping angles
  // would show.
  for (const Vector3& far_end : {Vector3{0, 0, 40}, {0, 0, -40}, {40, 0, 0}, {-40, 0, 0}}) {
    for (const float turn : {-10.0F, 10.0F}) {
      for (const bool is_forced : {false, true}) {
        SCOPED_TRACE(testing::Message() << far_end.X << " " << far_end.Z << " " << turn);
        Follow(far_end);
        // The far end turned by 10 degrees to one side and raised by 5, so that the camera has to
        // turn both sideways and up.
        const Vector3 target =
            Quaternion::FromAxis(turn, Vector3::Up()) * far_end + Vector3{0, 5, 0};
        if (is_forced) {
          camera_.ForcePoi(target, 0.5F);
        } else {
          camera_.ZoomIn(40, {2, 2, 0.8F}, target);
        }
        Run(2);
        const float missed_by = GetAngleTo(target);
        // A forced look must hit the target, while aim assist may leave up to 4.5 of the 10
        // degrees.
        EXPECT_LT(missed_by, is_forced ? 0.1F : 4.5F);

        camera_.SetArenaLookCenter();
        // A drag of one pixel is worth about 0.1 degrees, so the angle to the target may hardly
        // change. A jump back to the direction before the look would exceed the tolerance of 0.2.
        camera_.SetArenaLookOffset({1, 0});
        Run(0.02F);
        EXPECT_NEAR(GetAngleTo(target), missed_by, 0.2F);
      }
    }
  }
}

TEST_F(CamerasTest, AfterAScriptedTourTheCameraReturnsToItsPlace) {
  Follow({0, 0, 40});
  const Vector3 own_place = camera_.GetPosition();
  const Vector3 eyes[] = {{0, 5, 0}, {5, 5, 5}, {0, 5, 10}};
  const Vector3 sights[] = {{0, 0, 10}, {0, 0, 20}, {0, 0, 30}};
  camera_.TakeControl();
  // The eye's path is two straight lines of about 7.07 each. At speed 10 that takes about 1.4
  // seconds, well within the 3 seconds below.
  camera_.Tour(eyes, sights, EasingMethod::Plaid, 10);
  // A zoom must be refused while the script has control.
  EXPECT_FALSE(camera_.ZoomIn(30, {}));
  Run(3);
  EXPECT_EQ(camera_.GetPosition(), eyes[2]);

  camera_.TakeControl();
  camera_.GiveControl();
  Run(3);
  EXPECT_EQ(camera_.GetPosition(), own_place);
  EXPECT_TRUE(framework_.GetErrors().empty());
}

TEST_F(CamerasTest, ANewWipeReplacesTheRunningWipeAndEnablesItsOwnCameras) {
  // Records the order of the callbacks: the wipe's name followed by `<` for its start or `>` for
  // its completion.
  std::string calls;
  const auto start = [&](char name, float time) {
    cameras_.WipeCamera.StartLinearWipe({.From = cameras_.GetLoadCameras(),
                                         .To = cameras_.GetToBattleCameras(),
                                         .Time = time,
                                         .OnStart =
                                             [&calls, name] {
                                               calls += {name, '<'};
                                             },
                                         .OnComplete =
                                             [&calls, name] {
                                               calls += {name, '>'};
                                             }},
                                        90);
  };
  start('a', 1);
  Run(0.5F);
  // Halfway through the first wipe both sides are drawn, the new one into a texture.
  EXPECT_TRUE(cameras_.LoadUICamera.IsEnabled() && camera_.GetCam()->GetTargetTexture());
  start('b', 0);
  Run(0.03F);
  // The replaced wipe never reports its completion, and the second one, with a time of 0, starts
  // and completes within two frames.
  EXPECT_EQ(calls, "a<b<b>");
  EXPECT_TRUE(camera_.IsEnabled() && !camera_.GetCam()->GetTargetTexture());
  EXPECT_FALSE(cameras_.LoadUICamera.IsEnabled() || cameras_.WipeCamera.IsEnabled());
}

TEST_F(CamerasTest, TakingControlOfTheCameraEndsAForcedLookAndDelaysNewOnes) {
  Follow({0, 0, 40});
  const Vector3 target = {10, 2, 30};
  camera_.ForcePoi(target, 2);
  Run(0.2F);
  camera_.TakeControl();
  camera_.SetCameraEye({0, 20, 0}, EasingMethod::Immediate);
  // The first pass checks that the forced look from before has ended, the second that the one
  // requested meanwhile has not moved the camera. That request must take effect only after
  // `GiveControl`.
  for (int look = 0; look < 2; look++) {
    Run(0.2F);
    EXPECT_NEAR(camera_.GetPosition().Y, 20, 0.001F);
    camera_.ForcePoi(target, 0.5F);
  }
  camera_.GiveControl();
  Run(3);
  EXPECT_LT(GetAngleTo(target), 0.1F);
}

}  // namespace
}  // namespace Vantor
