#pragma once

#include <cstdint>
#include <string_view>

#include "platform/text/date_time.h"
#include "platform/text/enum_table.h"

namespace Portway::SharedUtils {

// The backend computes the same hashes, from the text's UTF-16 units.

/// The hash of a player's id is part of the seed of the player's random numbers.
int32_t StringHash(std::string_view text);
/// Shows whether client and backend have the same player model, which is passed as JSON. Blanks and
/// the order of characters make no difference.
int32_t PlayerModelHash(std::string_view text);

// The backend's hashes of other values. An integer is its own hash; missing values have 0.

constexpr int32_t BooleanHash(bool value) { return value ? 1231 : 1237; }
int32_t FloatHash(float value);
int32_t DateHash(Pellix::DateTime date);
template <class E>
int32_t EnumHash(E value) {
  return StringHash(Pellix::EnumTable<E>::GetName(value));
}

}  // namespace Portway::SharedUtils
