/*
 * Offers shared helpers for screens: setting sprites with fallbacks, showing featured heroes once
 * their atlas has loaded, colouring prices, ordering heroes, counting visible list items and
 * locking input. Sprites go through `SetSprite`, which leaves an image alone if it already shows
 * the right one. The hero comparisons build on one another, from power level to shard progress to
 * id. List counts share one formula and differ only in axis and rounding.
 */
#include "ui/widgets/ui_utils.h"

#include <algorithm>
#include <cmath>

#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "core/logging/debug.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/sprite.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/name_rules.h"
#include "player_model/rules/reward_times.h"
#include "screens/base/alert_screen.h"
#include "screens/base/choice_popups.h"
#include "screens/base/spinner_manager.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor::UIUtils {

using TarvoShared::CurrencyType;
namespace CurrencyUtils = TarvoShared::CurrencyUtils;

namespace {

// An image without a sprite matches no name, not even an empty one.
bool ShowsSprite(const ISpriteImage& image, std::string_view name) {
  const Ref<Sprite> sprite = image.GetSprite();
  return sprite && sprite->GetName() == name;
}

/// For sorting: the greater value comes first.
template <class T>
int CompareDescending(T first, T second) {
  // Compares instead of subtracting, so that it works for floats, flags and ids alike: 5 against 3
  // gives -1, which puts 5 first.
  return first > second ? -1 : first < second ? 1 : 0;
}

/// The number of visible items along both axes, unrounded.
Vector2 CountVisibleItems(const GeneratedElements& item, const IElement& item_element,
                          const IListBox& list) {
  // Without a measurable root, both counts are 0, and so are the results of the callers.
  if (!item.GetRoot() || !item.GetRoot()->Get<RectTransform>()) {
    Debug::LogError("Unable to get the RectFrame of the ListBox item!");
    return {};
  }
  // The size from the template is unscaled, while `item_element` supplies the size in pixels;
  // their ratio is the scale applied to the spacing.
  const Vector2 size = item.GetElement(0).GetSize();
  return {GetVisibleListBoxItemCount(size.X, item_element.GetPixelWidth(), list.GetItemSpacingX(),
                                     list.GetPixelWidth()),
          GetVisibleListBoxItemCount(size.Y, item_element.GetPixelHeight(), list.GetItemSpacingY(),
                                     list.GetPixelHeight())};
}

}  // namespace

void SetSprite(std::string_view name, ISpriteImage& image, std::string_view default_name,
               bool destroy_current) {
  // Skips the atlas lookup and the assignment, which with `destroy_current` concerns the sprite on
  // show.
  if (ShowsSprite(image, name)) return;
  const AtlasManager& atlases = *GameService::Get().AtlasManager;
  // An empty name goes straight to the default, if there is one.
  Ref<Sprite> sprite = name.empty() ? nullptr : atlases.GetSprite(name);
  if (!sprite && !default_name.empty()) {
    Debug::LogWarningFormat("Unable to assign retrieved sprite {0} so assigning default {1}!", name,
                            default_name);
    // The default may already be on show from an earlier failure.
    if (ShowsSprite(image, default_name)) return;
    sprite = atlases.GetSprite(default_name);
  }
  if (sprite) {
    image.SetSprite(sprite, destroy_current);
  } else {
    // The image keeps its previous sprite in this case.
    Debug::LogWarningFormat("Unable to assign retrieved sprite {0} or assign default!", name);
  }
}

void UpdateRGB(ISpriteImage& image, const Color& color) {
  // Keeps the current alpha, so that recolouring does not undo a fade.
  image.SetColor({color.R, color.G, color.B, image.GetColor().A});
}

void ChooseLocalizedLogo(const Ref<SceneObject>& root, std::string_view name_format,
                         IElement& default_element) {
  std::string locale = Service::GetLang().GetLocale();
  // Object names use underscores: a locale of "pt-BR" looks for a name with "pt_BR".
  std::ranges::replace(locale, '-', '_');
  const Ref<SceneObject> logo = root->FindChild(Format(name_format, locale));
  // Without a logo for the locale, the default element stays visible.
  if (!logo) return;
  default_element.SetVisible(false);
  logo->SetActive(true);
}

std::string_view GetFeaturedCharacterAtlasName(std::string_view arena_event_id) {
  return Service::GetContentDatabase().GetString(arena_event_id,
                                                 EventsColumnId::FeaturedCharBundleName, "");
}

AtlasHold LoadFeaturedCharacterAtlas(std::string_view name,
                                     const std::function<void()>& on_loaded) {
  if (!name.empty()) {
    return GameService::Get().AtlasManager->LoadAtlas(name, on_loaded, WebAssetLocation::WebServer);
  }
  Debug::LogWarning("Tried to load a null or empty named featured character atlas!");
  // Callers wait for this call to go on, so it also comes when there is nothing to load, and then
  // before the function returns.
  if (on_loaded) on_loaded();
  return {};
}

void SetFeaturedCharacterSprite(std::string_view arena_event_id, ISpriteImage& image) {
  const Row& event = Service::GetContentDatabase().GetRow(SheetId::Events, arena_event_id);
  const std::string_view name = event.GetString(EventsColumnId::FeaturedCharAssetName, "");
  // Without an asset name of its own, the event uses the hero's id as the sprite name.
  SetSprite(name.empty() ? event.GetString(EventsColumnId::FeaturedChar, "") : name, image);
}

AtlasHold ShowWithAtlas(std::string_view atlas, std::string_view sprite, ISpriteImage& image) {
  // Hides the old picture until the new one is ready. With an empty atlas name, the callback runs
  // at once and shows the image again.
  image.SetVisible(false);
  // The image may be gone when the atlas arrives, hence the reference that is checked first. The
  // sprite name is copied, since the view may not outlive this call.
  return LoadFeaturedCharacterAtlas(atlas, [image = Ref(&image), sprite = std::string(sprite)] {
    if (!image) return;
    SetSprite(sprite, *image);
    image->SetVisible(true);
  });
}

float GetShare(int part, int whole) {
  // A whole of 0 or less counts as complete, which also avoids dividing by zero. 3 of 4 gives
  // 0.75, and 5 of 4 is capped at 1.
  return whole > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(whole), 0.0F, 1.0F)
                   : 1;
}

void ShowCost(IButton& purchase_button, ILabel& cost_label, ISpriteImage& icon,
              std::string_view currency, int cost, bool has_enough_items) {
  const CurrencyType type = CurrencyUtils::GetType(currency);
  // Prices in arena currency also show what the player has, since the navigation bar doesn't.
  cost_label.SetText(
      type == CurrencyType::ArenaCurrency
          ? StringFormatUtils::FormatShare(PlayerMetaUtils::GetInventoryQuantity(currency), cost)
          : StringFormatUtils::FormatCost(type, static_cast<float>(cost)));
  UpdateCostLabelColorByItemAndCurrency(purchase_button, cost_label, currency, has_enough_items,
                                        cost);
  const std::string_view picture = ItemClientUtils::GetItemIcon(currency);
  // A currency without an icon leaves the current picture in place.
  if (!picture.empty()) SetSprite(picture, icon);
}

void UpdateCostLabelColorByItemAndCurrency(IButton& purchase_button, ILabel& cost_label,
                                           std::string_view currency, bool has_enough_items,
                                           int cost) {
  // Without a currency, both the colour and the lock stay as they were.
  if (currency.empty()) return;
  // With all items, the price is black if the player can pay and red if not. The label is unlocked
  // only in the first case.
  const bool can_pay = PlayerMetaUtils::HasEnoughResources(currency, cost);
  // Unless locked, the button colours the label by its own state.
  purchase_button.LockLabelTextColor(!can_pay || !has_enough_items);
  // The price is pale while other items are missing, even if the player could pay it.
  cost_label.SetColor(!has_enough_items ? REAL_CURRENCY_COST_COLOR
                      : can_pay         ? DEFAULT_COST_COLOR
                                        : NOT_ENOUGH_COST_COLOR);
}

int CompareTeamSelectCharacters(const TarvoShared::CharacterData* first,
                                const TarvoShared::CharacterData* second) {
  // Null stands for a hero who is not unlocked and sorts last; two nulls are equal.
  if (!first || !second) return CompareDescending(first != nullptr, second != nullptr);
  const int by_power = CompareDescending(first->GetPowerLevel(), second->GetPowerLevel());
  // The arguments are swapped to sort ids upwards, so equal power levels still give a fixed order.
  return by_power != 0 ? by_power : CompareDescending(second->Uid, first->Uid);
}

int SortTeamSelectCharacters(std::string_view first, std::string_view second) {
  // The temporary pointers live until the end of the full expression, and so through the
  // comparison.
  return CompareTeamSelectCharacters(PlayerMetaUtils::GetCharacterDataIfUnlocked(first).get(),
                                     PlayerMetaUtils::GetCharacterDataIfUnlocked(second).get());
}

int CollectionGridCompareCharacters(std::string_view first, std::string_view second) {
  // Puts unlocked heroes before locked ones. Two locked heroes tie here, so their shard progress
  // decides, then their ids.
  if (const int by_own = SortTeamSelectCharacters(first, second)) return by_own;
  if (const int by_progress = CompareUnlockedProgress(first, second)) return by_progress;
  return first.compare(second);
}

int CompareUnlockedProgress(std::string_view first, std::string_view second) {
  // Empty ids come last and never reach the progress lookup.
  if (first.empty() || second.empty()) return CompareDescending(!first.empty(), !second.empty());
  const std::string_view rank = TarvoShared::CharacterStatsUtils::GetRankUid(1);
  return CompareDescending(GetRankProgression(rank, first), GetRankProgression(rank, second));
}

float GetRankProgression(std::string_view rank_uid, std::string_view character) {
  namespace Stats = TarvoShared::CharacterStatsUtils;
  const int cost = rank_uid.empty() ? 0 : Stats::GetRankShardsCost(rank_uid);
  const std::string_view shard = Stats::GetCharacterShardType(character);
  // Prevents a division by zero and covers heroes without a shard type.
  if (cost <= 0 || shard.empty()) return 0;
  // Not capped, unlike `GetShare`: 30 shards at a cost of 20 give 1.5, so a greater surplus still
  // sorts first.
  return static_cast<float>(PlayerMetaUtils::GetInventoryQuantity(shard)) /
         static_cast<float>(cost);
}

int GetVisibleHorizontalListBoxItemCount(const GeneratedElements& item,
                                         const IElement& item_element, const IListBox& list) {
  // Rounded up, because a partly visible item needs an element too: 4.2 gives 5.
  return Numbers::ToInt32(std::ceil(CountVisibleItems(item, item_element, list).X));
}

int GetVisibleVerticalListBoxItemCount(const GeneratedElements& item, const IElement& item_element,
                                       const IListBox& list) {
  return Numbers::ToInt32(std::ceil(CountVisibleItems(item, item_element, list).Y));
}

int GetVisibleVerticalListBoxMultiItemCount(const GeneratedElements& item,
                                            const IElement& item_element, const IListBox& list) {
  const Vector2 count = CountVisibleItems(item, item_element, list);
  // Only whole columns fit side by side, but a partly visible row counts: 3.7 columns and 2.1 rows
  // give 3 × 3 = 9.
  return Numbers::ToInt32(std::floor(count.X) * std::ceil(count.Y));
}

float GetVisibleListBoxItemCount(float item_length, float scaled_item_length, float item_spacing,
                                 float scaled_grid_length) {
  if (item_length <= 0) return 0;
  // A pixel size of 0 falls back to the unscaled length, which means a scale of 1.
  const float scaled = scaled_item_length == 0 ? item_length : scaled_item_length;
  // Spacing is scaled like the item. With length 100, scaled 50, spacing 10 and a grid of 220,
  // each item takes 50 + 5, so 4 fit.
  return scaled_grid_length / (scaled + item_spacing * scaled / item_length);
}

// Pair each call with one of `EnableUiInput`, which reverses both steps; `LockUiInput` does the
// pairing through the object it returns.
void DisableUiInput() {
  if (const auto& spinner = GameService::Get().SpinnerManager) spinner->ShowSpinner();
  Service::GetUserInput().IncDisable();
}

void EnableUiInput() {
  if (const auto& spinner = GameService::Get().SpinnerManager) spinner->HideSpinner();
  Service::GetUserInput().DecDisable();
}

Subscription LockUiInput() {
  DisableUiInput();
  return Subscription(EnableUiInput);
}

void ShowLeaveConfirmationOrError(ConfirmationPopupScreen& leave_confirm_popup) {
  // A restricted profile gets an explanation instead of the choice to leave.
  if (!GameService::Get().DevicePlatformController->IsRestrictedProfile()) {
    return leave_confirm_popup.Open(ScreenMode::Popup);
  }
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::SETTINGS_LEAVE_GAME_RESTRICTED_TITLE),
                         lang.Get(StringId::SETTINGS_LEAVE_GAME_RESTRICTED_BODY));
}

std::string GetHeroRefreshDisplayTimerText() {
  return StringFormatUtils::FormatTimeUntil(
      TarvoShared::RewardUtils::GetNextRewardRefreshTime(PlayerMetaUtils::GetTimeZoneOffset()));
}

char32_t OnValidateTextInputField(char32_t added) {
  // 0 rejects the typed character; any other result is the character to insert.
  return TarvoShared::MetadataUtils::IsIllegalSymbol(added) ? 0 : added;
}

}  // namespace Vantor::UIUtils
