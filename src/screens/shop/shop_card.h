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

/// Elements that all forms of cards have.
struct ShopCardParts {
  GeneratedElements& Item;
  /// Hidden when all is sold.
  ITemplate<BtnTemplatePurchaseElements> PriceButton;
  IElement& SoldElement;

  // Null where a form lacks them.

  /// How long it will be sold, or be cheaper.
  IElement* TimerElement = nullptr;
  ILabel* TimerLabel = nullptr;
  /// When the shelf will be filled up.
  ILabel* RefreshLabel = nullptr;
  /// The card itself if tokens pay for the offer, in place of a price.
  const TemplateStoreCardTallElements* CodeCard = nullptr;

  IButton& GetBuyButton() const {
    return CodeCard ? CodeCard->GetCodeBtnButton() : PriceButton.GetInstance().GetPrimaryButton();
  }
};

/// Shows an offer, and what has become of it.
class ShopCard {
 public:
  using Offer = std::shared_ptr<const TarvoShared::StorePurchasable>;
  using OnPurchase = std::function<void(const ShopPurchaseEventData&)>;

  ShopCard(const ShopCardParts& parts, Offer offer, OnPurchase on_purchase);
  ShopCard(const ShopCard&) = delete;
  ShopCard& operator=(const ShopCard&) = delete;

  /// Once a second, and when the player's money has changed. `refresh_time` is empty for a shelf
  /// that is never filled up.
  void Update(std::string_view refresh_time);

  const Offer& GetOffer() const { return offer_; }
  GeneratedElements& GetItem() const { return parts_.Item; }
  /// The player has enough tokens for it.
  bool IsBadgeReady() const { return is_code_eligible_; }

  /// The picture comes from the content server, and may need a moment.
  void ShowHero(const TarvoShared::StoreBundle& bundle, ISpriteImage& image);

  /// Behind its picture; destroyed with the card.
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

/// The card in the form that suits the offer, which then stands in a list. `on_details` is for
/// crates, and may be empty.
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
