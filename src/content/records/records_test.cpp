/*
 * Checks what the records do beyond holding values: which fields a purchase keeps or releases, and
 * which a notification leaves empty.
 */
#include <gtest/gtest.h>

#include "content/records/mission_model.h"
#include "content/records/notification.h"
#include "content/records/shop_purchase_event_data.h"
#include "player_model/rules/store_offers.h"

namespace Vantor {
namespace {

TEST(ShopPurchaseEventData, KeepsItsFlagsWhenANewOfferIsSetButNotAfterAReset) {
  const auto offer = std::make_shared<TarvoShared::StoreItem>();
  const auto mission = std::make_shared<MissionModel>();
  ShopPurchaseEventData purchase;
  purchase.IsPackPurchase = true;
  // The callback owns a reference to the mission, so the count below returns to 1 only if Reset
  // destroys the callback too.
  purchase.NotEnoughCancelCallback = [mission] {};
  purchase.Set(offer);
  EXPECT_TRUE(purchase.IsPackPurchase);
  EXPECT_EQ(purchase.ShopItem, offer);

  purchase.Reset();
  EXPECT_FALSE(purchase.IsPackPurchase);
  // Only the local pointer is left, so the purchase no longer keeps the offer alive.
  EXPECT_EQ(offer.use_count(), 1);
  EXPECT_EQ(mission.use_count(), 1);
}

TEST(Notification, HasNeitherSoundNorKeyNorObjectIfReportedByTheDevice) {
  const Notification shown("crate", "Your crate is here", Pellix::DateTime());
  EXPECT_EQ(shown.Message, "Your crate is here");
  EXPECT_EQ(shown.SoundName + shown.Key + shown.ObjectId, "");
}

}  // namespace
}  // namespace Vantor
