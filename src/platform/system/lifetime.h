#pragma once

#include <memory>
#include <utility>

namespace Pellix::inline Platform {

/// Drops callbacks that run after their owner was destroyed. A member of the owner.
///
///     Ask(lifetime_.Bind([this](Reply& reply) { … }));
class Lifetime {
 public:
  Lifetime() = default;
  Lifetime(const Lifetime&) = delete;
  Lifetime& operator=(const Lifetime&) = delete;

  /// The same callback, which does nothing once this has ended.
  template <class Callback>
  auto Bind(Callback callback) const {
    return [life = std::weak_ptr(life_), callback = std::move(callback)](auto&&... values) {
      if (!life.expired()) callback(std::forward<decltype(values)>(values)...);
    };
  }

  /// Ends what was bound before.
  void Renew() { life_ = std::make_shared<char>(); }

 private:
  std::shared_ptr<const char> life_ = std::make_shared<char>();
};

}  // namespace Pellix::inline Platform
