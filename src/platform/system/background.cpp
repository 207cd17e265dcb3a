/*
 * Keeps a queue of functions that a small pool of threads works off. `Run` wraps each function so
 * that its outcome is posted to the main thread, queues it and wakes a thread. The one `mutex`
 * guards the queue and the count of unfinished work.
 */
#include "platform/system/background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "platform/system/console.h"
#include "platform/system/main_thread.h"

namespace Pellix::inline Platform {

namespace {

constexpr int kThreadCount = 2;

std::mutex mutex;
std::condition_variable has_changed;
std::deque<std::function<void()>> waiting;
std::vector<std::thread> threads;
bool is_stopping = false;
int unfinished = 0;

void Work() {
  std::unique_lock lock(mutex);
  while (true) {
    has_changed.wait(lock, [] { return is_stopping || !waiting.empty(); });
    // Checked instead of `is_stopping`, so that the threads empty the queue before they end.
    if (waiting.empty()) return;
    std::function<void()> work = std::move(waiting.front());
    waiting.pop_front();
    lock.unlock();
    work();
    // Outside the lock, since destroying what the function has captured may take long.
    work = nullptr;
    lock.lock();
  }
}

}  // namespace

Operation Background::Run(std::function<void()> work) {
  Operation operation;
  const std::lock_guard lock(mutex);
  unfinished++;
  waiting.push_back([work = std::move(work), operation] {
    bool succeeded = true;
    try {
      work();
    } catch (...) {
      succeeded = false;
      Console::WriteException(std::current_exception(), "background work");
    }
    // Posted before the count falls, so once `HasWork` returns false, each result is already with
    // the main thread.
    MainThread::Post([operation, succeeded] { operation.Finish(succeeded); });
    const std::lock_guard finish(mutex);
    unfinished--;
  });
  // The threads start with the first work, and again if work follows a `Stop`.
  if (threads.empty()) {
    for (int i = 0; i < kThreadCount; i++) threads.emplace_back(Work);
  }
  has_changed.notify_one();
  return operation;
}

bool Background::HasWork() {
  const std::lock_guard lock(mutex);
  return unfinished > 0;
}

void Background::Stop() {
  {
    const std::lock_guard lock(mutex);
    is_stopping = true;
  }
  has_changed.notify_all();
  for (std::thread& thread : threads) thread.join();
  threads.clear();
  is_stopping = false;
}

}  // namespace Pellix::inline Platform
