#pragma once

#include <cstdint>

#include "platform/scenes/ref.h"
#include "script/script_node.h"

namespace Pellix {

class SimTimerManager;

class ScriptTimerBase {
 public:
  ScriptTimerBase(const ScriptTimerBase&) = delete;
  ScriptTimerBase& operator=(const ScriptTimerBase&) = delete;
  ~ScriptTimerBase() { Stop(); }

  /// `delay`: milliseconds. Restarts a running timer.
  void Start(uint32_t delay);
  void Stop();
  bool IsRunning() const { return is_running_; }
  /// For how many milliseconds the timer has run since its start.
  uint32_t GetElapsed() const;

 protected:
  using Handler = void (*)(ScriptNode& node, uint32_t elapsed);
  ScriptTimerBase(ScriptNode* node, Handler handler);

 private:
  friend class Script;

  void Pause();
  void Resume();
  void OnTime();

  ScriptNode* node_;
  Handler handler_;
  ScriptTimerBase* next_;  // The next timer of the node.
  bool is_running_ = false;
  uint32_t delay_ = 0;
  uint32_t elapsed_ = 0;  // Milliseconds counted until the last pause.
  // The simulation's timer. `id_` is 0 while there is none.
  Ref<SimTimerManager> manager_;
  uint32_t id_ = 0;
  uint64_t start_ = 0;
};

/// Calls a member function of its node, `void OnWake(uint32_t elapsed)`, once after a delay in
/// simulation time; in the meantime it costs nothing. The timer pauses and stops with its script.
template <auto handler>
class ScriptTimer final : public ScriptTimerBase {
 public:
  explicit ScriptTimer(ScriptNode* node) : ScriptTimerBase(node, &Handle) {}

 private:
  static void Handle(ScriptNode& node, uint32_t elapsed) {
    (static_cast<typename MemberOf<decltype(handler)>::Node&>(node).*handler)(elapsed);
  }
};

}  // namespace Pellix
