#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/system/for_each.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor::TarvoShared {

/// A value that content sets for the whole game, in the row `Key` of the sheet `GameConstants`.
template <class T>
struct Constant {
  std::string_view Key;
  /// Used if the row is missing or invalid, and also if its value is 0, false or empty.
  T Default = {};
};

namespace ConstantUtils {

/// Reads the content at each call, since patches may have changed it. A value that cannot be
/// converted counts as missing; `GameConstants::FindFaults` lists such values. Texts live as long
/// as the content.
template <class T>
T Get(const Pellix::ContentDatabase& content, const Constant<T>& constant);

/// Reads the content of the current context.
template <class T>
T Get(const Constant<T>& constant);
/// `INT32_MAX` if the price is missing, invalid or negative: a mistake in the content must not give
/// things away.
int32_t GetPrice(const Constant<int32_t>& constant);
/// The entries between the commas, without the white space around them. None if the text is empty.
std::vector<std::string> GetList(const Constant<std::string_view>& constant);
/// Converts a constant in milliseconds to seconds.
inline float GetSeconds(const Constant<int32_t>& constant) {
  return static_cast<float>(Get(constant)) / 1000;
}

}  // namespace ConstantUtils

/// The constants of `game_constants.inc`. Each is named like its row.
namespace GameConstants {

#define VANTOR_NUMBER(key) inline constexpr Constant<int32_t> key{#key};
#define VANTOR_FRACTION(key) inline constexpr Constant<float> key{#key};
#define VANTOR_FLAG(key) inline constexpr Constant<bool> key{#key};
#define VANTOR_TEXT(key) inline constexpr Constant<std::string_view> key{#key};

#include "player_model/context/game_constants.inc"

// An example of a constant with a default. Only tests use its value.
inline constexpr Constant<int32_t> EXAMPLE_MANUAL_VALUE{"EXAMPLE_MANUAL_VALUE", 123};

#undef VANTOR_NUMBER
#undef VANTOR_FRACTION
#undef VANTOR_FLAG
#undef VANTOR_TEXT

using AnyConstant =
    std::variant<Constant<int32_t>, Constant<float>, Constant<bool>, Constant<std::string_view>>;
std::span<const AnyConstant> GetAllRules();

/// What is wrong with a value, such as "is no whole number"; empty if nothing is.
std::string_view FindFault(const AnyConstant& constant, std::string_view text);
/// A line for each invalid value; only texts may be missing. To be logged after loading content.
std::vector<std::string> FindFaults(const Pellix::ContentDatabase& content);

}  // namespace GameConstants
}  // namespace Vantor::TarvoShared
