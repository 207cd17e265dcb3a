#pragma once

#include <functional>
#include <vector>

namespace Pellix::inline Platform {

/// A pending answer from another machine. A manual clock must stand still until it has arrived. For
/// the main thread.
class AwaitedAnswer {
 public:
  /// `has_come` looks for it, and does for that what else a frame would do: repeat what is lost,
  /// and give up in time. It must hold too while nothing is awaited.
  explicit AwaitedAnswer(std::function<bool()> has_come);
  AwaitedAnswer(const AwaitedAnswer&) = delete;
  AwaitedAnswer& operator=(const AwaitedAnswer&) = delete;
  ~AwaitedAnswer();

  /// Whether any has not come yet.
  static bool AreMissing();

 private:
  static inline std::vector<AwaitedAnswer*> answers_;
  const std::function<bool()> has_come_;
};

}  // namespace Pellix::inline Platform
