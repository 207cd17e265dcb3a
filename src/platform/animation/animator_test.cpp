/*
 * Tests animators through whole frames, with clips and a controller built in memory. The fixture
 * links the controller, gives it to a figure with an arm, and lets the tests set parameters, step
 * the application and compare the arm's offset and the events heard. A test that changes the
 * layers must call `Link` again, and `SetController` before it plays them.
 */
#include "platform/animation/animator.h"

#include <gtest/gtest.h>

#include "platform/system/clock.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

/// Records the events, and calls `OnHeard` for each.
class Listener final : public AnimationEventReceiver {
 public:
  void OnAnimationEvent(const std::string& name) override {
    // Recorded before the callback, which may destroy this listener.
    Heard += name + " ";
    if (OnHeard) OnHeard();
  }
  std::string Heard;
  std::function<void()> OnHeard;
};

/// A figure whose arm waves while "Speed" is above 0, and falls once "Dead" is triggered.
class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    wave_.Length = 1;
    wave_.Loops = true;
    wave_.IsSmooth = false;
    // Without smoothing, the arm's x offset is 10 times the seconds into the clip, which makes the
    // expected values easy to work out.
    wave_.Tracks = {{.Object = "arm", .Moves = {{0, {0, 0, 0}}, {1, {10, 0, 0}}}}};
    wave_.Events = {{0.5F, "up"}};
    fall_.Length = 1;
    fall_.Tracks = {{.Object = "arm", .Moves = {{0, {0, -1, 0}}}}};
    // The key times are angles here, not seconds: the state that plays this clip takes its time
    // from "Yaw". A yaw of 30 gives a z offset of 30.
    aim_.Tracks = {{.Object = "arm", .Moves = {{-90, {0, 0, -90}}, {90, {0, 0, 90}}}}};
    aim_.IsSmooth = false;

    // Conditions and states refer to these by position: 0 is "Speed", 1 "Dead", 2 "Alive" and 3
    // "Yaw".
    controller_.Parameters = {{"Speed", ParameterType::Integer, 0},
                              {"Dead", ParameterType::Trigger},
                              {"Alive", ParameterType::Trigger},
                              {"Yaw", ParameterType::Float, 5}};
    // The order matters, as the first transition that fits is taken. The fall comes first and
    // starts from any state; a condition with just an index waits for the value 1, as a set
    // trigger has.
    controller_.Layers = {
        {.States = {{.Name = "wait"},
                    {.Name = "wave", .ClipName = "wave"},
                    {.Name = "fall", .ClipName = "fall"}},
         .Transitions = {
             {.To = 2, .Conditions = {{1}}, .FadeTime = 0.5F},
             {.From = 2, .To = 0, .Conditions = {{2}}},
             {.From = 0, .To = 1, .Conditions = {{0, Comparison::IsAbove, 0}}},
             {.From = 1, .To = 0, .Conditions = {{0, Comparison::Is, 0}}, .WaitsForEnd = true}}}};
    Link();

    figure_ = SceneObject::Create("figure");
    arm_ = figure_->AddChild("body")->AddChild("arm");
    // Set before the first frame, in which the animator records it as the rest position.
    arm_->SetLocalPosition({0, 100, 0});
    listener_ = figure_->Add<Listener>();
    animator_ = figure_->Add<Animator>();
    animator_->SetController(&controller_);
  }

  void Link() {
    controller_.Link([&](std::string_view name) -> Ref<EngineObject> {
      for (AnimationClip* clip : {&wave_, &fall_, &aim_}) {
        if (clip->GetName() == name) return clip;
      }
      return nullptr;
    });
  }
  /// The arm's offset from its rest position.
  Vector3 GetMove() const { return arm_->GetLocalPosition() - Vector3{0, 100, 0}; }

  // Declared first, so that it exists before the assets and objects below and is destroyed after
  // them.
  TestApplication application_;
  AnimationClip wave_{"wave"};
  AnimationClip fall_{"fall"};
  AnimationClip aim_{"aim"};
  AnimatorController controller_{"figure"};
  Ref<SceneObject> figure_;
  Ref<SceneObject> arm_;
  Ref<Listener> listener_;
  Ref<Animator> animator_;
};

TEST_F(AnimatorTest, PlaysClipsAndSendsEachClipEventOncePerLoop) {
  application_.Step(0.1);
  EXPECT_EQ(GetMove(), Vector3());
  animator_->SetInteger("Speed", 2);
  // The change to the wave has no fade and happens within this frame, so the clip is at 0.4 s.
  application_.Step(0.4);
  EXPECT_EQ(GetMove(), (Vector3{4, 0, 0}));
  EXPECT_EQ(listener_->Heard, "");
  // From 0.4 to 0.6 s, past the event at 0.5 s.
  application_.Step(0.2);
  EXPECT_EQ(listener_->Heard, "up ");
  // Wraps from 0.6 to 0.2 s without passing the event again.
  application_.Step(0.6);
  EXPECT_EQ(GetMove(), (Vector3{2, 0, 0}));
  EXPECT_EQ(listener_->Heard, "up ");
  application_.Step(1);
  EXPECT_EQ(listener_->Heard, "up up ");

  Clock::SetTimeScale(0);
  application_.Step(0.5);
  EXPECT_EQ(GetMove(), (Vector3{2, 0, 0}));
  animator_->SetUpdateMode(AnimatorUpdateMode::Unscaled);
  // Unscaled time goes on although the scale is 0: from 0.2 to 0.7 s.
  application_.Step(0.5);
  EXPECT_EQ(GetMove(), (Vector3{7, 0, 0}));
}

// Both triggers are set at once, but "Alive" only counts in the fall, so it stays set for the
// second frame. The first frame is 0.25 s into a fade of 0.5 s, hence half of the offset of -1.
// The way back has no fade.
TEST_F(AnimatorTest, TakesOneTriggeredTransitionPerFrameAndFadesBetweenStates) {
  animator_->SetTrigger("Alive");
  animator_->SetTrigger("Dead");
  application_.Step(0.25);
  EXPECT_EQ(GetMove(), (Vector3{0, -0.5F, 0})) << "half way into the fall";
  application_.Step(0.25);
  EXPECT_EQ(GetMove(), Vector3()) << "then the other one";
  animator_->SetTrigger("Dead");
  animator_->ResetTrigger("Dead");
  application_.Step(1);
  EXPECT_EQ(GetMove(), Vector3());
}

TEST_F(AnimatorTest, IgnoresParametersThatItsControllerLacks) {
  for (const Ref<AnimatorController>& controller : {Ref(&controller_), Ref<AnimatorController>()}) {
    animator_->SetController(controller);
    // Wrong type: "Speed" is an integer. If this were accepted, the arm would start to wave.
    animator_->SetTrigger("Speed");
    animator_->SetBool("Yaw", true);
    animator_->SetFloat("yaw", 3);
    animator_->SetInteger("Wings", 2);
    application_.Step(0.1);
    EXPECT_EQ(animator_->GetFloat("Yaw"), controller ? 5 : 0);
    EXPECT_EQ(animator_->HasParameter("Yaw"), controller != nullptr);
    EXPECT_FALSE(animator_->HasParameter("yaw"));
    EXPECT_EQ(GetMove(), Vector3());
  }
  EXPECT_TRUE(application_.GetErrors().empty());
}

// Compares the shared pointers first, then the content: the arm is the only path, with index 0.
TEST_F(AnimatorTest, StatesWithTheSameClipShareOneListOfAnimatedObjects) {
  controller_.Layers[0].States.push_back({.Name = "greet", .ClipName = "wave"});
  Link();
  const std::vector<AnimatorState>& states = controller_.Layers[0].States;
  EXPECT_EQ(states[3].Objects, states[1].Objects);
  EXPECT_EQ(*states[3].Objects, std::vector<int>{0});
}

TEST_F(AnimatorTest, RestartsWhenItsObjectIsReactivatedButKeepsItsStateWhileDisabled) {
  animator_->SetTrigger("Dead");
  application_.Step(1);
  animator_->SetEnabled(false);
  // Disabling doesn't clear the values, so this one is still stored.
  animator_->SetFloat("Yaw", 7);
  EXPECT_TRUE(animator_->IsInitialized());
  application_.Step(1);
  EXPECT_EQ(GetMove(), (Vector3{0, -1, 0}));
  EXPECT_EQ(animator_->GetFloat("Yaw"), 7);

  // Like a pool, reactivates the figure within a frame, while the animator is still disabled.
  figure_->SetActive(false);
  EXPECT_FALSE(animator_->IsInitialized());
  figure_->SetActive(true);
  animator_->SetEnabled(true);
  // Checked without another frame: the restart itself puts the arm back, even though the animator
  // was disabled when the figure became active.
  EXPECT_EQ(GetMove(), Vector3()) << "nobody wakes up in the pose of the dead";
  EXPECT_EQ(animator_->GetFloat("Yaw"), 5);
  application_.Step(1);
  EXPECT_EQ(GetMove(), Vector3());
}

TEST_F(AnimatorTest, ALaterLayerOverridesEarlierLayers) {
  controller_.Layers.push_back(
      {.States = {{.Name = "aim", .ClipName = "aim", .TimeParameter = 3}}});
  Link();
  // Restarts the animator, so that it has a player for the new layer. This also resets the
  // parameters, so they are set afterwards.
  animator_->SetController(&controller_);
  animator_->SetInteger("Speed", 1);
  animator_->SetFloat("Yaw", 30);
  application_.Step(0.2);
  // The wave alone would give an x offset of 2. It is gone, not added to.
  EXPECT_EQ(GetMove(), (Vector3{0, 0, 30}));
}

TEST_F(AnimatorTest, AnEventListenerMayDestroyTheAnimatedObject) {
  animator_->SetInteger("Speed", 1);
  // Runs while the animator is still sending its events.
  listener_->OnHeard = [&] { Destroy(figure_); };
  application_.Step(0.6);
  EXPECT_FALSE(figure_);
  // Another frame shows that the destroyed animator is no longer stepped.
  application_.Step(0.6);
  EXPECT_TRUE(application_.GetErrors().empty());
}

}  // namespace
}  // namespace Pellix
