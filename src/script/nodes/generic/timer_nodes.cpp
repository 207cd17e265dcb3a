// Nodes that let a script wait.

#include <algorithm>
#include <cmath>

#include "core/time/timer_manager.h"
#include "platform/math/numbers.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

/// 0 for zero, negative numbers and NaN. Limited to a timer's longest delay.
uint32_t ToMilliseconds(float seconds) {
  if (!(seconds > 0)) return 0;
  const float milliseconds =
      std::min(std::round(seconds * 1000), static_cast<float>(SimTimerManager::MAX_DELAY));
  return std::max(Numbers::ToUInt32(milliseconds), 1U);
}

float ToSeconds(uint32_t milliseconds) { return static_cast<float>(milliseconds) / 1000; }

/// A countdown in whole milliseconds, without outputs of its own. Costs nothing between updates.
class TimerBaseNode : public ScriptNode {
 protected:
  /// Called for a trigger while the countdown runs, or with a time of 0.
  virtual void OnNoTime(Flow) {}
  virtual void OnStart(Flow) {}
  /// Gets the milliseconds since the last call or the start. Also called when the countdown is
  /// interrupted, or the script starts or stops.
  virtual void OnUpdateTime(uint32_t) {}
  virtual void OnEnd(Flow) {}
  /// Milliseconds until the next `OnUpdateTime`.
  virtual uint32_t GetNextUpdate() const { return left_; }

  bool IsCounting() const { return is_counting_; }
  void StopCounting() {
    const uint32_t elapsed = GetElapsed();
    timer_.Stop();
    is_counting_ = false;
    left_ = 0;
    OnUpdateTime(elapsed);
  }

  bool Renew() override {
    total_ = 0;
    return true;
  }

  float GetTimeLeft() const { return ToSeconds(left_ - std::min(left_, GetElapsed())); }
  float GetPctComplete() const { return total_ > 0 ? 1 - GetTimeLeft() / ToSeconds(total_) : 0; }

 private:
  void OnCancel(bool) override {}
  void OnGraphStopped() override { StopCounting(); }
  /// A countdown that began while the script was stopping has no timer, and would never end.
  void OnGraphPreStarted() override { StopCounting(); }

  /// Milliseconds since `left_` was updated.
  uint32_t GetElapsed() const { return timer_.IsRunning() ? timer_.GetElapsed() : 0; }

  void Trigger(Flow flow) {
    if (!is_counting_) total_ = left_ = ToMilliseconds(time_.GetValue());
    if (is_counting_ || total_ == 0) {
      OnNoTime(flow);
      return;
    }
    is_counting_ = true;
    timer_.Start(left_);
    OnStart(flow);
  }

  void OnWake(uint32_t elapsed) {
    left_ -= std::min(left_, elapsed);
    OnUpdateTime(elapsed);
    // `OnUpdateTime` may have ended the countdown, and even begun another.
    if (!is_counting_ || timer_.IsRunning()) return;
    if (left_ > 0) {
      timer_.Start(GetNextUpdate());
      return;
    }
    is_counting_ = false;
    OnEnd(Flow());
  }

  bool is_counting_ = false;
  uint32_t total_ = 0;
  uint32_t left_ = 0;  // Milliseconds, as of its last update.
  ScriptInput<&TimerBaseNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<float> time_{this, "Time"};

 protected:
  ScriptTimer<&TimerBaseNode::OnWake> timer_{this};
};

/// Fires at the start of a wait, at each tick, and at the end unless interrupted.
class WaitNode final : public TimerBaseNode {
  void OnNoTime(Flow flow) override {
    start_.Call(flow);
    end_.Call(flow);
  }

  void OnStart(Flow flow) override {
    tick_ = ToMilliseconds(tick_duration_.GetValue());
    is_interrupted_.Value = false;
    timer_.Start(GetNextUpdate());
    start_.Call(flow);
  }

  void OnUpdateTime(uint32_t elapsed) override {
    if (tick_ == 0) return;
    since_tick_ += elapsed;
    // An update may end the wait, or change the ticks.
    while (IsCounting() && tick_ > 0 && since_tick_ >= tick_) {
      since_tick_ -= tick_;
      update_.Call(Flow());
    }
  }

  void OnEnd(Flow flow) override { end_.Call(flow); }

  uint32_t GetNextUpdate() const override {
    const uint32_t left = TimerBaseNode::GetNextUpdate();
    return tick_ > 0 ? std::min(left, tick_ - std::min(tick_, since_tick_)) : left;
  }

  bool Renew() override {
    tick_ = since_tick_ = 0;
    is_interrupted_.Value = false;
    return TimerBaseNode::Renew();
  }

  void Interrupt(Flow) {
    is_interrupted_.Value = true;
    StopCounting();
  }

  uint32_t tick_ = 0;
  uint32_t since_tick_ = 0;  // Milliseconds; an unfinished tick continues in the next wait.
  ScriptInput<&WaitNode::Interrupt> interrupt_{this, "Interrupt"};
  ValueInput<float> tick_duration_{this, "Tick Duration"};
  ScriptOutput start_{this, "Start"};
  ScriptOutput update_{this, "Update"};
  ScriptOutput end_{this, "End"};
  ValueOutput<&WaitNode::GetTimeLeft> time_left_{this, "Time Left"};
  ValueOutput<&WaitNode::GetPctComplete> pct_complete_{this, "Pct Complete"};
  StoredOutput<bool> is_interrupted_{this, "IsInterrupted"};
};

/// Fires when the time is up, and at once for each further trigger until then.
class CooldownNode final : public TimerBaseNode {
  void OnNoTime(Flow flow) override { out_.Call(flow); }
  void OnEnd(Flow flow) override { out_.Call(flow); }

  ScriptOutput out_{this, "Out"};
  ValueOutput<&CooldownNode::GetTimeLeft> current_time_{this, "Current Time"};
};

}  // namespace

void AddTimerNodes(NodeTypes& types) {
  types.Add<TimerBaseNode>("Pellix.Script.Nodes.Utilities.Timers.TimerBaseNode");
  types.Add<WaitNode>("Pellix.Script.Nodes.Utilities.Timers.WaitNode");
  types.Add<CooldownNode>("Pellix.Script.Nodes.Utilities.Timers.CooldownNode");
}

}  // namespace Pellix
