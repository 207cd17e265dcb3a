/*
 * Decides whether a text may serve as an account name, and makes the names of accounts whose
 * players have not chosen one. Length and characters are checked separately, so a caller needs
 * both results. Limits and forbidden characters are read from the game constants on each call.
 */
#include "player_model/rules/name_rules.h"

#include <algorithm>

#include "core/utils/string_utils.h"
#include "platform/text/plain_text.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::MetadataUtils {

using Pellix::StringUtils;
using Pellix::Text;
using Portway::SharedUtils::ConvertHexStringToInt;

static constexpr std::string_view kProvisionalPrefix = "Player";

// The number must not be negative, since IsProvisionalName accepts nothing but digits after the
// prefix.
std::string MakeProvisionalName(int32_t number) {
  return std::string(kProvisionalPrefix) + std::to_string(number);
}

// Player12 matches and Player1a does not. The bare prefix matches too, since no character after it
// breaks the rule.
bool IsProvisionalName(std::string_view name) {
  return name.starts_with(kProvisionalPrefix) &&
         name.find_first_not_of("0123456789", kProvisionalPrefix.size()) == std::string_view::npos;
}

bool IsAccountNameLengthValid(std::string_view name) {
  const auto length = static_cast<int64_t>(Text::Utf16Length(name));
  return length >= ConstantUtils::Get(GameConstants::ACCOUNT_NAME_MIN_LENGTH) &&
         length <= ConstantUtils::Get(GameConstants::ACCOUNT_NAME_MAX_LENGTH);
}

bool IsAccountNameValid(std::string_view name) {
  const std::u16string forbidden =
      Text::ToUtf16(ConstantUtils::Get(GameConstants::ACCOUNT_NAME_ILLEGAL_CHARACTERS));
  return !Text::Trim(name).empty() && IsLegible(name) &&
         Text::ToUtf16(name).find_first_of(forbidden) == std::u16string::npos;
}

bool IsLegible(std::string_view text) {
  // Removing surplus accents leaves a legible text unchanged, so a difference means that there
  // were too many.
  if (Pellix::WithoutPiledMarks(text) != text) return false;
  const IllegalSymbols illegal;
  while (!text.empty()) {
    // TakeCharacter also removes the character from the front of the text, which ends the loop.
    if (illegal.Has(Text::TakeCharacter(text))) return false;
  }
  return true;
}

IllegalSymbols::IllegalSymbols() {
  for (const std::string& range :
       ConstantUtils::GetList(GameConstants::ACCOUNT_NAME_HIDDEN_ILLEGAL_CHARACTERS)) {
    const StringUtils::List ends = StringUtils::StringToList(range, "-");
    const int32_t first = ConvertHexStringToInt(ends.front());
    // A single number such as 200B becomes a range whose two ends are equal.
    ranges_.push_back({first, ends.size() == 1 ? first : ConvertHexStringToInt(ends[1])});
  }
}

// Both ends belong to the range.
bool IllegalSymbols::Has(char32_t symbol) const {
  return std::ranges::any_of(ranges_, [&](const Range& range) {
    return static_cast<int32_t>(symbol) >= range.First &&
           static_cast<int32_t>(symbol) <= range.Last;
  });
}

}  // namespace Vantor::TarvoShared::MetadataUtils
