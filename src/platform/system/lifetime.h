#pragma once

#include <memory>
#include <utility>

namespace Pellix::inline Platform {

/// Suppresses callbacks that come after their owner was destroyed. Make it a member of the owner.
///
///     Ask(lifetime_.Bind([this](Reply& reply) { … }));
class Lifetime {
 public:
  Lifetime() = default;
  Lifetime(const Lifetime&) = delete;
  Lifetime& operator=(const Lifetime&) = delete;

  /// Wraps `callback` so that it does nothing once this object is destroyed.
  template <class Callback>
  auto Bind(Callback callback) const {
    return [life = std::weak_ptr(life_), callback = std::move(callback)](auto&&... values) {
      if (!life.expired()) callback(std::forward<decltype(values)>(values)...);
    };
  }

  /// Disables all callbacks that were bound before.
  void Renew() { life_ = std::make_shared<char>(); }

 private:
  std::shared_ptr<const char> life_ = std::make_shared<char>();
};

}  // namespace Pellix::inline Platform
