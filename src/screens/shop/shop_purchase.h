#pragma once

#include "content/records/shop_purchase_event_data.h"

/// Purchases of the shop's offers, on any screen.
namespace Vantor::ShopPurchase {

/// Buys an offer, and opens it if it is a crate. First lets the player exchange amethyst for
/// missing money, if possible. Shows a message if the offer is gone. If nothing was bought, calls
/// `NotEnoughCancelCallback`, unless the player has gone to the shop.
void OnPurchase(const ShopPurchaseEventData& purchase);

}  // namespace Vantor::ShopPurchase
