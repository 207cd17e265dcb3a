#pragma once

#include "content/records/shop_purchase_event_data.h"

/// How everything in the shop is bought, from wherever it is offered.
namespace Vantor::ShopPurchase {

/// Shows the reason if the purchase is impossible, or first lets the player exchange amethyst for
/// the missing money. A crate is opened afterwards. If nothing was bought in the end, calls
/// `NotEnoughCancelCallback`, unless the player has opened the shop.
void OnPurchase(const ShopPurchaseEventData& purchase);

}  // namespace Vantor::ShopPurchase
