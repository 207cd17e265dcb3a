#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/system/subscription.h"
#include "ui/widgets/atlas_manager.h"
#include "ui/widgets/ui_colors.h"

namespace Vantor {
class ConfirmationPopupScreen;
namespace TarvoShared {
struct CharacterData;
}
}  // namespace Vantor

/// Helpers that many screens share.
namespace Vantor::UIUtils {

// Pictures

/// Finds the sprite in the loaded atlases. If it is missing, a warning is logged, and the image
/// gets the default or stays as it is.
void SetSprite(std::string_view name, ISpriteImage& image, std::string_view default_name = {},
               bool destroy_current = false);
/// Keeps the image's opacity.
void UpdateRGB(ISpriteImage& image, const Color& color);
/// If there is a child named after the locale ("{0}" becomes "de_DE"), shows it in place of
/// `default_element`.
void ChooseLocalizedLogo(const Ref<SceneObject>& root, std::string_view name_format,
                         IElement& default_element);

/// Empty if the event has none.
std::string_view GetFeaturedCharacterAtlasName(std::string_view arena_event_id);
/// Loads the atlas from the content server. `on_loaded` runs even for an empty name.
AtlasHold LoadFeaturedCharacterAtlas(std::string_view name, const std::function<void()>& on_loaded);
void SetFeaturedCharacterSprite(std::string_view arena_event_id, ISpriteImage& image);
/// Loads the atlas from the content server, and hides the image until the load has ended.
AtlasHold ShowWithAtlas(std::string_view atlas, std::string_view sprite, ISpriteImage& image);

/// How full a meter is, from 0 to 1; also 1 if `whole` is 0.
float GetShare(int part, int whole);

// Prices

/// Shows a price on its button, with the currency's icon, and in red if the player cannot pay.
/// `has_enough_items`: whether the player has the other items needed; if not, the price is pale.
void ShowCost(IButton& purchase_button, ILabel& cost_label, ISpriteImage& icon,
              std::string_view currency, int cost, bool has_enough_items = true);
/// Makes the price pale if items are missing, or else red if the player cannot pay.
void UpdateCostLabelColorByItemAndCurrency(IButton& purchase_button, ILabel& cost_label,
                                           std::string_view currency, bool has_enough_items,
                                           int cost);
inline void UpdateCostLabelColor(IButton& purchase_button, ILabel& cost_label,
                                 std::string_view currency, int cost) {
  UpdateCostLabelColorByItemAndCurrency(purchase_button, cost_label, currency,
                                        /*has_enough_items=*/true, cost);
}

// Comparisons for sorting characters: below 0 if `first` comes first.

/// The stronger first; null last.
int CompareTeamSelectCharacters(const TarvoShared::CharacterData* first,
                                const TarvoShared::CharacterData* second);
int SortTeamSelectCharacters(std::string_view first, std::string_view second);
/// First the player's own characters, the stronger first; then the others by their progress towards
/// being unlocked.
int CollectionGridCompareCharacters(std::string_view first, std::string_view second);
int CompareUnlockedProgress(std::string_view first, std::string_view second);
/// The share of the rank's shards that the player has; may be above 1.
float GetRankProgression(std::string_view rank_uid, std::string_view character);

// How many items of a list can be seen at once, in part at least. `item_element`: the part of the
// item that is as large as a cell.

int GetVisibleHorizontalListBoxItemCount(const GeneratedElements& item,
                                         const IElement& item_element, const IListBox& list);
int GetVisibleVerticalListBoxItemCount(const GeneratedElements& item, const IElement& item_element,
                                       const IListBox& list);
/// How many items of a grid are visible: whole columns, and rows at least in part.
int GetVisibleVerticalListBoxMultiItemCount(const GeneratedElements& item,
                                            const IElement& item_element, const IListBox& list);
/// The `scaled_` lengths are in pixels, the others in units of the canvas.
float GetVisibleListBoxItemCount(float item_length, float scaled_item_length, float item_spacing,
                                 float scaled_grid_length);

// Input

// `DisableUiInput` blocks the input and shows the spinner while the player has to wait. Call
// `EnableUiInput` once for each such call.
void DisableUiInput();
void EnableUiInput();
/// Blocks the input and shows the spinner until the returned lock is destroyed.
[[nodiscard]] Subscription LockUiInput();
/// Asks before a page outside the game is opened. A restricted profile gets an error instead.
void ShowLeaveConfirmationOrError(ConfirmationPopupScreen& leave_confirm_popup);
/// The time until characters earn rewards again.
std::string GetHeroRefreshDisplayTimerText();
/// For `IInputField::OnValidateInput`: rejects characters that names must not contain.
char32_t OnValidateTextInputField(char32_t added);

}  // namespace Vantor::UIUtils
