/*
 * Runs the `VFXManager` of a started game with real assets, while a `ScriptedPlayer` lets time
 * pass. `Preload` blocks until the load is over, after which requests are served within the call.
 * The tests then look at the live count, the handles and the objects under "VFXPools".
 */
#include "presentation/vfx_manager.h"

#include <gtest/gtest.h>

#include "content/schema/actions_sheets.h"
#include "game/game_service.h"
#include "platform/animation/particle_system.h"
#include "platform/scenes/scene.h"
#include "testing/allocation_counter.h"
#include "testing/play/scripted_player.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

class VFXManagerTest : public testing::Test {
 protected:
  VFXManagerTest() { player_.WaitForStart(); }

  static VFXManager& Effects() { return *GameService::GetView().VFXManager; }

  bool Preload(std::string_view vfx_id) {
    // Empty until the callback has run, which tells a failed load from one that isn't over yet.
    std::optional<bool> is_loaded;
    Effects().PreloadVFX("", vfx_id, [&](bool result) { is_loaded = result; });
    player_.WaitFor("the preload", [&] { return is_loaded.has_value(); });
    return *is_loaded;
  }

  ScriptedPlayer player_{{.TakesPictures = false}};
};

TEST_F(VFXManagerTest, ShowsAnEffectOnceItIsLoadedAndReusesItWithoutAllocations) {
  Effects().ShowVFXAt("fx_footstep", {}, 1);
  ASSERT_TRUE(Preload("fx_footstep"));
  // The effect was requested before the preload, so its waiting callback ran first and its time
  // has only begun.
  EXPECT_EQ(Effects().GetLiveCount(), 1);
  player_.Pass(1.1);
  EXPECT_EQ(Effects().GetLiveCount(), 0);

  // The lowest of several counts, since unrelated code may allocate memory at that moment.
  int64_t least = 1;
  for (int i = 0; i < 3 && least > 0; i++) {
    const AllocationCounter allocations;
    Effects().ShowVFXAt("fx_footstep", {}, 1);
    // Read before time passes, so that just the call above is counted. One run without allocations
    // is enough and ends the loop.
    least = allocations.GetCount();
    player_.Pass(1.1);
  }
  EXPECT_EQ(least, 0);
}

TEST_F(VFXManagerTest, LimitsHowManyEffectsContentCanPreload) {
  player_.Allow("VfxPreloadCount of act_vfx_many in ActionVFX: 1000 is more than 100");
  TestWorld::AddRow("act_vfx_many", {{ActionVFXColumnId::VfxPreloadCount, 1000}});
  bool is_loaded = false;
  Effects().PreloadVFX("act_vfx_many", "fx_footstep", [&](bool) { is_loaded = true; });
  player_.WaitFor("the preload", [&] { return is_loaded; });
  // Nothing is lent, so the children are exactly the preloaded copies: 100 instead of 1000.
  EXPECT_EQ(Scene::Find("VFXPools")->GetChildCount(), 100);
}

TEST_F(VFXManagerTest, AnOldHandleCannotReturnAReusedEffect) {
  Preload("fx_footstep");
  VFXObject first, second;
  Effects().GetVFX("fx_footstep", [&](const VFXObject& vfx) { first = vfx; });
  Effects().ReturnVFX(first.VFXHandle, 0.5F);
  EXPECT_FALSE(first.VfxSceneObject->Get<ParticleSystem>()->IsEmissionEnabled());
  player_.Pass(0.6);

  Effects().GetVFX("fx_footstep", [&](const VFXObject& vfx) { second = vfx; });
  // The pool lends the instance that came back last, so this is the same object under a new
  // handle.
  ASSERT_EQ(second.VfxSceneObject, first.VfxSceneObject);
  EXPECT_TRUE(second.VfxSceneObject->Get<ParticleSystem>()->IsEmissionEnabled());
  Effects().ReturnVFX(first.VFXHandle, 0);
  EXPECT_EQ(Effects().GetLiveCount(), 1);

  // As when the model with the effect attached to it is destroyed.
  second.VfxSceneObject->Destroy();
  // The destroyed object must not go back to the pool, or the next request could get it.
  Effects().ReturnVFX(second.VFXHandle, 0);
  Effects().GetVFX("fx_footstep", [&](const VFXObject& vfx) { second = vfx; });
  EXPECT_TRUE(second.VfxSceneObject);
}

TEST_F(VFXManagerTest, ReturningALoadingEffectCancelsIt) {
  const int32_t first = Effects().ShowVFXAt("fx_footstep", Vector3());
  Effects().ShowVFXAt("fx_footstep", Vector3());
  // The removal time of 0.5 doesn't matter here: an effect that is still loading is cancelled at
  // once, so only the second one appears.
  Effects().ReturnVFX(first, 0.5F);
  ASSERT_TRUE(Preload("fx_footstep"));
  EXPECT_EQ(Effects().GetLiveCount(), 1);
}

TEST_F(VFXManagerTest, EveryPreloadOfAMissingEffectCallsBack) {
  player_.Allow("fx_nothing");
  EXPECT_FALSE(Preload("fx_nothing"));
  // The load has already failed by now, so this takes the other path, where `PreloadVFX` calls
  // back directly instead of waiting.
  EXPECT_FALSE(Preload("fx_nothing"));
  Effects().ShowVFXAt("fx_nothing", Vector3());
  EXPECT_EQ(Effects().GetLiveCount(), 0);
}

}  // namespace
}  // namespace Vantor
