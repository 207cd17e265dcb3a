/*
 * Checks an application's life from construction to exit: the frame loop and exit code, the lock
 * and access rules of the data folder, and what a frame does with posted calls, memory and time.
 * Loop tests call `Run` on a real clock, while others advance a `TestApplication` one `Step` at a
 * time. Only one application may exist in the process, so each test that needs one keeps it local,
 * and its destructor stops the engine before the next test.
 */
#include "platform/scenes/application.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <memory>
#include <thread>

#include "platform/scenes/behaviour.h"
#include "platform/scenes/scene.h"
#include "platform/system/background.h"
#include "platform/system/clock.h"
#include "platform/system/file_lock.h"
#include "platform/system/files.h"
#include "platform/system/main_thread.h"
#include "platform/system/preferences.h"
#include "testing/allocation_counter.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

class Quitter : public Behaviour {
 public:
  explicit Quitter(int* frames_left, bool* heard_quit)
      : frames_left_(frames_left), heard_quit_(heard_quit) {}

 private:
  void OnFrame(float) override {
    if (--*frames_left_ == 0) Application::Quit(3);
  }
  // `Finish` calls this after the last frame. The signal comes first, so the flag is set only if
  // the process outlives it.
  void OnQuit() override {
    std::raise(SIGPIPE);  // As if Ctrl+C had also ended the process that reads the output.
    *heard_quit_ = true;
  }

  int* frames_left_;
  bool* heard_quit_;
};

TEST(Application, RunsAtTheTargetFrameRateUntilItQuits) {
  Application application({});
  Application::SetTargetFrameRate(200);
  {
    const Application::Haste haste;
    EXPECT_LT(Application::GetFrameSeconds(), 1 / 200.0);
  }
  int frames_left = 20;
  bool heard_quit = false;
  SceneObject::Create("quitter")->Add<Quitter>(&frames_left, &heard_quit);
  const Stopwatch stopwatch;
  EXPECT_EQ(application.Run(), 3);
  EXPECT_EQ(frames_left, 0) << "the frame that asks is the last";
  EXPECT_TRUE(heard_quit);
  // At 200 frames a second a frame lasts 5 ms. `Run` leaves the loop before it would sleep after
  // the twentieth frame, which makes 19 sleeps: 19 * 5 = 95.
  EXPECT_GE(stopwatch.GetMilliseconds(), 95);
}

TEST(Application, ReturnsTheSetExitCodeWhenASignalEndsIt) {
  class Terminator : public Behaviour {
    // The handler restores the default action, so a second raise would kill the process. The loop
    // ends after this first frame.
    void OnFrame(float) override { std::raise(SIGTERM); }
  };
  Application application({});
  Application::SetExitCode(7);
  SceneObject::Create("terminator")->Add<Terminator>();
  EXPECT_EQ(application.Run(), 7);
}

TEST(Application, WaitsWhileAnotherProcessLocksItsDataFolder) {
  const TemporaryFolder folder;
  const std::string path = folder.GetPath() + "/lock";
  auto other = std::make_unique<FileLock>(path);
  ASSERT_TRUE(other->TryLockAlone());
  std::thread start([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    // Written before the lock is released, since the constructor reads the preferences right after
    // it gets the lock.
    Files::WriteAll(folder.GetPath() + "/preferences", ToBytes("t player=Ada\n"));
    other.reset();
  });
  const Application application({.DataFolder = folder.GetPath()});
  start.join();
  EXPECT_EQ(Preferences::GetText("player"), "Ada");
  FileLock next(path);
  EXPECT_FALSE(next.TryLockAlone());
  Application::ShareDataFolder();
  EXPECT_TRUE(next.TryLockAlone());
}

TEST(Application, RefusesADataFolderOfAnotherUser) {
  const TemporaryFolder folder;
  constexpr uid_t kNobody = 65534;
  if (chown(folder.GetPath().c_str(), kNobody, kNobody) != 0) GTEST_SKIP() << "only root can";
  EXPECT_THROW(Application({.DataFolder = folder.GetPath()}), DataFolderError);

  const std::string link = folder.GetPath() + "/link";
  ASSERT_EQ(symlink("missing", link.c_str()), 0);
  // Changes the link itself. Its target is missing, so `stat` fails and the constructor judges the
  // link's owner instead.
  ASSERT_EQ(lchown(link.c_str(), kNobody, kNobody), 0);
  EXPECT_THROW(Application({.DataFolder = link}), DataFolderError);
  EXPECT_THROW(Application({.DataFolder = link + "/"}), DataFolderError);
}

TEST(Application, RefusesADataFolderThatAllUsersShare) {
  const TemporaryFolder folder;
  // Sticky and writable for all, like /tmp. The owner stays the same, so only the mode can cause
  // the refusal.
  ASSERT_EQ(chmod(folder.GetPath().c_str(), 01777), 0);
  EXPECT_THROW(Application({.DataFolder = folder.GetPath()}), DataFolderError);
}

TEST(Application, DoesNotCrashWhenALibraryEndsTheProcess) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto end = [] {
    const TestApplication application;
    Background::Run([] {});  // Starts threads, which keep running.
    std::exit(0);
  };
  // The program asks for status 0, so a failure status shows that the exit handler ended the
  // process.
  EXPECT_EXIT(end(), testing::ExitedWithCode(EXIT_FAILURE), "");
}

TEST(Application, AllocatesNothingInAnIdleFrame) {
  TestApplication application;
  SceneObject::Create("idle")->Add<Behaviour>();
  // Two frames get one-time work such as `OnStart` out of the way; only the third is measured.
  application.Step(0.01);
  application.Step(0.01);
  const AllocationCounter allocations;
  application.Step(0.01);
  EXPECT_EQ(allocations.GetCount(), 0);
}

TEST(MainThread, RunsPostedCallsInTheNextFrame) {
  TestApplication application;
  std::thread::id runner;
  std::thread([&] {
    EXPECT_FALSE(MainThread::IsCurrent());
    MainThread::Post([&] { runner = std::this_thread::get_id(); });
    Console::Write(ConsoleType::Error, "from afar");
  }).join();
  EXPECT_EQ(runner, std::thread::id());
  EXPECT_TRUE(application.GetErrors().empty());
  application.Step();
  EXPECT_EQ(runner, std::this_thread::get_id());
  EXPECT_EQ(application.GetErrors().size(), 1U);
}

TEST(Clock, TimeScaleDoesNotAffectRealTime) {
  TestApplication application;
  application.Step(1);
  Clock::SetTimeScale(0);
  application.Step(1);
  Clock::SetTimeScale(2);
  application.Step(1);
  EXPECT_FLOAT_EQ(Clock::GetRealTime(), 3);
  // Scaled time is 1 * 1 + 1 * 0 + 1 * 2 = 3, which equals the real 1 + 1 + 1.
  EXPECT_FLOAT_EQ(Clock::GetScaledTime(), 3);
}

TEST(SleepWatch, ForgetsASleepBeforeTheMillisecondClockOverflows) {
  SleepWatch watch;
  watch.OnTurn(1);
  watch.OnTurn(0);
  EXPECT_EQ(watch.GetWakingTime(), std::nullopt) << "the clock has only stepped back";
  uint32_t now = 5000;
  watch.OnTurn(now);
  EXPECT_EQ(watch.GetWakingTime(), now);
  // 2,592,000,000 ms. This fits into 32 unsigned bits, which wrap after about 49.7 days, but not
  // into a signed `int`, hence `30u`.
  constexpr uint32_t kMonth = 30u * 24 * 60 * 60 * 1000;
  while (now < kMonth) watch.OnTurn(now += 1000);
  EXPECT_EQ(watch.GetWakingTime(), std::nullopt);
}

}  // namespace
}  // namespace Pellix
