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

/// A purchase in the game's own currency, on its way from a card of the shop to the shop itself and
/// to those who are told of it. A card uses one for all its purchases.
struct ShopPurchaseEventData : Pellix::Object {
  /// Leaves everything else as it is.
  void Set(std::shared_ptr<const TarvoShared::StorePurchasable> shop_item) {
    ShopItem = std::move(shop_item);
  }
  void Reset() { *this = {}; }

  std::shared_ptr<const TarvoShared::StorePurchasable> ShopItem;
  bool IsRestockPurchase = false;  // The offer is sold out, and paid for anew.
  bool IsPackPurchase = false;
  // For a player who cannot pay. They outlive the purchase, so must hold their screen weakly.
  std::function<void()> NotEnoughGoToStoreCallback;
  std::function<void()> NotEnoughCancelCallback;
  std::vector<std::shared_ptr<const TarvoShared::Loot>> LootGained;
  bool IsBuyingAgain = false;  // From the screen on which a crate has just been opened.
};

}  // namespace Vantor
