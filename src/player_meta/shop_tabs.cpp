/*
 * Picks the store behind a shop tab from content constants and, for tabs other than Featured and
 * Currency, from the player's tutorial progress and the first store's remaining stock.
 */
#include "player_meta/shop_tabs.h"

#include <algorithm>

#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/store_offers.h"
#include "player_model/tutorial_ids.h"

namespace Vantor {

// A store with no items at all also counts as sold out, so `GetStoreUid` passes over it.
bool IsSoldOut(std::string_view store) {
  return std::ranges::none_of(PlayerMetaUtils::GetStoreItems(store), [&](const auto& item) {
    return PlayerMetaUtils::IsStoreItemInStock(store, item->ItemUid, item->Quantity,
                                               item->StoreIndex, item->Stock, 1);
  });
}

std::string_view GetStoreUid(ShopTabType type) {
  namespace GameConstants = TarvoShared::GameConstants;
  using PlayerMetaUtils::HasCompletedTutorial;
  using TarvoShared::ConstantUtils::Get;
  if (type == ShopTabType::Featured) return Get(GameConstants::STORE_TAB_DEFAULT_FEATURED);
  if (type == ShopTabType::Currency) return Get(GameConstants::STORE_TAB_DEFAULT_CURRENCY);
  constexpr const char* kFormerStore3Tutorial = "Script_tutorial_fue_store3_v2_c1_intro";
  // Completing either tutorial is enough to move past the first store; its stock is looked up only
  // while both are incomplete.
  if (!HasCompletedTutorial(kFormerStore3Tutorial) &&
      !HasCompletedTutorial(TutorialIds::STORE3_TUTORIAL_INTRO)) {
    const std::string_view first = Get(GameConstants::STORE_TAB_FUE_CHEST);
    // A player who quit between the purchase and the tutorial's end finds this store sold out, so
    // another one is shown.
    if (!IsSoldOut(first)) return first;
  }
  // Also reached with both tutorials above incomplete, if the first store is sold out;
  // `STORE_TAB_FUE2_CHEST` then applies until `STORE4_TUTORIAL_INTRO` is completed.
  return Get(HasCompletedTutorial(TutorialIds::STORE4_TUTORIAL_INTRO)
                 ? GameConstants::STORE_TAB_DEFAULT_CHEST
                 : GameConstants::STORE_TAB_FUE2_CHEST);
}

}  // namespace Vantor
