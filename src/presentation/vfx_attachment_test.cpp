/*
 * Attaches effects to an entity through the static calls of `VFXAttachmentSystem` and checks where
 * they hang and when they come back. The fixture puts a `TestVFXManager` into the game view's
 * slot, so each request and return ends up in its `Effects` and `Returned`. Tests move view time
 * by hand through the view timers, and clear `Returned` between steps to see just what the next
 * step gives back.
 */
#include "presentation/vfx_attachment.h"

#include <gtest/gtest.h>

#include <deque>

#include "core/host/view.h"
#include "core/time/timer_manager.h"
#include "entities/asset_components.h"
#include "entities/characters/model_locator_component.h"
#include "game/game_service.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Creates an object for each requested effect, and records returned effects.
class TestVFXManager final : public VFXManager {
 public:
  // The handle is the effect's index in `Effects`, so the first is 0 and `ReturnVFX` can look up
  // its name. `on_ready` runs before this returns, unless a test has cleared `IsReady`; then the
  // test calls `Waiting` itself.
  int32_t GetVFX(std::string_view vfx_id, std::function<void(const VFXObject&)> on_ready) override {
    Effects.push_back({SceneObject::Create(vfx_id), static_cast<int32_t>(Effects.size())});
    if (IsReady) {
      on_ready(Effects.back());
    } else {
      Waiting = std::move(on_ready);
    }
    return Effects.back().VFXHandle;
  }
  // Doesn't check whether the effect came back before, so a second return would show up as another
  // entry.
  void ReturnVFX(int32_t handle, float removal_time) override {
    Returned += Format("{0}:{1} ", Effects[handle].VfxSceneObject->GetName(), removal_time);
  }

  bool IsReady = true;
  std::function<void(const VFXObject&)> Waiting;
  std::deque<VFXObject> Effects;
  std::string Returned;
};

class VFXAttachmentTest : public testing::Test {
 protected:
  VFXAttachmentTest() { manager_ = &GameService::GetView().VFXManager.Create<TestVFXManager>(); }

  void Attach(const std::string& vfx, const std::string& key, bool remains_on_death = true) {
    VFXAttachmentSystem::AttachVFX(vfx, entity_, {.Key = key, .RemainsOnDeath = remains_on_death});
  }

  TestWorld world_;
  // Initialized from `world_`, which must therefore be declared first.
  Entity& entity_ = world_.AddBody({});
  TestVFXManager* manager_;
};

TEST_F(VFXAttachmentTest, AttachesEffectsToTheLocatorsOfTheModel) {
  const Ref<SceneObject> model = SceneObject::Create("model");
  const Ref<SceneObject> hand = SceneObject::Create("locator_hand");
  hand->SetParent(model);
  EntityAsset asset;
  asset.Object = model;
  entity_.Attach<PrimaryAssetComponent>().SetAsset(std::move(asset));
  entity_.Attach<ModelLocatorComponent>().UpdateLocators(model);
  VFXAttachmentSystem::AttachVFX("fire", entity_, {.Locator = "hand", .Key = "a"});
  // No locator matches "tail", so the smoke has to end up on the model itself.
  VFXAttachmentSystem::AttachVFX("smoke", entity_, {.Locator = "tail", .Key = "b"});
  EXPECT_EQ(manager_->Effects[0].VfxSceneObject->GetParent(), hand);
  EXPECT_EQ(manager_->Effects[1].VfxSceneObject->GetParent(), model);
}

TEST_F(VFXAttachmentTest, HoldsOnlyOneEffectPerKey) {
  Attach("fire", "a");
  Attach("smoke", "a");
  // The second effect was already lent when its key turned out to be taken, so it has to go back
  // at once.
  EXPECT_EQ(manager_->Returned, "smoke:0 ");
  auto& attachments = *entity_.Get<VFXAttachmentComponent>();
  EXPECT_EQ(attachments.DetachVFX("a")->VFXHandle, 0);
  EXPECT_FALSE(attachments.DetachVFX("a"));
  EXPECT_EQ(manager_->Returned, "smoke:0 ") << "the caller has it";
}

TEST_F(VFXAttachmentTest, ReturnsEffectsToTheirManagerWhenTheCharacterDiesOrIsDestroyed) {
  Attach("fire", "a");
  Attach("smoke", "b", false);
  Attach("spark", "c");
  VFXAttachmentSystem::AttachTimeVFX("halo", entity_, "", -1);
  // The removal time of 1 is shorter than the detach time of 2, so 2 is used and an error is
  // logged. From here on the spark is a timed effect, which the death below must not return.
  VFXAttachmentSystem::DetachVFX(entity_, "c", 2, 1);
  EXPECT_EQ(manager_->Returned, "spark:2 ");
  EXPECT_EQ(world_.GetErrors(),
            std::vector<std::string>{"Removal Time cannot be smaller than Detach Time for key:c "
                                     "detach:2 removal:1"});
  manager_->Returned.clear();
  SendSimEvent(EventId::CharacterDeathTriggered, entity_);
  EXPECT_EQ(manager_->Returned, "smoke:0 ");
  manager_->Returned.clear();
  world_.Destroy(entity_);
  // Effects with a key come first, then the timed ones in the order in which they became timed.
  EXPECT_EQ(manager_->Returned, "fire:0 halo:0 spark:0 ");
  // The spark's 2 seconds end within these 5. Its timer must not return it a second time.
  Service::GetView().GetViewTimers().OnViewFrameTime(5);
  EXPECT_EQ(manager_->Returned, "fire:0 halo:0 spark:0 ");
}

TEST_F(VFXAttachmentTest, ReturnsTimedEffectsToTheirManagerWhenTheirTimeIsOver) {
  VFXAttachmentSystem::AttachTimeVFX("halo", entity_, "", 1);
  Service::GetView().GetViewTimers().OnViewFrameTime(0.9F);
  EXPECT_EQ(manager_->Returned, "");
  // 0.9 + 0.2 = 1.1 seconds have passed, which is more than the effect's 1.
  Service::GetView().GetViewTimers().OnViewFrameTime(0.2F);
  EXPECT_EQ(manager_->Returned, "halo:0 ");
}

TEST_F(VFXAttachmentTest, ALateEffectIsNotAttachedToAReusedEntity) {
  manager_->IsReady = false;
  Attach("fire", "a");
  world_.Destroy(entity_);
  const Entity& stranger = world_.AddBody({});
  // The test means something only if the new entity has the same address as the destroyed one, so
  // that a plain pointer couldn't tell them apart.
  ASSERT_EQ(&stranger, &entity_);
  manager_->Waiting(manager_->Effects[0]);
  EXPECT_FALSE(stranger.Has<VFXAttachmentComponent>());
  EXPECT_EQ(manager_->Returned, "fire:0 ");
}

}  // namespace
}  // namespace Vantor
