#pragma once

#include "content/records/shop_purchase_event_data.h"

/// How everything in the shop is bought, from wherever it is offered.
namespace Vantor::ShopPurchase {

/// Tells the player if he cannot have it, or first lets him change amethyst for what he lacks. A
/// crate goes on to be opened. Whenever nothing has been bought in the end,
/// `NotEnoughCancelCallback` is called, unless the player has gone on to the shop.
void OnPurchase(const ShopPurchaseEventData& purchase);

}  // namespace Vantor::ShopPurchase
