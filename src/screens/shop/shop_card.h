#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "content/records/shop_purchase_event_data.h"
#include "platform/system/lifetime.h"
#include "player_model/rules/store_offers.h"
#include "screens/shop/shop_templates.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// The elements of a shop card of any form.
struct ShopCardParts {
  GeneratedElements& Item;
  /// Hidden once the offer is sold out and can't be restocked.
  ITemplate<BtnTemplatePurchaseElements> PriceButton;
  IElement& SoldElement;

  // Null for forms of card without these elements.

  /// Shows how long the offer or its lower price lasts.
  IElement* TimerElement = nullptr;
  ILabel* TimerLabel = nullptr;
  /// Shows when the shelf will be restocked.
  ILabel* RefreshLabel = nullptr;
  /// The card itself if the offer is paid with tokens; `PriceButton` is hidden then.
  const TemplateStoreCardTallElements* CodeCard = nullptr;

  IButton& GetBuyButton() const {
    return CodeCard ? CodeCard->GetCodeBtnButton() : PriceButton.GetInstance().GetPrimaryButton();
  }
};

/// Shows an offer and its current state.
class ShopCard {
 public:
  using Offer = std::shared_ptr<const TarvoShared::StorePurchasable>;
  using OnPurchase = std::function<void(const ShopPurchaseEventData&)>;

  ShopCard(const ShopCardParts& parts, Offer offer, OnPurchase on_purchase);
  ShopCard(const ShopCard&) = delete;
  ShopCard& operator=(const ShopCard&) = delete;

  /// Call this once a second, and after a purchase. `refresh_time`: the text for the time until the
  /// shelf is restocked; empty if it never is.
  void Update(std::string_view refresh_time);

  const Offer& GetOffer() const { return offer_; }
  GeneratedElements& GetItem() const { return parts_.Item; }
  /// Whether the player can now buy the offer with his tokens.
  bool IsBadgeReady() const { return is_code_eligible_; }

  /// Loads the hero's picture from the content server; `image` is hidden meanwhile.
  void ShowHero(const TarvoShared::StoreBundle& bundle, ISpriteImage& image);

  /// The effect around the offer's picture; destroyed with the card.
  std::unique_ptr<GeneratedElements> Vfx;

 private:
  void ShowTimeLeft() const;
  void ShowCost() const;
  void ShowCodes(const TemplateStoreCardTallElements& card);
  void OnBuyClicked() const;

  const ShopCardParts parts_;
  const Offer offer_;
  const OnPurchase on_purchase_;
  AtlasHold hero_atlas_;
  bool is_sold_out_ = false;
  bool is_code_eligible_ = false;
  Lifetime lifetime_;
};

/// Fills a card with an offer. Each form of card has its own function. `on_details` shows a
/// crate's details, and may be empty.
namespace ShopCardForms {

ShopCardParts FillTall(TemplateStoreCardTallElements& card, const ShopCard::Offer& offer,
                       const std::function<void(const TarvoShared::StoreItem&)>& on_details);
ShopCardParts FillPack(TemplateStoreDatatapePackElements& card, const TarvoShared::StoreItem& item);
ShopCardParts FillItem(TemplateItemDatatapeElements& card, const TarvoShared::StoreItem& item);
ShopCardParts FillBundle(TemplateStoreCardDoubleElements& card,
                         const TarvoShared::StoreBundle& bundle,
                         const TemplateLoader<TemplateRewardHDescElements>& row);

}  // namespace ShopCardForms
}  // namespace Vantor
