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

// Animations of screens as steps, one after the other or side by side. They have no clock: their
// owner calls `OnUpdate` in each frame. A step's callback may clear, end or extend what holds it.

namespace Vantor {

class UiSequenceStep {
 public:
  virtual ~UiSequenceStep() = default;

  /// May come more than once.
  virtual void OnStart() { is_started_ = true; }
  virtual void OnUpdate(float /*dt*/) {}
  /// Leaves things as they are at its end, whether it has run or not.
  virtual void OnEnd() {}

  virtual bool IsDone() const = 0;
  bool IsStarted() const { return is_started_; }

 private:
  bool is_started_ = false;
};

/// Shared, since a meter and the group that plays it both hold its sequence.
using UiStep = std::shared_ptr<UiSequenceStep>;

/// One after the other. A step that is done is ended by the next update, which starts its
/// successor.
class UiSequence final : public UiSequenceStep {
 public:
  UiSequence() = default;
  explicit UiSequence(std::deque<UiStep> steps, std::function<void()> on_end = {})
      : playlist_(std::move(steps)), on_end_(std::move(on_end)) {}

  /// The first of an empty sequence starts at once.
  void Enqueue(UiStep step);
  template <class T, class... Arguments>
  void Enqueue(Arguments&&... arguments) {
    Enqueue(std::make_shared<T>(std::forward<Arguments>(arguments)...));
  }
  /// Called once, by `End`: not by running out of steps. An empty one changes nothing.
  void SetEndCallback(std::function<void()> on_end);
  void Start() { OnStart(); }
  /// Skips to the end of all steps.
  void End() { OnEnd(); }
  /// Drops the steps as they are.
  void Clear() { playlist_.clear(); }

  void OnStart() override;
  void OnUpdate(float dt) override;
  void OnEnd() override;
  bool IsDone() const override { return playlist_.empty(); }

 private:
  std::deque<UiStep> playlist_;
  std::function<void()> on_end_;
};

/// Side by side.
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

/// Waits so many seconds. It counts as done until it is started.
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

/// Tells a value on its way, and the target once more at its end.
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

/// Gives its command when it starts, and waits.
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

/// Sets its text when it starts, and waits.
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
