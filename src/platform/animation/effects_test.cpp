/*
 * Tests particle systems and trails by counting what is alive after steps of known length, and by
 * collecting draw lists for cameras. Most expected counts follow from rate, burst and lifetime.
 * The drawing tests call `AddTo` themselves, through the `Drawable` base, so they need no rendered
 * frame.
 */
#include <gtest/gtest.h>

#include "platform/animation/particle_system.h"
#include "platform/animation/trail_renderer.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/draw_list.h"
#include "platform/rendering/reserved_trees.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/clock.h"
#include "testing/allocation_counter.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

TEST(ParticleSystem, PlaysFromTheStartWheneverItsObjectBecomesActive) {
  TestApplication application;
  const Ref<SceneObject> object = SceneObject::Create("sparks");
  const auto sparks = object->Add<ParticleSystem>();
  sparks->ParticlesPerSecond = 10;
  sparks->Burst = 5;
  sparks->Lifetime = {2, 2};
  application.Step(0.5);
  // The burst of 5, and 10 per second for half a second.
  EXPECT_EQ(sparks->GetParticleCount(), 10);
  Clock::SetTimeScale(0);
  application.Step(0.5);
  EXPECT_EQ(sparks->GetParticleCount(), 10);
  Clock::SetTimeScale(1);
  object->SetActive(false);
  EXPECT_EQ(sparks->GetParticleCount(), 0);
  object->SetActive(true);
  application.Step(0.1);
  // The burst comes again, with one more particle for 0.1 s.
  EXPECT_EQ(sparks->GetParticleCount(), 6);

  sparks->SetEmissionEnabled(false);
  application.Step(1);
  EXPECT_EQ(sparks->GetParticleCount(), 6) << "living ones go on";
  // The burst is now 2.1 s old, past its lifetime of 2 s.
  application.Step(1);
  EXPECT_EQ(sparks->GetParticleCount(), 0);
}

TEST(ParticleSystem, IsNotAdvancedTwiceInAFrame) {
  TestApplication application;
  const auto sparks = SceneObject::Create("sparks")->Add<ParticleSystem>();
  sparks->Loops = true;
  sparks->Lifetime = {9, 9};
  application.Step(0.5);
  EXPECT_EQ(sparks->GetParticleCount(), 5);
  // Stands in for the next frame's step: 0.2 s adds 2 particles, and the frame of 0.5 s after it
  // adds none. Counted twice, there would be 12.
  sparks->Advance(0.2F);
  application.Step(0.5);
  EXPECT_EQ(sparks->GetParticleCount(), 7);
  application.Step(0.1);
  EXPECT_EQ(sparks->GetParticleCount(), 8);
}

TEST(ParticleSystem, AllocatesNothingAfterWarmUp) {
  TestApplication application;
  const Ref<SceneObject> eye = SceneObject::Create("eye");
  eye->SetPosition({0, 0, -10});
  const auto camera = eye->Add<Camera>();
  const auto sparks = SceneObject::Create("sparks")->Add<ParticleSystem>();
  sparks->Loops = true;
  sparks->ParticlesPerSecond = 100;
  DrawList list;
  const auto step = [&] {
    sparks->Advance(0.02F);
    list.Begin(*camera);
    static_cast<Drawable&>(*sparks).AddTo(list);
    // The particles share one entry in the list, however many there are.
    EXPECT_LE(list.Sort().size(), 1U);
  };
  // Four seconds, enough for the number of particles to level off and the buffers to reach their
  // final size. The counter starts after this.
  for (int i = 0; i < 200; i++) step();
  const AllocationCounter counter;
  for (int i = 0; i < 100; i++) step();
  EXPECT_EQ(counter.GetCount(), 0);
  EXPECT_EQ(sparks->GetParticleCount(), 100);
}

TEST(ParticleSystem, HasAtMost10000ParticlesAndIsOnlyDrawnByItsScreensCamera) {
  TestApplication application;
  const Ref<SceneObject> screen = SceneObject::Create("screen");
  screen->SetPosition({0, 0, 5});
  const auto sparks = screen->AddChild("sparks")->Add<ParticleSystem>();
  // Asks for far more than the limit, which holds even if `MostParticles` is higher.
  sparks->Burst = sparks->MostParticles = std::numeric_limits<int32_t>::max();
  application.Step(0.1);
  EXPECT_EQ(sparks->GetParticleCount(), 10000);

  const auto own = SceneObject::Create("own")->Add<Camera>();
  const auto other = SceneObject::Create("other")->Add<Camera>();
  // Reserves the whole tree, so it covers the sparks below the screen. Both cameras stand at the
  // same place, so nothing but the reservation tells them apart.
  ReservedTrees::Reserve(*screen, own);
  for (const Ref<Camera>& camera : {own, other}) {
    DrawList list;
    list.Begin(*camera);
    static_cast<Drawable&>(*sparks).AddTo(list);
    EXPECT_EQ(list.Sort().size(), camera == own ? 1U : 0U);
  }
  ReservedTrees::Release(*screen);
}

TEST(TrailRenderer, ForgetsItsPointsWhenItsObjectIsDeactivated) {
  TestApplication application;
  const Ref<SceneObject> object = SceneObject::Create("arrow");
  const auto trail = object->Add<TrailRenderer>();
  trail->SetTime(0.35F);
  for (int i = 0; i < 10; i++) {
    object->SetPosition({static_cast<float>(i), 0, 0});
    application.Step(0.1);
  }
  // The points of the last four frames, 0 to 0.3 s old, are within the 0.35 s.
  EXPECT_EQ(trail->GetPointCount(), 4);
  object->SetActive(false);
  object->SetPosition({100, 0, 0});
  object->SetActive(true);
  application.Step(0.1);
  // Just the new position. An old point would draw a streak across the jump from 9 to 100.
  EXPECT_EQ(trail->GetPointCount(), 1);
}

}  // namespace
}  // namespace Pellix
