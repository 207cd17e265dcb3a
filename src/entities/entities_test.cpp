/*
 * Tests the life of entities from creation to reuse: components, events, systems and models. The
 * fixture creates and destroys entities through the asset manager, which hands out the same
 * objects again, so several tests destroy one entity, create the next and check that nothing of
 * the old one is left. `Falling` runs code in the middle of a detachment, and `TestSystem` runs
 * code in the middle of a step, so that entities change at awkward moments. Loads finish in a
 * later step, so those tests step the framework until a callback comes.
 */
#include <gtest/gtest.h>

#include "core/host/service.h"
#include "entities/asset_components.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_ref.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "platform/animation/animator.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "teams/cleanup.h"
#include "testing/error_of.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

/// A component for tests. Uses the gravity family, since tests can't add a family.
class Falling final : public CustomComponent<GravitySimComponent> {
 public:
  std::function<void(Entity&)> OnEnd;

 private:
  void OnDetached(Entity& entity) override {
    if (OnEnd) OnEnd(entity);
  }
};

class Entities : public testing::Test {
 protected:
  Entity& Create() { return Service::GetAssetManager().CreateEntity(); }
  void Destroy(Entity& entity) { Service::GetAssetManager().DestroyEntity(entity); }

  // Made anew for each test, so each test's entities get the ids 0, 1, 2 and so on.
  TestFramework framework_;
};

TEST_F(Entities, AreReusedWithNewInstanceIds) {
  Entity& a = Create();
  Create();
  EntityHandle handle(&a);
  EXPECT_EQ(handle.Get(), &a);
  Destroy(a);
  EXPECT_FALSE(handle);
  EXPECT_EQ(ErrorOf([&] { Destroy(a); }), "Cannot return object to pool repeatedly");

  Entity& again = Create();
  EXPECT_EQ(&again, &a);
  EXPECT_EQ(again.GetId(), 0);
  // This is the third creation. The id 0 belongs to the object and stays the same; the instance id
  // tells the two lives apart, so the old handle stays empty.
  EXPECT_EQ(again.GetInstanceId(), InstanceId{3});
  EXPECT_FALSE(handle);
  EXPECT_EQ(Create().GetId(), 2);
}

TEST_F(Entities, CanHaveOnlyOneComponentOfAFamily) {
  Entity& entity = Create();
  auto& falling = entity.Attach<Falling>();
  // `Falling` takes the slot of `GravitySimComponent`, so the two exclude each other.
  EXPECT_EQ(ErrorOf([&] { entity.Attach<GravitySimComponent>(); }),
            "Cannot multi attach GravitySimComponent to entity 0");
  EXPECT_EQ(entity.Get<Falling>(), &falling);
  EXPECT_EQ(falling.GetAttachedEntity(), &entity);
  EXPECT_FALSE(entity.Detach<LevitationSimComponent>());

  bool was_attached = false;
  // The slot is emptied only after `OnDetached` has run.
  falling.OnEnd = [&](Entity& owner) { was_attached = owner.Has<Falling>(); };
  EXPECT_TRUE(entity.Detach<Falling>());
  EXPECT_TRUE(was_attached);
  EXPECT_FALSE(entity.Has<Falling>());
  EXPECT_TRUE(falling.IsInPool());
}

TEST_F(Entities, CanBeReusedAfterAComponentHasThrown) {
  Entity& entity = Create();
  entity.Attach<Falling>().OnEnd = [](Entity&) { throw Exception("stuck"); };
  Destroy(entity);
  EXPECT_EQ(framework_.GetErrors(), std::vector<std::string>{"Pellix.Platform.Exception: stuck"});
  EXPECT_EQ(&Create(), &entity);
  // `DetachComponent` logs the exception and keeps the component out of the pool, so this is
  // another one, without the old `OnEnd`.
  EXPECT_FALSE(entity.Attach<Falling>().OnEnd);
}

TEST_F(Entities, AreNotReusedWhileBeingDestroyed) {
  Entity& entity = Create();
  Entity* next = nullptr;
  // Runs while `entity` is being destroyed, when its object must not be handed out yet.
  entity.Attach<Falling>().OnEnd = [&](Entity&) { next = &Create(); };
  Destroy(entity);
  EXPECT_NE(next, &entity);
  EXPECT_EQ(&Create(), &entity);
}

TEST_F(Entities, ObserversOnlyReceiveEventsOfTheirSimulation) {
  int heard = 0;
  EventObservers events;
  const auto send = [](bool in_server) {
    const SimScope scope(in_server);
    SendSimEvent(EventId::EntityReady);
  };
  {
    // An observer belongs to the simulation that is current when it is registered.
    const SimScope server(true);
    events.OnSim(EventId::EntityReady, [&] { heard++; });
  }
  send(false);
  EXPECT_EQ(heard, 0);
  send(true);
  EXPECT_EQ(heard, 1);
  events.Clear();
  send(true);
  EXPECT_EQ(heard, 1);
}

/// Records the ids of the entities that it steps.
class TestSystem final : public SimSystem {
 public:
  explicit TestSystem(SystemId id = SystemId::MovementSim) : SimSystem(id) {}

  std::function<void(Entity&)> OnStep;
  std::string Steps;

 private:
  void OnSystemSimTime(uint32_t, Entity& entity) override {
    // Recorded before `OnStep`, so an entity that throws or removes itself still appears.
    Steps += std::to_string(entity.GetId());
    if (OnStep) OnStep(entity);
  }
};

TEST_F(Entities, CanBeAddedAndRemovedWhileASystemStepsThem) {
  Entity* entities[] = {&Create(), &Create(), &Create(), &Create()};
  struct Case {
    const char* Name;
    std::function<void(TestSystem&)> AtSecond;
    const char* Steps;
  };
  // `Steps` holds the ids of one step, a space, and those of the next. Entity 1 acts in the first
  // step. If it removes 0, then 2 must not be skipped: "012 12". If it removes 2, that one is
  // already left out: "01 01". If it adds 3, that one waits for the next step: "012 0123". An
  // exception costs neither 1 nor 2 its turn.
  const Case cases[] = {
      {"removes itself", [&](TestSystem& s) { s.RemoveEntity(*entities[1]); }, "012 02"},
      {"removes the one before", [&](TestSystem& s) { s.RemoveEntity(*entities[0]); }, "012 12"},
      {"removes the one after", [&](TestSystem& s) { s.RemoveEntity(*entities[2]); }, "01 01"},
      {"throws", [&](TestSystem&) { throw Exception("broken"); }, "012 012"},
      {"adds one", [&](TestSystem& s) { s.AddEntity(*entities[3]); }, "012 0123"},
      {"adds and removes one",
       [&](TestSystem& s) { s.AddEntity(*entities[3]), s.RemoveEntity(*entities[3]); }, "012 012"},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    TestSystem system;
    for (int i = 0; i < 3; i++) system.AddEntity(*entities[i]);
    system.OnStep = [&](Entity& entity) {
      if (&entity == entities[1]) test.AtSecond(system);
    };
    system.OnSimTime(50);
    system.OnStep = {};
    system.Steps += ' ';
    system.OnSimTime(50);
    EXPECT_EQ(system.Steps, test.Steps);
  }
}

TEST_F(Entities, AreRemovedFromSystemsOnceDestroyed) {
  TestSystem system;
  Entity& entity = Create();
  system.AddEntity(entity);
  EXPECT_EQ(ErrorOf([&] { system.AddEntity(entity); }),
            "Cannot add duplicate entity 0 to system TestSystem");
  Destroy(entity);
  Entity& stranger = Create();  // Reuses the same object.
  system.OnSimTime(50);
  // The stranger was not added yet, so it must not be stepped in place of the entity whose object
  // it shares.
  EXPECT_EQ(system.Steps, "");
  EXPECT_EQ(framework_.GetErrors().size(), 1U);

  system.AddEntity(stranger);
  Destroy(stranger);
  // Uses the same object a third time; the stale entry must not count as a duplicate.
  system.AddEntity(Create());
  system.OnSimTime(50);
  EXPECT_EQ(system.Steps, "0");
}

TEST_F(Entities, SystemsAreFoundByTheirIds) {
  auto& systems = Service::GetSim().GetSimSystems();
  TestSystem first;
  TestSystem second;
  systems.AddSimSystem(first);
  // Adding the same system again is allowed; only another one with its id is refused.
  systems.AddSimSystem(first);
  EXPECT_EQ(ErrorOf([&] { systems.AddSimSystem(second); }), "TestSystem id (19) must be unique");
  EXPECT_EQ(systems.GetSimSystem(SystemId::MovementSim), &first);
  systems.RemoveSimSystem(second);
  systems.RemoveSimSystem(first);
  EXPECT_EQ(systems.GetSimSystem(SystemId::MovementSim), nullptr);
}

TEST_F(Entities, ShowAPlaceholderIfTheirModelCannotBeLoaded) {
  Entity& entity = Create();
  auto& assets = Service::GetAssetManager();
  int completed = 0;
  assets.LoadAndInstantiatePrimaryAsset(entity, "Rook", [&](bool is_loaded, Entity& owner) {
    EXPECT_FALSE(is_loaded);
    EXPECT_EQ(&owner, &entity);
    completed++;
  });
  assets.LoadAndInstantiateSecondaryAsset(entity, "hat", "Hat");
  EXPECT_TRUE(framework_.StepUntil([&] { return completed == 1; }));
  const Ref<SceneObject> object = entity.Get<PrimaryAssetComponent>()->GetObject();
  // The failed load still gives the entity an object, named after the asset.
  EXPECT_EQ(object->GetName(), "Failed to load Rook");
  EXPECT_EQ(object->Get<EntityRef>()->GetEntity(), &entity);

  EntityAssetManager::DestroyAndUnloadSecondaryAsset(entity, "hat");
  // The hat was the only secondary asset, so the component goes with it.
  EXPECT_FALSE(entity.Has<SecondaryAssetsComponent>());
  Destroy(entity);
  EXPECT_FALSE(object);
}

TEST_F(Entities, ShowAnimatedModels) {
  // A file of the sample game.
  const std::string bundle = "characters.hd.assetbundle";
  Files::CreateFolder(Folders::GetShipped());
  Files::WriteAll(
      Folders::GetShipped() + "/" + bundle,
      Files::ReadAll(GetSampleContent() + "/content/assets/assetbundles/android/" + bundle));
  auto& assets = Service::GetAssetManager();
  assets.AddToManifest("charRook", bundle, WebAssetType::BundledObject,
                       WebAssetLocation::StreamingAssets);
  Entity& entity = Create();
  bool is_done = false;
  assets.LoadAndInstantiatePrimaryAsset(entity, "charRook", [&](bool is_loaded, Entity&) {
    EXPECT_TRUE(is_loaded);
    is_done = true;
  });
  ASSERT_TRUE(framework_.StepUntil([&] { return is_done; }));

  const Ref<SceneObject> rook = entity.Get<PrimaryAssetComponent>()->GetObject();
  EXPECT_EQ(rook->GetName(), "charRook");
  const Ref<SceneObject> foot = rook->FindBelow("foot_left");
  // Copied before the animation runs, to measure how far the foot moves.
  const Vector3 standing = foot->GetPosition();
  EXPECT_GT(rook->FindBelow("locator_muzzle")->GetPosition().X, 0.1F)
      << "the right hand holds the gun";
  rook->Get<Animator>()->SetInteger("Motivation", 2);
  for (int i = 0; i < 10; i++) framework_.Step(0.1);
  EXPECT_GT(Length(foot->GetPosition() - standing), 0.1F) << "it runs";
  Destroy(entity);
  EXPECT_FALSE(rook);
}

TEST_F(Entities, CancelTheirLoadsWhenDestroyed) {
  Entity& entity = Create();
  Service::GetAssetManager().LoadAndInstantiatePrimaryAsset(
      entity, "Rook", [](bool, Entity&) { ADD_FAILURE() << "nobody is there any more"; });
  Destroy(entity);
  // Reuses the object, and gives a late load a component at which it could wrongly arrive.
  Create().Attach<PrimaryAssetComponent>();
  for (int i = 0; i < 5; i++) framework_.Step(0.05);
}

TEST_F(Entities, RefuseAComponentThatIsAttachedElsewhere) {
  Entity& entity = Create();
  Entity& other = Create();
  // Not from a pool: the entity would keep pointing to `first` if it weren't detached before the
  // test ends.
  Falling first, second;
  entity.Attach(first);
  EXPECT_EQ(ErrorOf([&] { entity.Attach(second); }),
            "Cannot attach more than one Falling to entity 0");
  // The slot of `other` is free, so the refusal comes from `first` being attached already.
  EXPECT_EQ(ErrorOf([&] { other.Attach(first); }),
            "Cannot attach a component Falling to more than one entity 1");
  EXPECT_FALSE(other.Detach(first));
  EXPECT_TRUE(entity.Detach(first));
  EXPECT_FALSE(entity.Has<Falling>());
}

TEST_F(Entities, LoseComponentsThatAreAttachedDuringTheirDestruction) {
  Entity& entity = Create();
  // `CleanupComponent` comes before the gravity family in the list, so the pass that detaches
  // `Falling` is already beyond its slot. Only the repetition in `DetachAll` removes it.
  entity.Attach<Falling>().OnEnd = [](Entity& dying) { dying.Attach<CleanupComponent>(); };
  Destroy(entity);
  EXPECT_FALSE(Create().Has<CleanupComponent>());
}

TEST_F(Entities, TakeAssetOnlyReturnsLoadedModels) {
  Entity& entity = Create();
  int loads = 0;
  const auto load = [&] {
    // Drops the asset component, and with it any load that is under way.
    entity.Detach<PrimaryAssetComponent>();
    Service::GetAssetManager().LoadAndInstantiatePrimaryAsset(entity, "nothing",
                                                              [&](bool, Entity&) { loads++; });
  };
  load();
  const EntityAsset early = entity.Get<PrimaryAssetComponent>()->TakeAsset();
  load();
  ASSERT_TRUE(framework_.StepUntil([&] { return loads > 0; }));
  // Gives a callback of the first load the chance to come, which would raise `loads` to 2.
  framework_.Step();
  EXPECT_EQ(loads, 1);
  EXPECT_TRUE(entity.Get<PrimaryAssetComponent>()->TakeAsset().Object);
}

}  // namespace
}  // namespace Vantor
