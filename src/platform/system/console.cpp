#include "platform/system/console.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdio>
#include <memory>
#include <vector>

#include "platform/scenes/type.h"
#include "platform/system/clock.h"
#include "platform/system/exception.h"
#include "platform/system/main_thread.h"
#include "platform/text/plain_text.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

// Only used by the main thread.
std::vector<std::shared_ptr<Console::Handler>> handlers;
// Whether there are `handlers`; may be read by any thread.
std::atomic<bool> has_handlers = false;
bool is_calling_handlers = false;
std::array<std::atomic<StackTraces>, 5> trace_details = {StackTraces::None, StackTraces::None,
                                                         StackTraces::None, StackTraces::Script,
                                                         StackTraces::Script};

/// Omits the parameters, which only clutter a trace.
std::string GetFunctionName(const char* symbol) {
  std::string name = DemangledNameOf(symbol);
  int depth = 0;
  for (size_t i = 0; i < name.size(); i++) {
    if (name[i] == '<') depth++;
    if (name[i] == '>') depth--;
    if (name[i] == '(' && depth == 0 && i > 0 && name[i - 1] != ':') return name.substr(0, i);
  }
  return name;
}

/// Limits the traces, since each takes most of a millisecond, and bad data may cause many errors.
bool MayTrace() {
  constexpr int kMostPerSecond = 20;
  static std::atomic<int64_t> second = 0;
  static std::atomic<int> count = 0;
  const int64_t now = Clock::GetSteadyMilliseconds() / 1000;
  if (second.exchange(now) != now) count = 0;
  return ++count <= kMostPerSecond;
}

std::string CaptureStackTrace(StackTraces detail) {
  if (detail == StackTraces::None || !MayTrace()) return "";
  void* addresses[16];
  const int count = backtrace(addresses, 16);
  Dl_info self{};
  dladdr(reinterpret_cast<void*>(&CaptureStackTrace), &self);
  std::string trace;
  for (int i = 2; i < count; i++) {
    Dl_info info{};
    if (!dladdr(addresses[i], &info)) continue;
    if (!info.dli_sname || (detail == StackTraces::Script && info.dli_fbase != self.dli_fbase)) {
      continue;
    }
    trace += "\n  at " + GetFunctionName(info.dli_sname);
  }
  return trace;
}

std::atomic<bool> muted = false;
std::atomic<bool> terse = false;

void CallHandlers(const std::string& message, const std::string& trace, ConsoleType type) {
  if (is_calling_handlers) return;
  is_calling_handlers = true;
  // By index and by shared ownership, since a handler may end subscriptions and start others.
  for (size_t i = 0; i < handlers.size(); i++) {
    const std::shared_ptr<Console::Handler> handler = handlers[i];
    if (!handler) continue;
    try {
      (*handler)(message, trace, type);
    } catch (const std::exception& e) {
      std::fprintf(stderr, "A console handler failed: %s\n", e.what());
    }
  }
  is_calling_handlers = false;
  std::erase(handlers, nullptr);
  has_handlers = !handlers.empty();
}

}  // namespace

void Console::Write(ConsoleType type, std::string_view text) {
  const std::string trace = CaptureStackTrace(trace_details[static_cast<size_t>(type)]);
  const bool is_error = type == ConsoleType::Error || type == ConsoleType::Exception;
  std::string line = type == ConsoleType::Plain ? "" : EnumTable<ConsoleType>::GetName(type) + ": ";
  line += text;
  line += trace;
  if (!muted && !(terse && type == ConsoleType::Plain)) {
    const std::string plain = MakePlainLines(line) + '\n';
    std::FILE* stream = is_error ? stderr : stdout;
    std::fwrite(plain.data(), 1, plain.size(), stream);
    // So that readers of the output see the line at once, and a crash loses none.
    std::fflush(stream);
  }

  // Programs without an application have no handlers, and never run posted functions.
  if (!has_handlers) return;
  if (MainThread::IsCurrent()) {
    CallHandlers(std::string(text), trace, type);
  } else {
    MainThread::Post(
        [message = std::string(text), trace, type] { CallHandlers(message, trace, type); });
  }
}

void Console::SetMuted(bool is_muted) { muted = is_muted; }
void Console::SetTerse(bool is_terse) { terse = is_terse; }

void Console::WriteException(const std::exception_ptr& exception, std::string_view where) {
  Write(ConsoleType::Exception, DescribeException(exception) + " (in " + std::string(where) + ")");
}

Subscription Console::Subscribe(Handler handler) {
  const auto kept = std::make_shared<Handler>(std::move(handler));
  handlers.push_back(kept);
  has_handlers = true;
  return Subscription([kept] {
    // While handlers are called, the remaining ones must keep their indexes.
    std::ranges::replace(handlers, kept, nullptr);
    if (is_calling_handlers) return;
    std::erase(handlers, nullptr);
    has_handlers = !handlers.empty();
  });
}

void Console::SetStackTraces(ConsoleType type, StackTraces detail) {
  trace_details[static_cast<size_t>(type)] = detail;
}

}  // namespace Pellix::inline Platform
