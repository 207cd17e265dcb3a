#pragma once

#include <span>
#include <string_view>

#include "core/vantor.h"

namespace Vantor {
class TemplateCharacterCardElements;
namespace TarvoShared {
struct CharacterData;
}
}  // namespace Vantor

/// Fills the card of a character. The animator holds the card's states, so the card must be active.
namespace Vantor::CharacterCardWrapper {

using Card = TemplateCharacterCardElements;
using Tags = std::span<const std::string_view>;

constexpr std::string_view SPRITE_GENERIC_CHARACTER = "charGeneric";

struct CardState {
  /// Shows a badge if the character can be improved.
  bool IsBadgeable = false;
  bool IsRecommendedRole = false;
  bool IsSelected = false;
  bool ShouldShowFatigue = false;
  bool ShouldLockDisabledCharacters = false;
};

/// `character` is null if the player does not own it.
void SetupCoreElements(const Card& card, std::string_view uid,
                       const TarvoShared::CharacterData* character, bool show_power);
void SetupPlayerCharacter(const Card& card, std::string_view uid, bool show_power);
/// Like `SetupPlayerCharacter`, with the name and a meter of keepsakes for unlocking or ranking up.
/// It uses the meter's size, so the card must already have its final size.
void SetupPlayerCharacterWithProgress(const Card& card, std::string_view uid);
void OnVisible(const Card& card, std::string_view uid, const CardState& state);
void SetSelected(const Card& card, bool is_selected);

/// Whether the content has disabled the character for the time being.
bool IsDisabled(std::string_view uid);
/// A character without tags meets all restrictions.
bool IsTagRequirementMet(std::string_view uid, Tags mission_restrictions);
void SetCardStateBasedOnRestrictions(const Card& card, std::string_view uid,
                                     Tags mission_restrictions);

}  // namespace Vantor::CharacterCardWrapper
