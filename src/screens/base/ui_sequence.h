#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/utils/easing.h"
#include "core/vantor.h"
#include "ui/framework/anim_command.h"
#include "ui/framework/elements.h"

// Animations of screens as steps, in sequence or in parallel. They have no clock: their owner calls
// `OnUpdate` in each frame. A step's callback may change or end its sequence, or end its group.

namespace Vantor {

class UiSequenceStep {
 public:
  virtual ~UiSequenceStep() = default;

  /// May be called more than once.
  virtual void OnStart() { is_started_ = true; }
  virtual void OnUpdate(float /*dt*/) {}
  /// Applies the step's final state, whether it has run or not.
  virtual void OnEnd() {}

  virtual bool IsDone() const = 0;
  bool IsStarted() const { return is_started_; }

 private:
  bool is_started_ = false;
};

/// Shared, since a meter and the group that plays it both hold its sequence.
using UiStep = std::shared_ptr<UiSequenceStep>;

/// Plays steps one after the other. An update ends a step that is done, and starts the next one.
class UiSequence final : public UiSequenceStep {
 public:
  UiSequence() = default;
  explicit UiSequence(std::deque<UiStep> steps, std::function<void()> on_end = {})
      : playlist_(std::move(steps)), on_end_(std::move(on_end)) {}

  /// A step that is added to an empty sequence starts at once.
  void Enqueue(UiStep step);
  template <class T, class... Arguments>
  void Enqueue(Arguments&&... arguments) {
    Enqueue(std::make_shared<T>(std::forward<Arguments>(arguments)...));
  }
  /// `on_end` is called once, by `OnEnd`, but not when the last step is done. Ignored if empty.
  void SetEndCallback(std::function<void()> on_end);
  void Start() { OnStart(); }
  /// Skips to the end of all steps.
  void End() { OnEnd(); }
  /// Removes the steps without ending them.
  void Clear() { playlist_.clear(); }

  void OnStart() override;
  void OnUpdate(float dt) override;
  void OnEnd() override;
  bool IsDone() const override { return playlist_.empty(); }

 private:
  std::deque<UiStep> playlist_;
  std::function<void()> on_end_;
};

/// Plays steps in parallel.
class UiSequenceGroup final : public UiSequenceStep {
 public:
  explicit UiSequenceGroup(std::vector<UiStep> steps) : steps_(std::move(steps)) {}

  void OnStart() override;
  void OnUpdate(float dt) override;
  void OnEnd() override;
  bool IsDone() const override { return steps_.empty(); }

 private:
  std::vector<UiStep> steps_;
};

/// Waits for `duration` seconds. Counts as done until it is started.
class UiSequenceTimedStep : public UiSequenceStep {
 public:
  explicit UiSequenceTimedStep(float duration) : duration_(duration) {}

  void OnStart() override;
  void OnUpdate(float dt) override;
  bool IsDone() const final { return timer_ <= 0; }

  float GetDuration() const { return duration_; }
  /// 0 to 1.
  float GetPercentComplete() const { return duration_ == 0 ? 1 : 1 - timer_ / duration_; }

 private:
  float duration_;
  float timer_ = 0;
};

/// Passes an interpolated value to a callback in each update, and the target at the end.
class UiSequenceTween final : public UiSequenceTimedStep {
 public:
  UiSequenceTween(float duration, std::function<void(float)> callback, float start_value,
                  float target_value, EaseType easing_type = EaseType::Linear);

  float TargetValue;
  EaseType EasingType;

  void OnStart() override;
  void OnUpdate(float dt) override;
  void OnEnd() override;

 private:
  std::function<void(float)> callback_;
  float start_value_;
  float current_value_;
};

/// Sends a command to an element's animator, and waits.
class UiSequenceAnimator final : public UiSequenceTimedStep {
 public:
  UiSequenceAnimator(float duration, IElement& element, AnimCommand command)
      : UiSequenceTimedStep(duration), element_(&element), command_(std::move(command)) {}

  void OnStart() override;
  void OnEnd() override;

 private:
  Ref<IElement> element_;
  AnimCommand command_;
};

/// Sets a label's text, and waits.
class UiSequenceLabel final : public UiSequenceTimedStep {
 public:
  UiSequenceLabel(float duration, ILabel& label, std::string text)
      : UiSequenceTimedStep(duration), label_(&label), text_(std::move(text)) {}

  void OnStart() override;
  void OnEnd() override;

 private:
  Ref<ILabel> label_;
  std::string text_;
};

/// Waits, and calls back once.
class UiSequenceTimedCallback final : public UiSequenceTimedStep {
 public:
  UiSequenceTimedCallback(float duration, std::function<void()> callback)
      : UiSequenceTimedStep(duration), callback_(std::move(callback)) {}

  void OnEnd() override;

 private:
  std::function<void()> callback_;
};

}  // namespace Vantor
