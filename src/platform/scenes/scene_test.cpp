/*
 * Checks object lifecycles, references, copying, the object tree, scene loading and Euler angles.
 * Apart from the quaternion test, each test starts a `TestApplication`, builds objects through
 * `SceneObject` and `Scene`, and calls `Step` to run frames. `Recorder` components write their
 * callbacks to a log, so comparing it with an expected list checks both the order and the number
 * of calls. The `OnMessage` hook lets a test throw or destroy objects from inside a callback.
 */
#include "platform/scenes/scene.h"

#include <gtest/gtest.h>

#include "platform/scenes/behaviour.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

using Log = std::vector<std::string>;

/// Logs the engine's calls.
class Recorder : public CopyableComponent<Recorder, Behaviour> {
 public:
  explicit Recorder(Log* log, std::string name = "") : log_(log), name_(std::move(name)) {}

  // Runs inside the callback that is being logged and gets the message without the recorder's
  // name. May be empty.
  std::function<void(const std::string& message)> OnMessage;
  Ref<SceneObject> Target;

 private:
  // Logs before it calls the hook, so a callback that throws or destroys its object still leaves
  // its entry. No member is used after the hook returns.
  void Note(const std::string& message) {
    log_->push_back(name_ + message);
    if (OnMessage) OnMessage(message);
  }
  void OnWake() override { Note("wake"); }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnFrame(float) override { Note("frame"); }
  void OnLateFrame() override { Note("late"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroyed() override { Note("destroyed"); }
  void OnPause(bool paused) override { Note(paused ? "pause" : "resume"); }
  // Without this, the `Target` of a copied recorder would still lead to the object in the source
  // tree.
  void OnCopied(const CopiedObjects& copies) override { copies.Repoint(Target); }

  // Not owned, and shared with copies of the recorder. Tests declare the log before the
  // application, so that it is destroyed after it.
  Log* log_;
  std::string name_;
};

TEST(Behaviour, GetsItsLifecycleCallbacksInOrder) {
  Log log;
  TestApplication application;
  const Ref<SceneObject> object = SceneObject::Create("object");
  object->SetActive(false);
  const Ref<Recorder> recorder = object->Add<Recorder>(&log);
  application.Step();
  EXPECT_EQ(log, Log{}) << "nothing wakes on an inactive object";

  object->SetActive(true);
  EXPECT_EQ(log, (Log{"wake", "enable"})) << "inside the call";
  application.Step();
  // Disabling and enabling again adds "disable" and "enable" but no second "wake" or "start":
  // those come once in a component's life.
  recorder->SetEnabled(false);
  application.Step();
  recorder->SetEnabled(true);
  Application::SetPaused(true);
  // The repeated call must add nothing: the expected log has a single "pause". Frames go on while
  // paused, so "frame" and "late" follow it.
  Application::SetPaused(true);
  application.Step();
  object->Destroy();
  // Nothing may be logged after "destroyed", even though another frame runs.
  application.Step();
  EXPECT_EQ(log, (Log{"wake", "enable", "start", "frame", "late", "disable", "enable", "pause",
                      "frame", "late", "disable", "destroyed"}));
}

TEST(Behaviour, IsCalledInTheNextFrameEvenIfItHasThrown) {
  Log log;
  TestApplication application;
  const Ref<Recorder> recorder = SceneObject::Create("object")->Add<Recorder>(&log);
  recorder->OnMessage = [](const std::string& message) {
    if (message == "frame") throw Exception("broken");
  };
  application.Step();
  application.Step();
  // Two frames give two entries, since the recorder logs before its hook throws. The error of the
  // first frame neither ends `Step` nor disables the component.
  EXPECT_EQ(std::count(log.begin(), log.end(), "frame"), 2);
  ASSERT_EQ(application.GetErrors().size(), 2U);
  // The class name has dots for colons and lacks the unnamed namespace around `Recorder`, as
  // `FullNameOf` spells it.
  EXPECT_EQ(application.GetErrors()[0],
            "Pellix.Platform.Exception: broken (in Pellix.Recorder.OnFrame)");
}

TEST(SceneObject, ReadsAsNullOnceDestroyed) {
  Log log;
  TestApplication application;
  const Ref<SceneObject> parent = SceneObject::Create("parent");
  const Ref<SceneObject> child = SceneObject::Create("child");
  child->SetParent(parent);
  const Ref<Recorder> recorder = child->Add<Recorder>(&log);
  // Null from the start, unlike `child`, which becomes null by destruction. Both test as false;
  // only `IsSet` tells them apart.
  const Ref<SceneObject> never;

  parent->Destroy();
  EXPECT_FALSE(parent);
  EXPECT_FALSE(child);
  EXPECT_FALSE(recorder);
  EXPECT_TRUE(child.IsSet());
  EXPECT_FALSE(never.IsSet());
  EXPECT_EQ(child, Ref<SceneObject>(child)) << "identity outlives the object";
  EXPECT_NE(child, SceneObject::Create("next")) << "a new object in the same slot is another one";
  EXPECT_THROW(child->GetName(), DeadObjectException);
  EXPECT_EQ(Scene::Find("child"), nullptr);
  // The free function accepts a reference to a dead object, where a call through `->` throws.
  Destroy(child);
}

TEST(SceneObject, MayBeDestroyedInAnyOfItsCallbacks) {
  for (const std::string fatal :
       {"wake", "enable", "start", "frame", "late", "disable", "destroyed"}) {
    SCOPED_TRACE(fatal);
    Log log;
    TestApplication application;
    const Ref<SceneObject> parent = SceneObject::Create("parent");
    // Keeps the children asleep until all three have their hooks. On an active object, `Add` would
    // run "wake" and "enable" before `OnMessage` is set.
    parent->SetActive(false);
    // The trailing space separates name and message in the log, as in "a wake", while the hook
    // compares the bare message with `fatal`.
    for (const char* name : {"a ", "b ", "c "}) {
      const Ref<SceneObject> child = SceneObject::Create(name);
      child->SetParent(parent);
      const Ref<Recorder> recorder = child->Add<Recorder>(&log, name);
      recorder->OnMessage = [child, fatal](const std::string& message) {
        if (message == fatal) Destroy(child);
      };
    }
    parent->SetActive(true);
    application.Step();
    application.Step();
    // With "disable" and "destroyed" as `fatal`, the children are still alive here, so their hooks
    // destroy them again while they are already being destroyed.
    Destroy(parent);
    application.Step();
    EXPECT_EQ(application.GetErrors(), Log{});
    for (const char* name : {"a ", "b ", "c "}) {
      // Exactly one "destroyed" for each child, however often and from wherever it is destroyed.
      EXPECT_EQ(std::count(log.begin(), log.end(), std::string(name) + "destroyed"), 1);
      // Holds as well for a child that ends in "wake": whatever was enabled is disabled once, and
      // nothing else is.
      EXPECT_EQ(std::count(log.begin(), log.end(), std::string(name) + "disable"),
                std::count(log.begin(), log.end(), std::string(name) + "enable"));
    }
  }
}

TEST(SceneObject, ReferencesWithinACopiedTreePointIntoTheCopy) {
  Log log;
  TestApplication application;
  const std::unique_ptr<SceneObject> blueprint = SceneObject::CreateBlueprint("Panel");
  const Ref<SceneObject> arm = SceneObject::Create("arm");
  // Takes `arm` out of the scene's roots, so `Scene::Find` no longer reaches it.
  arm->SetParent(blueprint.get(), Keep::Local);
  const Ref<Recorder> recorder = blueprint->Add<Recorder>(&log);
  recorder->Target = arm;
  EXPECT_EQ(log, Log{}) << "a blueprint never lives";
  EXPECT_EQ(Scene::Find("arm"), nullptr);

  const Ref<SceneObject> copy = SceneObject::Copy(blueprint.get());
  EXPECT_EQ(copy->GetName(), "Panel");
  // `arm` is the blueprint's only child, so its counterpart is child 0 of the copy. The recorder's
  // `Target` must have moved along to it.
  EXPECT_EQ(copy->Get<Recorder>()->Target, copy->GetChild(0));
  EXPECT_EQ(log, (Log{"wake", "enable"}));

  application.Step();
  log.clear();
  // Copies an object that has already started. The new recorder shares the log, so the later
  // "start" can only be its own, as the first one is destroyed before the next step.
  SceneObject::Copy(copy);
  copy->Destroy();
  application.Step();
  EXPECT_EQ(log, (Log{"wake", "enable", "disable", "destroyed", "start", "frame", "late"}))
      << "a copy begins its own life";
}

TEST(SceneObject, KeepsItsWorldPositionAndRotationUnderANewParent) {
  TestApplication application;
  const Ref<SceneObject> parent = SceneObject::Create("parent");
  parent->SetPosition({10, 0, -4});
  parent->SetEulerAngles({0, 90, 0});
  parent->SetLocalScale({2, 2, 2});
  const Ref<SceneObject> child = SceneObject::Create("child");
  child->SetPosition({1, 2, 3});
  child->SetEulerAngles({0, 30, 0});

  child->SetParent(parent);
  EXPECT_LT(Length(child->GetPosition() - Vector3{1, 2, 3}), 1e-5F);
  EXPECT_NEAR(child->GetEulerAngles().Y, 30, 1e-3);
  // The parent doubles sizes, so a world scale of 1 needs a local scale of 1 / 2 = 0.5.
  EXPECT_NEAR(child->GetLocalScale().X, 0.5, 1e-5);

  parent->SetPosition({0, 0, 0});
  // The parent moves by (-10, 0, 4), which takes the child from (1, 2, 3) to (-9, 2, 7).
  EXPECT_LT(Length(child->GetPosition() - Vector3{-9, 2, 7}), 1e-5F) << "moves with its parent";
  // `Keep::Local` leaves the local position at about (-3.5, 1, -4.5), which now is the world
  // position too, so the child jumps.
  child->SetParent(nullptr, Keep::Local);
  EXPECT_EQ(child->GetPosition(), child->GetLocalPosition());
  EXPECT_THROW(parent->SetParent(parent), ArgumentException);
}

TEST(SceneObject, IsFoundByNameAndPath) {
  TestApplication application;
  const Ref<SceneObject> first = SceneObject::Create("UICamera");
  const Ref<SceneObject> second = SceneObject::Create("UICamera");
  const Ref<SceneObject> canvas = SceneObject::Create("Canvas");
  canvas->SetParent(second);
  canvas->SetActive(false);
  EXPECT_EQ(Scene::Find("UICamera"), first);
  // The search must go on to the second "UICamera" when the first has no such child. The canvas is
  // found although it is inactive.
  EXPECT_EQ(Scene::Find("UICamera/Canvas"), canvas) << "the first of equal names may lead nowhere";
  EXPECT_EQ(Scene::Find("Canvas"), canvas);
  EXPECT_EQ(Scene::Find("/Canvas"), nullptr);
  // Becomes the first root, and so the first match: the search follows the order of siblings, not
  // of creation.
  second->SetSiblingIndex(0);
  EXPECT_EQ(Scene::Find("UICamera"), second);
}

TEST(Scene, LoadingDestroysAllButKeptObjectsAfterAWholeFrame) {
  TestApplication application;
  Scene::Register("next", [] { SceneObject::Create("new"); });
  const Ref<SceneObject> loader = SceneObject::Create("loader");
  const Ref<SceneObject> old = SceneObject::Create("old");
  // An unknown name fails at once and must leave the current objects alone, even after further
  // frames.
  EXPECT_TRUE(Scene::Load("missing").HasFailed());
  application.Step();
  application.Step();
  EXPECT_TRUE(old);

  const Operation load = Scene::Load("next");
  application.Step();
  EXPECT_FALSE(load.IsDone());
  // Still in time between the two steps, because the old objects are destroyed only in the second
  // one.
  Scene::KeepAcrossScenes(loader);
  application.Step();
  EXPECT_TRUE(load.IsDone());
  EXPECT_TRUE(loader);
  EXPECT_FALSE(old);
  EXPECT_TRUE(Scene::Find("new"));
}

TEST(Quaternion, EulerAnglesTurnAboutZThenXThenY) {
  const Vector3 forward = Quaternion::FromEuler({0, 90, 0}) * Vector3::Forward();
  EXPECT_EQ(forward, Vector3::Right()) << "yaw 90 looks right";
  EXPECT_EQ(Quaternion::FromEuler({90, 0, 0}) * Vector3::Forward(), -Vector3::Up());
  // Tells the order of turns: X first takes up to forward, then Y takes forward to right. With Y
  // first, up would stay up and end as forward.
  EXPECT_EQ(Quaternion::FromEuler({90, 90, 0}) * Vector3::Up(), Vector3::Right());

  // At an X of 90 or 270, the turns about Y and Z share one axis and can't be told apart, so the
  // expected Z there is 0. 89.9 is close to that case but must still keep its Z of 20.
  for (const Vector3 angles : {Vector3{0, 0, 0},
                               {30, 200, 350},
                               {271, 5, 17},
                               {90, 40, 0},
                               {270, 300, 0},
                               {89.9F, 10, 20}}) {
    const Vector3 read = Quaternion::FromEuler(angles).ToEuler();
    EXPECT_LT(Length(read - angles), 0.01F)
        << angles.X << " " << angles.Y << " " << angles.Z << " gives " << read.X << " " << read.Y
        << " " << read.Z;
  }
  const Quaternion look = Quaternion::Look({1, -1, 0});
  EXPECT_EQ(look * Vector3::Forward(), Normalized({1, -1, 0}));
  // Looking straight up is a special case, as the direction alone doesn't settle the turn about
  // it.
  EXPECT_EQ(Quaternion::Look(Vector3::Up()) * Vector3::Forward(), Vector3::Up());
}

}  // namespace
}  // namespace Pellix
