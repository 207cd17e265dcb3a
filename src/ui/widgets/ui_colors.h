/*
 * Defines the interface's colours as compile-time constants. `FromBytes` converts channels from
 * the usual 0 to 255 into the 0 to 1 that `Color` holds. Some states share the same values under
 * separate names, so each can be changed by itself.
 */
#pragma once

#include "core/vantor.h"
#include "platform/math/vector.h"

// Colours that code gives to elements. Those of templates are in the theme.

namespace Vantor::UIUtils {

// Alpha is divided by 255 like the other channels, so the default of 255 gives 1, fully opaque. A
// red of 193 becomes about 0.757.
constexpr Color FromBytes(float red, float green, float blue, float alpha = 255) {
  return {red / 255, green / 255, blue / 255, alpha / 255};
}

constexpr Color DEFAULT_COST_COLOR = FromBytes(0, 0, 0);
constexpr Color NOT_ENOUGH_COST_COLOR = FromBytes(193, 45, 45);
// Also the colour of a price while other required items are missing; see
// `UpdateCostLabelColorByItemAndCurrency`.
constexpr Color REAL_CURRENCY_COST_COLOR = FromBytes(224, 248, 255);
constexpr Color RARITY_HEROIC_COLOR = FromBytes(158, 206, 229);
constexpr Color RARITY_LEGENDARY_COLOR = FromBytes(255, 203, 97);
constexpr Color RARITY_ULTIMATE_COLOR = FromBytes(248, 126, 255);
// The bar, top glow and back glow each have a high, medium and low tone; a change to one level
// usually concerns all three groups.
constexpr Color HEALTH_HIGH_COLOR = FromBytes(115, 222, 246);
constexpr Color HEALTH_MEDIUM_COLOR = FromBytes(243, 222, 76);
constexpr Color HEALTH_LOW_COLOR = FromBytes(251, 30, 35);
constexpr Color HEALTH_TOP_GLOW_HIGH_COLOR = FromBytes(167, 233, 255);
constexpr Color HEALTH_TOP_GLOW_MEDIUM_COLOR = FromBytes(255, 255, 255);
constexpr Color HEALTH_TOP_GLOW_LOW_COLOR = FromBytes(255, 200, 255);
constexpr Color HEALTH_BACK_GLOW_HIGH_COLOR = FromBytes(36, 139, 161);
constexpr Color HEALTH_BACK_GLOW_MEDIUM_COLOR = FromBytes(255, 255, 130);
constexpr Color HEALTH_BACK_GLOW_LOW_COLOR = FromBytes(255, 0, 0);
constexpr Color WEAPON_OVERHEAT_LOW = FromBytes(164, 62, 64, 0.235F);
constexpr Color WEAPON_OVERHEAT_MEDIUM = FromBytes(164, 62, 64);
constexpr Color WEAPON_OVERHEAT_HIGH = FromBytes(164, 62, 64);
constexpr Color WEAPON_OVERHEAT_MAX = FromBytes(251, 30, 35);
constexpr Color WEAPON_ICON_FIRE_COLOR = FromBytes(224, 248, 255);
constexpr Color WEAPON_TRIGGER_FIRE_COLOR = FromBytes(32, 32, 32);
constexpr Color WEAPON_ICON_SCOPE_COLOR = FromBytes(40, 40, 40);
constexpr Color WEAPON_TRIGGER_SCOPE_COLOR = FromBytes(80, 80, 80);
constexpr Color NEWSPAPER_PAGINATION_ACTIVE_COLOR = FromBytes(224, 248, 255);
constexpr Color NEWSPAPER_PAGINATION_INACTIVE_COLOR = FromBytes(80, 80, 80);
constexpr Color STARS_DIMMED = FromBytes(69, 69, 69);
constexpr Color SHARD_PROGRESS_COLOR = FromBytes(241, 199, 28);
constexpr Color OPERATION_COMPLETE_COLOR = FromBytes(50, 200, 63);
constexpr Color OPERATION_DEFAULT_COLOR = FromBytes(200, 226, 239);
constexpr Color UPGRADE_GREEN_COLOR = FromBytes(81, 240, 95);
// Change this and `NOT_ENOUGH_POWER_COLOR` together with their string forms below, since nothing
// derives one from the other.
constexpr Color ENOUGH_POWER_COLOR = FromBytes(61, 225, 126);
constexpr Color NOT_ENOUGH_POWER_COLOR = FromBytes(193, 45, 45);
constexpr Color DEFAULT_POWER_COLOR = FromBytes(224, 248, 255);

// `NOT_ENOUGH_POWER_COLOR` and `ENOUGH_POWER_COLOR`, for colour tags in texts.
constexpr const char* NOT_ENOUGH_POWER_COLOR_STRING = "#c12d2dff";
// Red, green, blue and alpha in hexadecimal: 61, 225 and 126 are 3d, e1 and 7e, and ff is opaque.
constexpr const char* ENOUGH_POWER_COLOR_STRING = "#3de17eff";

// On the 0 to 1 scale, so about 64 in bytes.
constexpr float BUTTON_ALPHA_THRESHOLD = 0.25F;

}  // namespace Vantor::UIUtils
