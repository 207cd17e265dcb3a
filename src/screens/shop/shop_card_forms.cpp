// Fills the different forms of shop cards with offers.

#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "platform/text/format.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/loot_rules.h"
#include "screens/shop/shop_card.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::ShopCardForms {

namespace {

using TarvoShared::StoreBundle;
using TarvoShared::StoreItem;
using TarvoShared::View;

std::string GetText(std::string_view id, const auto&... arguments) {
  return Service::GetLang().Get(id, arguments...);
}

struct Caption {
  std::string Name;
  std::string Description;
};

/// Describes the item, since the card only has the character's name. Falls back to the description
/// of the character.
std::string DescribeItemOf(std::string_view character, const StoreItem& item) {
  // The text is looked up by a built key, so an item with the uid "abc" asks for
  // "description_abc". GetOptional serves only as a test of whether that key has a text; the real
  // lookup is in the next line.
  const std::string id = Format("description_{0}", View(item.ItemUid));
  return GetText(Service::GetLang().GetOptional(id) ? id : Format("description_{0}", character));
}

// Chooses between three kinds of caption: money, an item that belongs to a character, and the
// rest. An empty character uid marks the last kind, which takes both name and description from
// StoreUtils.
Caption GetCaption(const StoreItem& item) {
  const StoreItemType type = StoreUtils::GetItemType(item);
  const std::string quantity = Service::GetLang().InjectNumericCommas(item.Quantity);
  // For money, the title is the offer's description, and the amount stands below.
  if (type <= StoreItemType::Gem || type == StoreItemType::Currency) {
    // Money returns early, so the quantity appears in the description and is not also put into the
    // title by the quantity format below.
    return {StoreUtils::GetItemDescription(item), quantity};
  }
  const std::string_view character = ItemClientUtils::GetCharacterUid(item.ItemUid);
  const std::string name =
      character.empty() ? StoreUtils::GetItemName(item) : GetText(Format("name_{0}", character));
  // A quantity of 1 leaves the bare name. A quantity of 3 puts "3" and the name into
  // QUANTITY_FORMAT.
  return {.Name = item.Quantity > 1 ? GetText(StringId::QUANTITY_FORMAT, quantity, name) : name,
          .Description = character.empty() ? StoreUtils::GetItemDescription(item)
                                           : DescribeItemOf(character, item)};
}

/// Names the buy button and `background`, so that tutorials can highlight them.
void Name(const ShopCardParts& parts, IElement& background) {
  MappedElements& names = parts.Item.GetMappedElements();
  // Both names are added together, so finding the first one means that the card was named before
  // and nothing is left to do.
  if (names.HasScriptableElement("buyButton")) return;
  names.AddScriptableElement("buyButton", &parts.GetBuyButton());
  names.AddScriptableElement("btn_bg", &background);
}

}  // namespace

// The offer must hold a StoreItem, since the cast result is used without a null test.
// ShopTab::CreateCard keeps to this by handling bundles first and casting the offer to a StoreItem
// reference before it calls this.
ShopCardParts FillTall(TemplateStoreCardTallElements& card, const ShopCard::Offer& offer,
                       const std::function<void(const StoreItem&)>& on_details) {
  // Cast as a shared pointer and not as a reference, so that the click handler below can keep the
  // item alive for as long as the card's button exists.
  const auto item = std::dynamic_pointer_cast<const StoreItem>(offer);
  const bool is_code_card = TarvoShared::CurrencyUtils::GetType(item->Currency) ==
                            TarvoShared::CurrencyType::CodeCurrency;
  // CodeCard is set only for offers priced in a code currency. It stays null for the others, which
  // use the ordinary price button.
  const ShopCardParts parts{.Item = card,
                            .PriceButton = card.GetButtonTemplate(),
                            .SoldElement = card.GetSoldElement(),
                            .TimerElement = &card.GetTimerElement(),
                            .TimerLabel = &card.GetTimerLabel(),
                            .CodeCard = is_code_card ? &card : nullptr};
  // The root element acts as the background here. Packs and stacked items pass their buy button
  // for both names instead.
  Name(parts, card.GetRootElement());
  // The price button and the code button exclude each other, so both are set from the same flag
  // and one of them is visible in either case.
  card.GetButtonTemplate().SetVisible(!is_code_card);
  card.GetCodeBtnElement().SetVisible(is_code_card);
  card.GetCodeBtnTextLabel().SetText(GetText(StringId::STORE_GET_NOW));
  card.GetBadgeElement().SetVisible(false);

  const Caption caption = GetCaption(*item);
  card.GetItemLabel().SetText(caption.Name);
  card.GetDescriptionLabel().SetText(caption.Description);
  card.GetSoldLabel().SetText(GetText(StringId::STORE_SOLD));
  const std::string ribbon = StoreUtils::GetItemFeaturedText(*item);
  // An empty ribbon text hides the whole ribbon, not just its label.
  card.GetFeaturedElement().SetVisible(!ribbon.empty());
  card.GetFeaturedLabel().SetText(ribbon);
  card.GetBonusChestElement().SetVisible(item->IsBonusChestIncluded());
  UIUtils::SetSprite(View(item->AssetName), card.GetItemImage());

  // The details need a handler as well as a chest item. ShopPopupScreen passes no OnDetails, so
  // its cards never open them.
  const bool has_details = on_details && TarvoShared::RewardUtils::IsChestItem(item->ItemUid);
  card.GetItemButton().SetEnabled(has_details);
  if (has_details) {
    // Captures copies of the shared pointer and of the callback, because the click comes long
    // after this call and `on_details` is only a reference to the caller's object.
    card.GetItemButton().OnClick = [item, on_details] { on_details(*item); };
  }
  return parts;
}

// Fills a featured card that holds a single offer. It hands over a RefreshLabel in place of the
// timer element and label that the tall and double cards have.
ShopCardParts FillPack(TemplateStoreDatatapePackElements& card, const StoreItem& item) {
  const ShopCardParts parts{.Item = card,
                            .PriceButton = card.GetButtonTemplate(),
                            .SoldElement = card.GetRestockLabel(),
                            .RefreshLabel = &card.GetTimerLabel()};
  Name(parts, parts.GetBuyButton());

  const Caption caption = GetCaption(item);
  card.GetItemLabel().SetText(caption.Name);
  card.GetDescriptionLabel().SetText(caption.Description);
  // This label is also the SoldElement in the parts above, so the text and the element that marks
  // the card as sold are one and the same here.
  card.GetRestockLabel().SetText(GetText(StringId::STORE_SOLD));
  ItemClientUtils::SetItemSprites(card.GetDatatapeTemplate(), &card.GetItemImage(), item.ItemUid,
                                  View(item.AssetName));
  return parts;
}

// Fills one row of a stacked card. The parts name no timer, because the time belongs to the
// surrounding holder, where ShopTab::UpdateCards writes it.
ShopCardParts FillItem(TemplateItemDatatapeElements& card, const StoreItem& item) {
  const ShopCardParts parts{
      .Item = card, .PriceButton = card.GetButtonTemplate(), .SoldElement = card.GetSoldElement()};
  Name(parts, parts.GetBuyButton());

  const Caption caption = GetCaption(item);
  card.GetNameLabel().SetText(caption.Name);
  card.GetDescriptionLabel().SetText(caption.Description);
  card.GetSoldLabel().SetText(GetText(StringId::STORE_SOLD));
  ItemClientUtils::SetItemSprites(card.GetDatatapeTemplate(), &card.GetItemInfoImage(),
                                  item.ItemUid, View(item.AssetName));
  return parts;
}

// Fills a double card from the bundle and adds one row for each loot in it. The hero picture is
// not set here: ShopTab::CreateCard does that with ShowHero once the card has been wrapped.
ShopCardParts FillBundle(TemplateStoreCardDoubleElements& card, const StoreBundle& bundle,
                         const TemplateLoader<TemplateRewardHDescElements>& row) {
  const ShopCardParts parts{.Item = card,
                            .PriceButton = card.GetButtonTemplate(),
                            .SoldElement = card.GetSoldElement(),
                            .TimerElement = &card.GetTimerElement(),
                            .TimerLabel = &card.GetTimerLabel()};
  Name(parts, card.GetRootElement());

  card.GetItemLabel().SetText(StoreUtils::GetItemName(bundle));
  card.GetDescLabel().SetText(GetText(StringId::BUNDLE_NAME));
  card.GetSoldLabel().SetText(GetText(StringId::STORE_SOLD));
  // The character's area is shown only if the bundle names a large asset; otherwise it is hidden.
  card.GetCharacterElement().SetVisible(!View(bundle.LargeAsset).empty());
  // Nothing clears the list first, so this counts on a newly created card that has no rows yet.
  for (const TarvoShared::Loot& loot : bundle.Items) {
    const std::string_view uid = View(loot.Uid);
    const TemplateRewardHDescElements& line = card.GetGrdItemListListBox().CreateItem(row);
    const std::string_view character = ItemClientUtils::GetCharacterUid(uid);
    // Without a character, the loot's uid itself is the id of the text.
    line.GetRewardLabelLabel().SetText(
        character.empty() ? GetText(uid) : LangUtils::GetCharacterAndDescription(character));
    line.GetRewardCountLabel().SetText(StringFormatUtils::FormatAmount(loot.Quantity));
    const TemplateRewardElements& picture = line.GetRewardTemplate().GetInstance();
    // The row already shows the amount in its own label, so the count inside the picture is
    // hidden.
    picture.GetRewardItemCountLabel().SetVisible(false);
    ItemClientUtils::SetItemSprites(picture, uid);
  }
  return parts;
}

}  // namespace Vantor::ShopCardForms
