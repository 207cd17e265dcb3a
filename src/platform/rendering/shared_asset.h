#pragma once

#include "platform/rendering/graphics_asset.h"

namespace Pellix::inline Platform {

/// An asset that a component shares with others, until it asks for a copy of its own. The copy goes
/// with the component.
template <class T>
class SharedAsset {
 public:
  SharedAsset() = default;
  SharedAsset(const Ref<T>& shared) : shown_(shared) {}
  /// A copied component gets its own copy as well.
  SharedAsset(const SharedAsset& other) : shown_(other.shown_) {
    if (other.own_) GetOwn();
  }
  SharedAsset& operator=(const SharedAsset&) = delete;
  SharedAsset(SharedAsset&& other) noexcept
      : shown_(std::exchange(other.shown_, nullptr)), own_(std::exchange(other.own_, nullptr)) {}
  SharedAsset& operator=(SharedAsset&& other) noexcept {
    std::swap(shown_, other.shown_);
    std::swap(own_, other.own_);
    return *this;
  }
  ~SharedAsset() { Platform::Destroy(own_); }

  /// The own copy if there is one.
  const Ref<T>& Get() const { return shown_; }
  /// Null stays null.
  const Ref<T>& GetOwn() {
    if (shown_ && shown_ != own_) shown_ = own_ = CreateAsset<T>(*shown_);
    return shown_;
  }

 private:
  Ref<T> shown_;
  Ref<T> own_;
};

}  // namespace Pellix::inline Platform
