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

/// Small things that many screens do.
namespace Vantor::UIUtils {

// Pictures

/// From the loaded atlases. A missing sprite is a warning; the image gets the default then, or
/// stays.
void SetSprite(std::string_view name, ISpriteImage& image, std::string_view default_name = {},
               bool destroy_current = false);
/// Keeps its opacity.
void UpdateRGB(ISpriteImage& image, const Color& color);
/// Shows the child that is named after the locale ("{0}" becomes "de_DE") in place of
/// `default_element`, if there is one.
void ChooseLocalizedLogo(const Ref<SceneObject>& root, std::string_view name_format,
                         IElement& default_element);

/// Empty if the event has none.
std::string_view GetFeaturedCharacterAtlasName(std::string_view arena_event_id);
/// From the content server. Calls back even for an empty name.
AtlasHold LoadFeaturedCharacterAtlas(std::string_view name, const std::function<void()>& on_loaded);
void SetFeaturedCharacterSprite(std::string_view arena_event_id, ISpriteImage& image);
/// Hides the image until its sprite was loaded with this atlas, from the content server.
AtlasHold ShowWithAtlas(std::string_view atlas, std::string_view sprite, ISpriteImage& image);

/// How full a meter is, from 0 to 1; one for nothing is full.
float GetShare(int part, int whole);

// Prices

/// On its button, with the currency's picture, and red if the player cannot pay.
/// `has_enough_items`: what else it takes is there.
void ShowCost(IButton& purchase_button, ILabel& cost_label, ISpriteImage& icon,
              std::string_view currency, int cost, bool has_enough_items = true);
/// Red if the player cannot pay.
void UpdateCostLabelColorByItemAndCurrency(IButton& purchase_button, ILabel& cost_label,
                                           std::string_view currency, bool has_enough_items,
                                           int cost);
inline void UpdateCostLabelColor(IButton& purchase_button, ILabel& cost_label,
                                 std::string_view currency, int cost) {
  UpdateCostLabelColorByItemAndCurrency(purchase_button, cost_label, currency, true, cost);
}

// Orders of characters: below 0 if the first comes first.

/// The stronger first; null last.
int CompareTeamSelectCharacters(const TarvoShared::CharacterData* first,
                                const TarvoShared::CharacterData* second);
int SortTeamSelectCharacters(std::string_view first, std::string_view second);
/// The player's own as above, then the others by how near they are.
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
/// In a grid of whole columns.
int GetVisibleVerticalListBoxMultiItemCount(const GeneratedElements& item,
                                            const IElement& item_element, const IListBox& list);
/// The scaled lengths are in pixels.
float GetVisibleListBoxItemCount(float item_length, float scaled_item_length, float item_spacing,
                                 float scaled_grid_length);

// The player

// While the player has to wait, with the spinner. They come in pairs.
void DisableUiInput();
void EnableUiInput();
/// The same for as long as the lock is kept.
[[nodiscard]] Subscription LockUiInput();
/// Before a page outside the game. A restricted profile gets an error instead.
void ShowLeaveConfirmationOrError(ConfirmationPopupScreen& leave_confirm_popup);
/// The time until characters earn rewards again.
std::string GetHeroRefreshDisplayTimerText();
/// For `IInputField::OnValidateInput`: keeps out what names must not have.
char32_t OnValidateTextInputField(char32_t added);

}  // namespace Vantor::UIUtils
