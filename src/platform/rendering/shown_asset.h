#pragma once

#include "platform/rendering/graphics_asset.h"

namespace Pellix::inline Platform {

/// A component's reference to an asset that it shows. Several components may show the same asset. A
/// copy made by `GetOwn` is destroyed with its last `ShownAsset`.
template <class T>
class ShownAsset {
 public:
  ShownAsset() = default;
  ShownAsset(const Ref<T>& asset) : asset_(asset) {
    if (asset_) asset_->users_++;
  }
  ShownAsset(const ShownAsset& other) : ShownAsset(other.asset_) {}
  ShownAsset(ShownAsset&& other) noexcept : asset_(std::exchange(other.asset_, nullptr)) {}
  ShownAsset& operator=(ShownAsset other) noexcept {
    std::swap(asset_, other.asset_);
    return *this;
  }
  ~ShownAsset() {
    if (asset_ && --asset_->users_ == 0 && asset_->is_own_copy_) asset_->Destroy();
  }

  const Ref<T>& Get() const { return asset_; }
  /// This component's own copy of the asset, created if there is none yet; null stays null.
  const Ref<T>& GetOwn() {
    const bool is_own = asset_ && asset_->is_own_copy_ && asset_->users_ == 1;
    if (asset_ && !is_own) {
      ShownAsset copy(CreateAsset<T>(*asset_));
      copy.asset_->is_own_copy_ = true;
      copy.asset_->origin_ = std::make_shared<ShownAsset>(*this);
      *this = std::move(copy);
    }
    return asset_;
  }

 private:
  Ref<T> asset_;
};

}  // namespace Pellix::inline Platform
