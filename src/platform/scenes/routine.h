#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <optional>
#include <utility>

#include "platform/scenes/operation.h"

namespace Pellix::inline Platform {

// Types that a routine can `co_await`. Each wait suspends it, even for a finished `Operation`.

/// Continues in the next frame.
struct NextFrame {};
/// Continues in a later frame, once this much real time has passed.
struct Seconds {
  explicit Seconds(float seconds) : Value(seconds) {}
  float Value;
};
/// Continues at the next end of a frame, after any drawing.
struct EndOfFrame {};

/// Work spread over frames, written as a coroutine: `Routine Fade() { ... co_await Seconds(1); ...
/// }`. Start it on a behaviour or by `Routines`, or step it by hand. Arguments are copied into the
/// routine only if they are taken by value; a lambda's captures are not, so write routines as
/// functions.
class [[nodiscard]] Routine {
 public:
  struct Wait {
    enum class Kind { NextFrame, Seconds, EndOfFrame, Operation };
    Kind For = Kind::NextFrame;
    float Seconds = 0;
    std::optional<Platform::Operation> Work;
  };

  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  struct promise_type {
    Wait wait;
    std::exception_ptr exception;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { exception = std::current_exception(); }

    std::suspend_always await_transform(NextFrame) {
      wait = {};
      return {};
    }
    std::suspend_always await_transform(Seconds seconds) {
      wait = {Wait::Kind::Seconds, seconds.Value, {}};
      return {};
    }
    std::suspend_always await_transform(EndOfFrame) {
      wait = {Wait::Kind::EndOfFrame, 0, {}};
      return {};
    }
    std::suspend_always await_transform(Platform::Operation operation) {
      wait = {Wait::Kind::Operation, 0, std::move(operation)};
      return {};
    }
  };

  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  /// Runs on to the next wait, even if the current one is not over. False when the routine has
  /// ended; an exception that ended it is thrown here.
  bool Step() {
    if (handle_.done()) return false;
    handle_.resume();
    if (handle_.promise().exception) std::rethrow_exception(handle_.promise().exception);
    return !handle_.done();
  }

  const Wait& GetWait() const { return handle_.promise().wait; }

 private:
  explicit Routine(Handle handle) : handle_(handle) {}

  Handle handle_;
};

/// Tells whether a started routine still runs. Destroying the handle doesn't stop the routine.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool IsRunning() const;

 private:
  friend class Routines;
  explicit RoutineHandle(uint64_t id) : id_(id) {}
  uint64_t id_ = 0;
};

/// Stops its routine when it is destroyed.
class OwnedRoutine {
 public:
  OwnedRoutine() = default;
  explicit OwnedRoutine(RoutineHandle handle) : handle_(handle) {}
  OwnedRoutine(OwnedRoutine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  OwnedRoutine& operator=(OwnedRoutine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~OwnedRoutine();

  bool IsRunning() const { return handle_.IsRunning(); }

 private:
  RoutineHandle handle_;
};

class Behaviour;

/// Steps all started routines, in the order of their start. For the routines of a behaviour, use
/// `Behaviour::StartRoutine`.
class Routines {
 public:
  /// Runs the first step at once. The routine ends with `host` at the latest, unless that is null.
  static RoutineHandle Start(const Behaviour* host, Routine routine);
  /// Ends the routine at once, or at its next wait if it is running now.
  static void Stop(RoutineHandle handle);
  static void StopAll(const Behaviour* host);

 private:
  friend class Application;
  friend class RoutineHandle;

  static bool IsRunning(uint64_t id);
  static void BeginFrame();
  static void StepFrame();
  static void StepEndOfFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
