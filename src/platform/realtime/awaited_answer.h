#pragma once

#include <functional>
#include <vector>

namespace Pellix::inline Platform {

/// A pending answer from another machine. A manual clock must stand still until the answer has
/// arrived. Main thread only.
class AwaitedAnswer {
 public:
  /// `has_come` checks for the answer, and does what a frame would otherwise do for it: resend lost
  /// messages, and time out. It must also return true while no answer is pending.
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
