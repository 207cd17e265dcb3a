#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/input/reaction_time.h"
#include "screens/shop/shop_card.h"

namespace Vantor {

/// A store's offers, as cards in a list. The tab's owner must call `Update` once a second to keep
/// the cards up to date.
class ShopTab {
 public:
  struct Options {
    /// Whether to show small cards, grouped by the offers' tags, instead of tall ones.
    bool IsFeatured = false;
    /// Shown in place of an empty list; may be null.
    Ref<IElement> RestockNotice = {};
    /// Shows the details of a crate; may be empty.
    std::function<void(const TarvoShared::StoreItem&)> OnDetails = {};
    /// Called before a purchase, to close a popup that shows this shelf. May destroy this. May be
    /// empty.
    std::function<void()> OnLeave = {};
  };

  /// `templates` must outlive this.
  ShopTab(std::string_view store, IListBox& list, const ShopTemplates& templates, Options options);
  ShopTab(const ShopTab&) = delete;
  ShopTab& operator=(const ShopTab&) = delete;
  ~ShopTab() { Clear(); }

  /// `refresh_time`: the time until the shelf is restocked; empty if it never is.
  void Update(std::string_view refresh_time);

  const std::string& GetStoreUid() const { return store_; }
  /// Scrolls to the item's first card, if any, in the next frame.
  void ScrollToItem(std::string_view item_uid);

 private:
  using Offers = std::vector<std::shared_ptr<TarvoShared::StorePurchasable>>;

  /// Up to three small offers below a title.
  struct StackedCardHolder {
    static constexpr int MAX_NUM_CARDS = 3;

    std::string Tag;
    TemplateStoreDatatapesElements* Elements;
    std::vector<const ShopCard*> Cards = {};
  };

  /// Offers that can be bought, and sold-out ones whose cards the player still sees.
  Offers GetOffers() const;
  void Show(const Offers& offers);
  void UpdateCards() const;
  void OnBuyClicked(const ShopPurchaseEventData& purchase);
  void Clear();
  std::unique_ptr<ShopCard> CreateCard(const std::shared_ptr<TarvoShared::StorePurchasable>& offer);
  StackedCardHolder& GetStackedCardHolder(std::string_view tag);
  void AddVfx(const TarvoShared::StoreItem& item, ShopCard& card, IElement& picture) const;
  void ScrollTo(const ShopCard& card);
  Routine ScrollToTarget(Ref<GeneratedElements> target) const;

  const std::string store_;
  const Ref<IListBox> list_;
  const ShopTemplates& templates_;
  const Options options_;
  std::vector<std::unique_ptr<ShopCard>> cards_;
  std::vector<StackedCardHolder> holders_;
  std::string refresh_time_;
  /// Runs after a purchase, so that a double click doesn't buy twice.
  TrueTimer pause_;
  /// Ignores clicks that were meant for the previous screen, such as a crate's.
  ReactionTime reaction_time_;
  OwnedRoutine scroll_;
  EventObservers events_;
};

}  // namespace Vantor
