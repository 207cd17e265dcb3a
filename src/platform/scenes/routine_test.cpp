/*
 * Checks when routines continue and what ends them. The coroutines write to a log or counter of
 * the test through pointers, and the test compares these after each application step. Most cases
 * run on a host in a test application, while the last one steps a routine by hand.
 */
#include "platform/scenes/routine.h"

#include <gtest/gtest.h>

#include "platform/scenes/behaviour.h"
#include "platform/scenes/scene_object.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

using Log = std::vector<std::string>;

class Host : public Behaviour {};

Ref<Host> CreateHost() { return SceneObject::Create("host")->Add<Host>(); }

Routine WaitForAll(Log* log, Operation work) {
  log->push_back("begun");
  co_await NextFrame();
  log->push_back("frame");
  co_await EndOfFrame();
  log->push_back("end of frame");
  co_await Seconds(1);
  log->push_back("second");
  // `work` is a copy that shares its state with the test's operation, so finishing that one ends
  // this wait.
  co_await work;
  log->push_back("work");
}

TEST(Routine, ContinuesWhenItsWaitIsOver) {
  Log log;
  TestApplication application;
  const Ref<Host> host = CreateHost();
  const Operation work;
  const RoutineHandle routine = host->StartRoutine(WaitForAll(&log, work));
  EXPECT_EQ(log, Log{"begun"}) << "the first step comes at once";
  application.Step();
  EXPECT_EQ(log.back(), "end of frame") << "both waits end in the next frame";
  // The wait for one second began at the end of the previous step: 0.9 is too short, and the 0.2
  // below brings it to 1.1.
  application.Step(0.9);
  EXPECT_EQ(log.back(), "end of frame");
  host->SetEnabled(false);
  application.Step(0.2);
  EXPECT_EQ(log.back(), "second") << "also while the host is disabled";
  work.Finish(false);
  EXPECT_TRUE(routine.IsRunning());
  application.Step();
  EXPECT_EQ(log.back(), "work") << "a failure ends the work as well";
  EXPECT_FALSE(routine.IsRunning());
}

Routine CountFrames(int* count, std::function<void()> on_frame) {
  while (true) {
    co_await NextFrame();
    ++*count;
    on_frame();
  }
}

TEST(Routine, EndsWhenItsHostOrOwnerIsDestroyedAndMayStopItself) {
  TestApplication application;
  const Ref<Host> host = CreateHost();
  RoutineHandle own_hand;
  std::optional<OwnedRoutine> owner;
  int by_host = 0;
  int by_owner = 0;
  int by_itself = 0;
  int by_exception = 0;
  const RoutineHandle first = host->StartRoutine(CountFrames(&by_host, [] {}));
  // The callback destroys the owner during the routine's own step. The routine's variables must
  // last until that step ends, so the counter stops at 1.
  owner.emplace(host->StartRoutine(CountFrames(&by_owner, [&] { owner.reset(); })));
  own_hand = host->StartRoutine(CountFrames(&by_itself, [&] { host->StopRoutine(own_hand); }));
  // The exception ends this routine alone and is reported once, hence the single error below.
  host->StartRoutine(CountFrames(&by_exception, [] { throw Exception("broken"); }));
  for (int i = 0; i < 3; i++) application.Step();
  EXPECT_EQ(by_host, 3);
  EXPECT_EQ(by_owner, 1);
  EXPECT_EQ(by_itself, 1);
  EXPECT_EQ(by_exception, 1);
  EXPECT_EQ(application.GetErrors().size(), 1U);

  Destroy(host);
  EXPECT_FALSE(first.IsRunning());
  application.Step();
  EXPECT_EQ(by_host, 3);
}

TEST(Routine, EndsWithAHostThatWasNeverActive) {
  TestApplication application;
  const auto object = SceneObject::Create("host");
  // Deactivated before the host is added, so the host never becomes active and its end can't rely
  // on a deactivation to stop the routine.
  object->SetActive(false);
  const Ref<Host> host = object->Add<Host>();
  int frames = 0;
  const RoutineHandle routine = host->StartRoutine(CountFrames(&frames, [] {}));
  Destroy(object);
  EXPECT_FALSE(routine.IsRunning());
}

TEST(Routine, CanBeSteppedWithoutAHost) {
  int count = 0;
  Routine routine = CountFrames(&count, [] {});
  // The first step only reaches the wait, before the increment. The second continues without any
  // frame passing and counts to 1.
  EXPECT_TRUE(routine.Step());
  EXPECT_TRUE(routine.Step());
  EXPECT_EQ(count, 1);
}

}  // namespace
}  // namespace Pellix
