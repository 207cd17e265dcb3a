/*
 * Checks in small simulated battles which limbs can be hit and where the aim assist is, depending
 * on cover, speed and missing content. The tests set up fighters, advance the world so that
 * posture and targets are updated, and then read the components or cast rays at the colliders.
 */
#include <gtest/gtest.h>

#include "camera_input/camera_layer.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/aim_assist_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/weapons/target_sim_component.h"
#include "content/schema/characters_sheets.h"
#include "entities/asset_components.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "platform/shapes/shapes.h"
#include "teams/character_utils.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

// Follows one hider through standing, crouching in cover, standing up to aim, death and revival.
// The seeker's target and the height of the aim assist must change along with him.
TEST(Limbs, CannotBeHitInCoverUntilTheCharacterStandsUpToAim) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  world.SetNetwork(
      {{"end", NodePointType::Endpoint, {}}, {"cover", NodePointType::CoverCrouching, {}}},
      {{"end", NodeLinkType::Spot, "cover"}});
  Entity& hider = world.AddFighter("charTollClerk", 'b', {});
  Entity& seeker = world.AddFighter("charRook", 'a', {0, 0, 10});
  const auto& aim = *seeker.Get<TargetSimComponent>();
  world.Aim(seeker, hider, LimbId::Head);

  EntityAsset model;
  model.Object = SceneObject::Create("Model");
  hider.Attach<PrimaryAssetComponent>().SetAsset(std::move(model));
  CharacterUtils::SetUpCharacterAimAssist(hider);
  // Returns the height of the aim assist object that a ray meets, or 0 if it meets none. The ray
  // starts between the fighters at height 1 and runs toward the hider, away from the seeker.
  const auto find_assist = [] {
    RayHit hit;
    Shapes::CastNearest({0, 1, 5}, -Vector3::Forward(), 10,
                        CameraLayer::ToMask(CameraLayer::AIMASSIST), hit);
    return hit.Collider ? hit.Collider->GetObject()->GetPosition().Y : 0;
  };
  EXPECT_FLOAT_EQ(find_assist(), 1.5F);

  // The network's only spot is a crouching cover. Once the hider has taken it, the seeker loses
  // its target and the aim assist sinks from 1.5 to 1.
  NodeMovementSystem::AttachToNetwork(hider);
  world.Step(5);
  EXPECT_EQ(aim.GetTarget(), nullptr);
  EXPECT_FLOAT_EQ(find_assist(), 1);

  // The seeker isn't told to aim again, so this also checks that it finds the head by itself once
  // the head is exposed.
  hider.Get<StanceSimComponent>()->TransitionToReady();
  world.Step();
  EXPECT_TRUE(aim.IsAimingAtHeadOf(hider));
  EXPECT_FLOAT_EQ(find_assist(), 1.5F);

  hider.Get<HealthSimComponent>()->SetPercentHealth(0);
  world.Step();
  EXPECT_EQ(find_assist(), 0) << "nobody needs to aim at the dead";
  hider.Get<HealthSimComponent>()->SetPercentHealth(1);
  world.Step();
  EXPECT_FLOAT_EQ(find_assist(), 1.5F) << "he has got up again";
}

TEST(Limbs, ARunningHumanoidCanBeHitAtItsBodyButNotAtItsHead) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  // The two speeds lie on either side of FAST_MOVING_SPEED, and 2.0 itself must already count as
  // fast.
  for (const auto& [speed, is_fast] : {std::pair(1.99F, false), std::pair(2.0F, true)}) {
    // The runners are 50 units apart, so the second ray can't hit the first runner, who is still
    // in the world.
    const float lane = is_fast ? 50 : 0;
    Entity& runner = world.AddFighter("charTollClerk", 'b', {lane, 0, 0});
    runner.Get<MovementSimComponent>()->SetBaseSpeed(speed);
    runner.Get<MovementSimComponent>()->StartMovingTo({lane, 0, 0}, {lane, 0, 20});
    world.Step();

    const auto& limbs = *runner.Get<CharacterLimbSimComponent>();
    // The upper core limb is normally the head. It falls back to the body while the head can't be
    // hit.
    EXPECT_EQ(limbs.GetUpperCoreLimb(), is_fast ? limbs.GetBody() : limbs.GetHead());
    // The fast scale of 1.5 turns the radius of 0.275 into 0.4125, which is more than the ray's
    // offset of 0.35.
    RayHit hit;
    // This ray passes 0.35 beside the body's centre. The body's radius is 0.275, so the ray only
    // hits if fast movement has widened the collider.
    EXPECT_EQ(Shapes::CastNearest({lane + 0.35F, 1, -5}, Vector3::Forward(), 10, ~0U, hit),
              is_fast);
  }
}

TEST(Limbs, CharactersWithoutCollidersUseThoseOfADefaultCharacter) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  // Points the character to an asset for which no colliders exist, which forces the fallback. This
  // must happen before the fighter is added, because its limbs are created from this row.
  TestWorld::AddRow("charRook", {{CharactersColumnId::AssetName, std::string("ghost")}});
  EXPECT_NE(world.AddFighter("charRook", 'a', {}).Get<CharacterLimbSimComponent>()->GetHead(),
            nullptr);
  // This is an assertion because the next check reads the first element and needs the list not to
  // be empty.
  ASSERT_EQ(world.GetErrors().size(), 1);
  EXPECT_NE(world.GetErrors()[0].find("Missing collider info charRook (asset ghost)"),
            std::string::npos);
}

}  // namespace
}  // namespace Vantor
