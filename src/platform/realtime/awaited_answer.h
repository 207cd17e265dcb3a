#pragma once

#include <functional>
#include <vector>

namespace Pellix::inline Platform {

/// An answer from another machine, for which `Application::AwaitAnswers` waits: a manual clock must
/// stand still until the answer has arrived. Main thread only.
class AwaitedAnswer {
 public:
  /// `has_come`: whether the answer has arrived, or none is pending. Called while no frames run, so
  /// it must also resend lost messages and time out.
  explicit AwaitedAnswer(std::function<bool()> has_come);
  AwaitedAnswer(const AwaitedAnswer&) = delete;
  AwaitedAnswer& operator=(const AwaitedAnswer&) = delete;
  ~AwaitedAnswer();

  /// Whether any answer is pending.
  static bool AreMissing();

 private:
  static inline std::vector<AwaitedAnswer*> answers_;
  const std::function<bool()> has_come_;
};

}  // namespace Pellix::inline Platform
