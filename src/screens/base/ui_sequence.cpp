/*
 * Plays steps by frame updates: a sequence keeps its current step at the front of a queue, a group
 * updates its steps side by side, and timed steps count down from their duration. A step that runs
 * out is ended by the following update, not by the one that finished it. `OnEnd` can also reach
 * steps that never started, so it must work without `OnStart`.
 */
#include "screens/base/ui_sequence.h"

#include <algorithm>

namespace Vantor {

// Steps are called through a copy of their pointer, since their callbacks may remove them.

void UiSequence::Enqueue(UiStep step) {
  playlist_.push_back(std::move(step));
  if (playlist_.size() == 1) UiStep(playlist_.front())->OnStart();
}

void UiSequence::SetEndCallback(std::function<void()> on_end) {
  if (on_end) on_end_ = std::move(on_end);
}

void UiSequence::OnStart() {
  UiSequenceStep::OnStart();
  // Restarts the front step even if `Enqueue` has started it already. An empty sequence ends at
  // once, so its end callback still runs.
  IsDone() ? OnEnd() : UiStep(playlist_.front())->OnStart();
}

void UiSequence::OnUpdate(float dt) {
  if (IsDone()) return;
  const UiStep step = playlist_.front();
  if (!step->IsDone()) return step->OnUpdate(dt);
  step->OnEnd();
  // If `OnEnd` has cleared or refilled the queue, the front is another step, already started by
  // `Enqueue`, and popping would lose it.
  if (IsDone() || playlist_.front() != step) return;
  playlist_.pop_front();
  if (!IsDone()) UiStep(playlist_.front())->OnStart();
}

void UiSequence::OnEnd() {
  while (!IsDone()) {
    // Taken off before it is ended, so a callback that calls `End` can't end the same step twice.
    const UiStep step = std::move(playlist_.front());
    playlist_.pop_front();
    step->OnEnd();
  }
  if (const auto on_end = std::exchange(on_end_, nullptr)) on_end();
}

void UiSequenceGroup::OnStart() {
  UiSequenceStep::OnStart();
  for (const UiStep& step : std::vector(steps_)) step->OnStart();
}

void UiSequenceGroup::OnUpdate(float dt) {
  // Backwards, since done steps are removed. If a callback calls `OnEnd`, no steps are left.
  for (size_t i = steps_.size(); i-- > 0 && !IsDone();) {
    const UiStep step = steps_[i];
    if (step->IsDone()) {
      steps_.erase(steps_.begin() + static_cast<ptrdiff_t>(i));
      step->OnEnd();
    } else {
      step->OnUpdate(dt);
    }
  }
}

void UiSequenceGroup::OnEnd() {
  if (!IsStarted()) OnStart();
  for (const UiStep& step : std::exchange(steps_, {})) step->OnEnd();
}

void UiSequenceTimedStep::OnStart() {
  UiSequenceStep::OnStart();
  timer_ = duration_;
}

// Stops at 0, so a long frame can't push `GetPercentComplete` past 1.
void UiSequenceTimedStep::OnUpdate(float dt) { timer_ = std::max(timer_ - dt, 0.0F); }

UiSequenceTween::UiSequenceTween(float duration, std::function<void(float)> callback,
                                 float start_value, float target_value, EaseType easing_type)
    : UiSequenceTimedStep(duration),
      TargetValue(target_value),
      EasingType(easing_type),
      callback_(std::move(callback)),
      start_value_(start_value),
      current_value_(start_value) {}

void UiSequenceTween::OnStart() {
  UiSequenceTimedStep::OnStart();
  // A restart goes on from the value reached last, not from the constructor's start value.
  start_value_ = current_value_;
}

void UiSequenceTween::OnUpdate(float dt) {
  UiSequenceTimedStep::OnUpdate(dt);
  // A copy, since the callback may end this tween, which empties `callback_` during the call.
  const auto callback = callback_;
  if (!callback) return;
  const EasingDelegate ease = Easing::GetDelegate(EasingType);
  // The third argument is the distance, not the target: from 10 to 20 at half time, linear easing
  // gets 0.5, 10, 10 and 1, and gives 15.
  current_value_ = (ease ? ease : Easing::Linear)(GetPercentComplete(), start_value_,
                                                  TargetValue - start_value_, 1);
  callback(current_value_);
}

void UiSequenceTween::OnEnd() {
  current_value_ = TargetValue;
  if (const auto callback = std::exchange(callback_, nullptr)) callback(TargetValue);
}

void UiSequenceAnimator::OnStart() {
  UiSequenceTimedStep::OnStart();
  if (element_) command_.GiveTo(*element_);
}

void UiSequenceAnimator::OnEnd() {
  // Sends the command only if the step was skipped before its start, so it isn't sent twice.
  if (!IsStarted()) OnStart();
}

void UiSequenceLabel::OnStart() {
  UiSequenceTimedStep::OnStart();
  if (label_) label_->SetText(text_);
}

void UiSequenceLabel::OnEnd() {
  if (const Ref<ILabel> label = std::exchange(label_, nullptr)) label->SetText(text_);
}

void UiSequenceTimedCallback::OnEnd() {
  if (const auto callback = std::exchange(callback_, nullptr)) callback();
}

}  // namespace Vantor
