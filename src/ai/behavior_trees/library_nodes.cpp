/*
 * Implements the built-in leaves, decorators and composites, and registers them by name. A node
 * does its work in `OnUpdate`, where parents process their children and derive their own signal
 * from the results. What a node remembers between ticks is reset by `ClearMemory` and goes into
 * the state hash through `AddMemory`. For nodes with a scope, `OnOpen` decides at the start of a
 * run whether that memory is kept, by the shared rules in `ShouldClear` and `ShouldRoll`. Some
 * classes serve several names and differ only in their constructor arguments.
 */
#include "ai/behavior_trees/library_nodes.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <utility>

#include "core/host/service.h"
#include "core/utils/sim_rand.h"
#include "entities/state_hash.h"

namespace Pellix {
namespace {

using enum ProcessSignal;

// Draws from the simulation's own generator, so each call also affects later draws. `bound` itself
// must never come out, as the result is used as a child index.
int32_t RollBelow(int32_t bound) { return Service::GetSim().GetSimRand().Range(0, bound); }

/// Whether a node that begins a run must clear its memory. `has_ended`: whether its last run was
/// completed, not cancelled; for a `LimiterNode`, whether it has reached its limit.
bool ShouldClear(const BehaviorNode& node, const FrameContext& context, ScopeOption scope,
                 bool has_ended) {
  // `Process` asks only when the node was last processed, and ignores `has_ended`.
  if (scope == ScopeOption::Process) return !node.HasBeenProcessedRecently(context);
  // `Open` clears in each run. `Instance` clears only after a run that ended, so a cancelled one
  // is continued. `Permanent` gets false here and keeps its memory.
  return scope == ScopeOption::Open || (scope == ScopeOption::Instance && has_ended);
}

/// Whether a run must choose at random again. With `Permanent`, only a node's first run chooses.
bool ShouldRoll(const BehaviorNode& node, const FrameContext& context, ScopeOption scope,
                bool has_ended) {
  return scope == ScopeOption::Permanent ? !node.HasBeenProcessedBefore()
                                         : ShouldClear(node, context, scope, has_ended);
}

// Leaves

/// Runs for one tick, and returns `value` in the next one.
class HaltNode final : public LeafNode<HaltNode> {
 public:
  explicit HaltNode(ProcessSignal value) : value_(value) {}
  std::string ToText() const override {
    return Format("Val: {0}\nTicked: {1}", value_, has_ticked_);
  }

 private:
  // A halt that was cancelled starts over too, since each run begins with the flag cleared.
  void OnOpen(FrameContext&) override { ClearMemory(); }
  ProcessSignal OnUpdate(FrameContext&) override {
    // Reads the old flag and sets it in one step: false in the first update gives `Running`, true
    // in the second gives `value_`.
    return std::exchange(has_ticked_, true) ? value_ : Running;
  }
  void ClearMemory() override { has_ticked_ = false; }
  // Only what can change between ticks is hashed, not the fixed parameters. The other nodes do the
  // same.
  void AddMemory(StateHash& hash) const override { hash.Add(has_ticked_); }

  ProcessSignal value_;
  bool has_ticked_ = false;
};

/// Runs for `length` milliseconds, or for a random time from `length` to just below `max_length`.
class TimerNode final : public LeafNode<TimerNode> {
 public:
  TimerNode(ScopeOption scope, uint32_t length, std::optional<uint32_t> max_length = {})
      : scope_(scope), min_length_(length), max_length_(max_length) {
    // Without a maximum, `length` is compared with itself and passes. A minimum above the maximum
    // would make the unsigned subtraction in `OnOpen` wrap around.
    if (length > max_length.value_or(length)) {
      throw ArgumentException("the minimum lies above the maximum");
    }
    // Sets `length_`, which a timer of fixed length gets nowhere else.
    ClearMemory();
  }
  std::string ToText() const override {
    // Both formats share one argument list; the shorter one leaves out {1} and {2}.
    return Format(max_length_ ? "Scope Option: {0}\nMin-Max: {1}-{2}\nLength: {3}\nCounter: {4}"
                              : "Scope Option: {0}\nLength: {3}\nCounter: {4}",
                  scope_, min_length_, max_length_.value_or(0), length_, counter_);
  }

 private:
  void OnOpen(FrameContext& context) override {
    // A random timer must draw a length in its first run even with `Permanent`, so it asks
    // `ShouldRoll`. The last argument tells whether the time had run out, which is false after a
    // run that was cancelled halfway.
    if (!(max_length_ ? ShouldRoll : ShouldClear)(*this, context, scope_, counter_ >= length_)) {
      return;
    }
    counter_ = 0;
    if (!max_length_) return;
    // The roll takes a signed bound, so a larger span is cut to the greatest `int32_t` instead of
    // turning negative. For 101 to 150 the span is 49, the roll 0 to 48, and the length 101 to
    // 149.
    const uint32_t span =
        std::min<uint32_t>(*max_length_ - min_length_, std::numeric_limits<int32_t>::max());
    length_ = min_length_ + static_cast<uint32_t>(RollBelow(static_cast<int32_t>(span)));
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    // Counting stops at the full length, so the counter of a timer that is never cleared doesn't
    // grow on. With a length of 0 the first update succeeds.
    if (counter_ < length_) counter_ += context.DeltaTime;
    return counter_ < length_ ? Running : Success;
  }
  void ClearMemory() override {
    // A random timer has no length until `OnOpen` has drawn one.
    length_ = max_length_ ? 0 : min_length_;
    counter_ = 0;
  }
  void AddMemory(StateHash& hash) const override { hash.Add(length_, counter_); }

  ScopeOption scope_;
  uint32_t min_length_;
  std::optional<uint32_t> max_length_;
  uint32_t length_ = 0;
  uint32_t counter_ = 0;
};

// Decorators

/// Replaces the child's result once the child has ended.
class SignalMapNode final : public DecoratorNode<SignalMapNode> {
 public:
  // A replacement may itself be `Running`: `WaitUntilFailNode` maps success to it, so its own run
  // goes on while the child begins a new one.
  SignalMapNode(ProcessSignal on_success, ProcessSignal on_failure)
      : on_success_(on_success), on_failure_(on_failure) {}

 private:
  ProcessSignal OnUpdate(FrameContext& context) override {
    const ProcessSignal signal = GetChild().ProcessNode(context);
    if (signal == Running) return Running;
    return signal == Success ? on_success_ : on_failure_;
  }

  ProcessSignal on_success_;
  ProcessSignal on_failure_;
};

/// Runs its child `repetition` times within one update, unless the child keeps running.
class RepeaterNode final : public DecoratorNode<RepeaterNode> {
 public:
  explicit RepeaterNode(int32_t repetition) : repetition_(repetition) {}
  std::string ToText() const override { return Format("Repetition: {0}", repetition_); }

 private:
  ProcessSignal OnUpdate(FrameContext& context) override {
    // The result if `repetition_` is 0 or negative, as no pass runs then.
    ProcessSignal signal = Failure;
    // `pass` isn't kept between updates, so after a running child the count begins again. With 3
    // repetitions and the answers S, R, S, S, F, the first update stops at R, and the second makes
    // three passes and returns the last result, F. A failure in an earlier pass doesn't stop the
    // loop.
    for (int32_t pass = 0; pass < repetition_ && signal != Running; pass++) {
      signal = GetChild().ProcessNode(context);
    }
    return signal;
  }

  int32_t repetition_;
};

// Succeeds once its child fails, and never fails itself. If the child succeeds in all passes of an
// update, the node returns `Running` and tries again in the next one.
class RepeatUntilFailNode final : public DecoratorNode<RepeatUntilFailNode> {
 private:
  /// A child that never fails must not block the battle.
  static constexpr int MAX_PASSES = 100;

  ProcessSignal OnUpdate(FrameContext& context) override {
    // Lets the loop begin; the first pass replaces it with a real result.
    ProcessSignal signal = Success;
    for (int pass = 0; pass < MAX_PASSES && signal == Success; pass++) {
      signal = GetChild().ProcessNode(context);
    }
    return signal == Failure ? Success : Running;
  }
};

/// Runs its child until `limit` of the child's updates were counted, and then fails instead.
class LimiterNode final : public DecoratorNode<LimiterNode> {
 public:
  LimiterNode(ScopeOption scope, UpdateOption counted, int32_t limit)
      : scope_(scope), counted_(counted), limit_(limit) {}
  std::string ToText() const override {
    return Format("Scope Option: {0}\nUpdate Option: {1}\nLimit: {2}\nCounter: {3}", scope_,
                  counted_, limit_, counter_);
  }

 private:
  void OnOpen(FrameContext& context) override {
    // With `Instance`, the count is carried over from run to run until it reaches the limit, and
    // the run after that starts from 0.
    if (ShouldClear(*this, context, scope_, counter_ >= limit_)) ClearMemory();
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    // At the limit the child isn't processed at all, so one that was still running gets cancelled.
    // With `Open`, `OnRunning` and a limit of 2, a child that keeps running gives R, R and then F,
    // and the next run counts from 0 again.
    if (counter_ >= limit_) return Failure;
    const ProcessSignal signal = GetChild().ProcessNode(context);
    // Counted after the child has run, so the update that reaches the limit still returns the
    // child's own signal.
    if (Counts(signal)) counter_++;
    return signal;
  }
  bool Counts(ProcessSignal signal) const {
    switch (counted_) {
      case UpdateOption::OnSuccess:
        return signal == Success;
      case UpdateOption::OnFailure:
        return signal == Failure;
      case UpdateOption::OnCompletion:
        return signal != Running;
      case UpdateOption::OnRunning:
        return signal == Running;
      case UpdateOption::OnUpdate:
        break;
    }
    // Reached for `OnUpdate`, which counts whatever the child returns.
    return true;
  }
  void ClearMemory() override { counter_ = 0; }
  void AddMemory(StateHash& hash) const override { hash.Add(counter_); }

  ScopeOption scope_;
  UpdateOption counted_;
  int32_t limit_;
  int32_t counter_ = 0;
};

/// At random either fails, or runs its child and succeeds even if the child fails.
class MemRandomSucceederNode final : public DecoratorNode<MemRandomSucceederNode> {
 public:
  MemRandomSucceederNode(ScopeOption scope, int32_t success_percent)
      : scope_(scope), success_percent_(success_percent) {}
  std::string ToText() const override {
    return Format("Scope Option: {0}\nPercent Success: {1}\nRoll: {2}", scope_, success_percent_,
                  should_process_child_);
  }

 private:
  static constexpr int32_t MAX_ROLL = 100;

  void OnOpen(FrameContext& context) override {
    // A run that is cancelled while its child is running leaves `is_child_running_` set, so with
    // `Instance` the next run keeps the earlier choice.
    if (!ShouldRoll(*this, context, scope_, !is_child_running_)) return;
    // The roll lies between 0 and 100, so 100 percent runs the child each time, and a value of -1
    // never does.
    should_process_child_ = RollBelow(MAX_ROLL + 1) <= success_percent_;
    // If the roll rules out the child, `OnUpdate` returns before it sets this flag. A true left by
    // a cancelled run would then stay in the state hash.
    is_child_running_ = false;
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    if (!should_process_child_) return Failure;
    is_child_running_ = GetChild().ProcessNode(context) == Running;
    return is_child_running_ ? Running : Success;
  }
  void ClearMemory() override { should_process_child_ = is_child_running_ = false; }
  void AddMemory(StateHash& hash) const override {
    hash.Add(should_process_child_, is_child_running_);
  }

  ScopeOption scope_;
  int32_t success_percent_;
  bool should_process_child_ = false;
  bool is_child_running_ = false;
};

// Composites

/// Runs its children in order until one keeps running or returns `stop_at`. With a scope it
/// remembers which child it has reached; without, each update begins with the first child.
class OrderedNode final : public CompositeNode<OrderedNode> {
 public:
  // `stop_at` makes the kind of node: `Success` gives a selector, `Failure` a sequence. With
  // `Running`, neither success nor failure of a child stops the loop, which gives a step node.
  explicit OrderedNode(ProcessSignal stop_at, std::optional<ScopeOption> scope = {})
      : stop_at_(stop_at), scope_(scope) {}
  std::string ToText() const override {
    return scope_ ? Format("Scope Option: {0}\nIndex: {1}", *scope_, index_) : "";
  }

 private:
  void OnOpen(FrameContext& context) override {
    if (scope_ && ShouldClear(*this, context, *scope_, index_ >= GetChildCount())) ClearMemory();
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    // Starting over in each update lets an earlier child take over from a later one that is still
    // running.
    if (!scope_) ClearMemory();
    for (; index_ < GetChildCount(); index_++) {
      const ProcessSignal signal = GetChild(index_).ProcessNode(context);
      // `index_` stays at this child, so with a scope the next update resumes here and skips the
      // children before it.
      if (signal == Running) return Running;
      if (signal != stop_at_) continue;
      // Marks the run as ended. `Instance` then clears at its next run, while `Permanent` runs no
      // child again and returns the result below the loop. The other scopes leave the index at the
      // child that stopped: a `Process` sequence whose second child failed begins its next run
      // with that child, if it is processed again in the next tick.
      if (scope_ == ScopeOption::Permanent || scope_ == ScopeOption::Instance) {
        index_ = GetChildCount();
      }
      return signal;
    }
    // No child has stopped the loop: a selector fails, while a sequence and a step node succeed.
    // The same holds if there are no children.
    return SucceedIf(stop_at_ != Success);
  }
  void ClearMemory() override { index_ = 0; }
  void AddMemory(StateHash& hash) const override { hash.Add(index_); }

  ProcessSignal stop_at_;
  std::optional<ScopeOption> scope_;
  int index_ = 0;
};

/// Runs all children in each update, until enough of them succeed or fail in the same update.
class ParallelNode final : public CompositeNode<ParallelNode> {
 public:
  ParallelNode(int32_t success_threshold, int32_t failure_threshold)
      : success_threshold_(success_threshold), failure_threshold_(failure_threshold) {}
  std::string ToText() const override {
    return Format("Success Threshold: {0}\nFailure Threshold: {1}", success_threshold_,
                  failure_threshold_);
  }

 private:
  ProcessSignal OnUpdate(FrameContext& context) override {
    // Both counts begin anew in each update. A child that ended in an earlier update no longer
    // counts, and is run again.
    int32_t successes = 0;
    int32_t failures = 0;
    for (int i = 0; i < GetChildCount(); i++) {
      const ProcessSignal signal = GetChild(i).ProcessNode(context);
      // Checked after each child, so the order of the children decides which threshold is reached
      // first, and those behind aren't processed any more. With thresholds 2 and 1, a failure of
      // the first child ends the update, and a second child that was running is cancelled. A
      // threshold above the number of children is never reached.
      if (signal == Success && ++successes >= success_threshold_) return Success;
      if (signal == Failure && ++failures >= failure_threshold_) return Failure;
    }
    return Running;
  }

  int32_t success_threshold_;
  int32_t failure_threshold_;
};

/// Runs one child, chosen at random.
class RandomPriorityNode final : public CompositeNode<RandomPriorityNode> {
 public:
  explicit RandomPriorityNode(ScopeOption scope) : scope_(scope) {}
  std::string ToText() const override {
    return Format("Scope Option: {0}\nSelected Index: {1}", scope_, selected_index_);
  }

 private:
  void OnOpen(FrameContext& context) override {
    // The flag is still set after a run that was cancelled while the child ran, so `Instance`
    // returns to the same child without a new draw.
    if (!ShouldRoll(*this, context, scope_, !is_child_running_)) return;
    selected_index_ = RollBelow(GetChildCount());
    is_child_running_ = false;
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    const ProcessSignal signal = GetChild(selected_index_).ProcessNode(context);
    is_child_running_ = signal == Running;
    return signal;
  }
  void ClearMemory() override {
    selected_index_ = 0;
    is_child_running_ = false;
  }
  void AddMemory(StateHash& hash) const override { hash.Add(selected_index_, is_child_running_); }

  ScopeOption scope_;
  int selected_index_ = 0;
  bool is_child_running_ = false;
};

}  // namespace

// Appends the rows and leaves those already in `types` alone. The words in a row's parameter
// string follow the order of the constructor's parameters: for `TimerNode`, first the scope, then
// the length. Rows with a lambda set up a shared class: `InverterNode` is a `SignalMapNode` that
// returns `Failure` for success and `Success` for failure.
void AddLibraryNodes(BehaviorNodeTypes& types) {
  using Row = BehaviorNodeType;
  types.insert(
      types.end(),
      {
          Row::Leaf(
              "ValueNode", [](Entity&, ProcessSignal value) { return value; }, "val", "Value: {0}"),
          Row::Of<HaltNode, ProcessSignal>("HaltNode", "val"),
          Row::Of<TimerNode, ScopeOption, uint32_t>("TimerNode", "scopeOption length"),
          Row::Of<TimerNode, ScopeOption, uint32_t, uint32_t>("RandomTimerNode",
                                                              "scopeOption minLength maxLength"),

          Row::Of("FailerNode", "", [] { return SignalMapNode(Failure, Failure); }),
          Row::Of("InverterNode", "", [] { return SignalMapNode(Failure, Success); }),
          Row::Of("SucceederNode", "", [] { return SignalMapNode(Success, Success); }),
          Row::Of("WaitUntilFailNode", "", [] { return SignalMapNode(Running, Success); }),
          Row::Of("WaitUntilSuccessNode", "", [] { return SignalMapNode(Success, Running); }),
          Row::Of<RepeaterNode, int32_t>("RepeaterNode", "repetition"),
          Row::Of<RepeatUntilFailNode>("RepeatUntilFailNode"),
          Row::Of<LimiterNode, ScopeOption, UpdateOption, int32_t>(
              "LimiterNode", "scopeOption updateOption limit"),
          Row::Of<MemRandomSucceederNode, ScopeOption, int32_t>("MemRandomSucceederNode",
                                                                "scopeOption successPercent"),

          Row::Of("SelectorNode", "", [] { return OrderedNode(Success); }),
          Row::Of("SequenceNode", "", [] { return OrderedNode(Failure); }),
          Row::Of("StepNode", "", [] { return OrderedNode(Running); }),
          Row::Of("MemSelectorNode", "scopeOption",
                  [](ScopeOption scope) { return OrderedNode(Success, scope); }),
          Row::Of("MemSequenceNode", "scopeOption",
                  [](ScopeOption scope) { return OrderedNode(Failure, scope); }),
          Row::Of("MemStepNode", "scopeOption",
                  [](ScopeOption scope) { return OrderedNode(Running, scope); }),
          Row::Of<ParallelNode, int32_t, int32_t>("ParallelNode",
                                                  "successThreshold failureThreshold"),
          Row::Of<RandomPriorityNode, ScopeOption>("RandomPriorityNode", "scopeOption"),
      });
}

}  // namespace Pellix
