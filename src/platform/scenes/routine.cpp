#include "platform/scenes/routine.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "platform/system/clock.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

struct RunningRoutine {
  uint64_t Id;
  const Behaviour* Host;
  std::optional<Routine> Code;  // None once the routine has ended.
  uint64_t WaitsSinceFrame = 0;
  bool WaitsSinceEndOfFrame = false;
  double WaitsUntil = 0;
  bool IsInStep = false;
  bool IsStopped = false;
};

// In order of starting, so ids ascend.
std::vector<std::unique_ptr<RunningRoutine>> running;
uint64_t last_id = 0;
uint64_t frame = 0;
bool is_at_end_of_frame = false;
bool has_ended = false;

/// Destroys the routine's variables now or, if it is running, after its current step: what they
/// refer to may soon be gone. The entry is removed later, since a loop may be using it.
void End(RunningRoutine& routine) {
  routine.IsStopped = true;
  has_ended = true;
  if (!routine.IsInStep) routine.Code.reset();
}

void Step(RunningRoutine& routine) {
  routine.IsInStep = true;
  bool goes_on = false;
  try {
    goes_on = routine.Code->Step();
  } catch (...) {
    Console::WriteException(std::current_exception(), "a routine");
  }
  routine.IsInStep = false;
  if (!goes_on || routine.IsStopped) {
    End(routine);
    return;
  }
  routine.WaitsSinceFrame = frame;
  routine.WaitsSinceEndOfFrame = is_at_end_of_frame;
  if (routine.Code->GetWait().For == Routine::Wait::Kind::Seconds) {
    routine.WaitsUntil = Clock::GetPreciseRealTime() + routine.Code->GetWait().Seconds;
  }
}

bool IsDue(const RunningRoutine& routine) {
  using Kind = Routine::Wait::Kind;
  if (routine.IsStopped) return false;
  const Routine::Wait& wait = routine.Code->GetWait();
  if (is_at_end_of_frame != (wait.For == Kind::EndOfFrame)) return false;
  if (routine.WaitsSinceFrame == frame) {
    return wait.For == Kind::EndOfFrame && !routine.WaitsSinceEndOfFrame;
  }
  if (wait.For == Kind::Seconds) return Clock::GetPreciseRealTime() >= routine.WaitsUntil;
  return wait.For != Kind::Operation || wait.Work->IsDone();
}

void StepDue() {
  // Routines that start meanwhile are appended; they have only begun to wait and are not due.
  for (size_t i = 0; i < running.size(); i++) {
    if (IsDue(*running[i])) Step(*running[i]);
  }
  if (!has_ended) return;
  has_ended = false;
  std::erase_if(running, [](const auto& routine) { return routine->IsStopped; });
}

RunningRoutine* Find(uint64_t id) {
  const auto found = std::lower_bound(
      running.begin(), running.end(), id,
      [](const std::unique_ptr<RunningRoutine>& routine, uint64_t i) { return routine->Id < i; });
  return found != running.end() && (*found)->Id == id ? found->get() : nullptr;
}

}  // namespace

bool RoutineHandle::IsRunning() const { return Routines::IsRunning(id_); }

OwnedRoutine::~OwnedRoutine() { Routines::Stop(handle_); }

RoutineHandle Routines::Start(const Behaviour* host, Routine routine) {
  const uint64_t id = ++last_id;
  running.push_back(std::make_unique<RunningRoutine>(RunningRoutine{id, host, std::move(routine)}));
  Step(*running.back());
  return RoutineHandle(id);
}

void Routines::Stop(RoutineHandle handle) {
  RunningRoutine* routine = Find(handle.id_);
  if (routine && !routine->IsStopped) End(*routine);
}

void Routines::StopAll(const Behaviour* host) {
  // By index: destructors of an ending routine may start others.
  for (size_t i = 0; i < running.size(); i++) {
    if (running[i]->Host == host && !running[i]->IsStopped) End(*running[i]);
  }
}

bool Routines::IsRunning(uint64_t id) {
  const RunningRoutine* routine = Find(id);
  return routine && !routine->IsStopped;
}

void Routines::BeginFrame() { frame++; }
void Routines::StepFrame() { StepDue(); }
void Routines::StepEndOfFrame() {
  is_at_end_of_frame = true;
  StepDue();
  is_at_end_of_frame = false;
}

void Routines::Stop() {
  // Destroying a routine runs destructors of the game, which may stop others.
  const auto last_routines = std::exchange(running, {});
}

}  // namespace Pellix::inline Platform
