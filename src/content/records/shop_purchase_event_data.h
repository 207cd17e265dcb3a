#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "platform/scenes/object.h"

namespace Vantor {

namespace TarvoShared {
struct Loot;
struct StorePurchasable;
}  // namespace TarvoShared

/// A purchase with the game's own currencies: the argument of `ShopPurchase::OnPurchase`, and then
/// the payload of `ShopItemPurchased`.
struct ShopPurchaseEventData : Pellix::Object {
  /// Sets the item, and leaves everything else as it is.
  void Set(std::shared_ptr<const TarvoShared::StorePurchasable> shop_item) {
    ShopItem = std::move(shop_item);
  }
  void Reset() { *this = {}; }

  std::shared_ptr<const TarvoShared::StorePurchasable> ShopItem;
  bool IsRestockPurchase = false;  // Buys a sold-out offer at its restock price.
  bool IsPackPurchase = false;
  // These callbacks may outlive their screen, so they must hold it weakly.
  /// Called if nothing is bought, since the player goes to the shop for more currency.
  std::function<void()> NotEnoughGoToStoreCallback;
  /// Called if nothing is bought for any other reason.
  std::function<void()> NotEnoughCancelCallback;
  /// Set after the purchase.
  std::vector<std::shared_ptr<const TarvoShared::Loot>> LootGained;
  bool IsBuyingAgain = false;  // Bought on the screen that has just opened a crate.
};

}  // namespace Vantor
