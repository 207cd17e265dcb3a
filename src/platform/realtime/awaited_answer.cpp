/*
 * Keeps the addresses of all living objects, which is why they can't be copied, and asks their
 * callbacks in turn until one reports a missing answer.
 */
#include "platform/realtime/awaited_answer.h"

#include <algorithm>
#include <utility>

namespace Pellix::inline Platform {

AwaitedAnswer::AwaitedAnswer(std::function<bool()> has_come) : has_come_(std::move(has_come)) {
  answers_.push_back(this);
}

AwaitedAnswer::~AwaitedAnswer() { std::erase(answers_, this); }

bool AwaitedAnswer::AreMissing() {
  return std::any_of(answers_.begin(), answers_.end(),
                     [](const AwaitedAnswer* answer) { return !answer->has_come_(); });
}

}  // namespace Pellix::inline Platform
