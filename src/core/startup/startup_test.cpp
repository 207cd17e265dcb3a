/*
 * Runs the task manager on the test framework's clock, where each `Step(1)` is a frame of one
 * second. `CountingTask` finishes after a set number of calls, and `TestStartup` turns the
 * manager's callbacks into lines of text, so that the order of events can be compared as a whole.
 */
#include <gtest/gtest.h>

#include "core/startup/startup_task_manager.h"
#include "testing/test_framework.h"

namespace Pellix {
namespace {

/// `calls`: how many calls of `OnStart` and `OnProgress` the task needs to finish.
class CountingTask : public StartupTask, public IAsyncStartupTask {
 public:
  explicit CountingTask(int calls) : calls_left_(calls) {}
  // `OnStart` counts as a call too. With 3 calls, the first frame uses two of them, as
  // `OnProgress` follows directly, and the second frame the last.
  bool OnStart() override { return --calls_left_ <= 0; }
  bool OnProgress(float) override { return --calls_left_ <= 0; }
  bool IsDone() const override { return work_left_ == 0; }
  void Complete() override { completions_++; }

  int calls_left_;
  // Independent of `calls_left_`: the task can be finished for the manager while its work still
  // goes on.
  int work_left_ = 0;
  int completions_ = 0;
};

class TestStartup : public StartupTaskManager {
 public:
  using StartupTaskManager::AddTask;
  using StartupTaskManager::SetBackgroundTime;
  std::vector<std::string> Log;

 private:
  void OnStartupTaskProgress(StartupTask& task) override {
    Log.push_back("progress " + Format("{0}", task.GetPercentage()));
  }
  void OnStartupTaskComplete(StartupTask& task) override {
    Log.push_back("complete " + Format("{0:0.0}", task.GetElapsedDuration()));
  }
  void OnStartupTaskFailed(StartupTask& task, const std::exception& exception) override {
    Log.push_back(task.GetName() + ": " + exception.what());
  }
  void OnAllStartupTasksComplete() override { Log.push_back("all"); }
};

TEST(StartupTaskManager, RunsOneTaskAfterTheOther) {
  TestFramework framework;
  TestStartup startup;
  startup.AddTask(0, std::make_shared<CountingTask>(1));
  // A null task is ignored. If it took a place in the queue, the first task would end at 30
  // instead of 40.
  startup.AddTask(30, nullptr);
  startup.AddTask(40, std::make_shared<CountingTask>(3));
  framework.Step(1);
  framework.Step(1);
  // The second task spans two frames, and half a second of background time is taken off, which
  // gives 1.5.
  startup.SetBackgroundTime(0.5F);
  framework.Step(1);
  framework.Step(1);
  framework.Step(1);
  EXPECT_EQ(startup.Log, (std::vector<std::string>{"progress 40", "complete 1.0", "progress 40",
                                                   "progress 100", "complete 1.5", "all"}));
}

TEST(StartupTaskManager, StopsAtATaskThatThrows) {
  struct BrokenTask : StartupTask {
    bool OnStart() override { throw Exception("no"); }
  };
  TestFramework framework;
  TestStartup startup;
  startup.AddTask(0, std::make_shared<BrokenTask>());
  startup.AddTask(50, std::make_shared<CountingTask>(1));
  for (int i = 0; i < 5; i++) framework.Step(1);
  // The failure is the only entry: no progress is reported for the broken task, and the second one
  // never starts.
  EXPECT_EQ(startup.Log, std::vector<std::string>{"BrokenTask: no"});
}

TEST(StartupTaskManager, WaitsForTheWorkOfAnAsynchronousTask) {
  TestFramework framework;
  TestStartup startup;
  const auto task = std::make_shared<CountingTask>(1);
  task->work_left_ = 1;
  startup.AddTask(0, task);
  startup.AddTask(50, std::make_shared<AwaitStartupTask>(task));
  for (int i = 0; i < 5; i++) framework.Step(1);
  EXPECT_EQ(task->completions_, 0);
  task->work_left_ = 0;
  for (int i = 0; i < 5; i++) framework.Step(1);
  EXPECT_EQ(task->completions_, 1);
  EXPECT_EQ(startup.Log.back(), "all");
}

}  // namespace
}  // namespace Pellix
