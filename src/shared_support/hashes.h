#pragma once

#include <cstdint>
#include <string_view>

namespace Portway::SharedUtils {

// What the backend computes from the same texts, whose 16-bit units count.

/// Seeds what is drawn for a player.
int32_t StringHash(std::string_view text);
/// Shows whether client and backend hold the same model, which is given as JSON. Blanks and the
/// order of characters make no difference.
int32_t PlayerModelHash(std::string_view text);

}  // namespace Portway::SharedUtils
