#pragma once

#include <functional>
#include <utility>

namespace Pellix::inline Platform {

/// A registration that ends with this object. Keep it as a member of the object that is called, so
/// that a destroyed object is never called.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : end_(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      End();
      end_ = std::exchange(other.end_, nullptr);
    }
    return *this;
  }
  ~Subscription() { End(); }

  /// Ends the registration early; further calls do nothing.
  void End() {
    if (const auto end = std::exchange(end_, nullptr)) end();
  }

 private:
  std::function<void()> end_;
};

}  // namespace Pellix::inline Platform
