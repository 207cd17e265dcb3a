#include "platform/system/main_thread.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

std::thread::id main_thread = std::this_thread::get_id();
std::mutex posted_mutex;
std::vector<std::function<void()>> posted;
// Saves locking in frames without posted functions.
std::atomic<bool> has_posted = false;

}  // namespace

void MainThread::Post(std::function<void()> function) {
  const std::lock_guard lock(posted_mutex);
  posted.push_back(std::move(function));
  has_posted = true;
}

bool MainThread::IsCurrent() { return std::this_thread::get_id() == main_thread; }

void MainThread::Start() { main_thread = std::this_thread::get_id(); }

void MainThread::RunPosted() {
  if (!has_posted) return;
  std::vector<std::function<void()>> functions;
  {
    const std::lock_guard lock(posted_mutex);
    functions.swap(posted);
    has_posted = false;
  }
  for (const std::function<void()>& function : functions) {
    try {
      function();
    } catch (...) {
      Console::WriteException(std::current_exception(), "a call from another thread");
    }
  }
}

void MainThread::Stop() {
  const std::lock_guard lock(posted_mutex);
  posted.clear();
  has_posted = false;
}

}  // namespace Pellix::inline Platform
