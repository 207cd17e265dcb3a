#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "player_model/rules/alliance_rules.h"

/// Facts about alliances that need no request to the backend.
namespace Vantor::AllianceUtils {

/// The rules shared with the backend.
using namespace TarvoShared::AllianceRules;

/// Whether this device supports alliances and the player's level is high enough. On a device that
/// supports them, throws before the login.
bool IsAllianceUnlocked();

/// The lowest level of players who can join an alliance that requires level `asked`.
int32_t GetLowestLevel(int32_t asked);

/// In the player's language.
std::string GetRoleString(int32_t role);

// The price of founding an alliance.
std::string_view GetCreateCurrency();
int32_t GetCreateCost();

/// The reward that a crate gives at the player's level; empty if there is none.
std::string_view GetCrateRewardUidBasedOnPlayerLevel(std::string_view crate_uid);

/// A row of `AllianceRewards`: items with their counts, and the data tapes that screens show.
struct CrateRewardData {
  std::span<const std::string_view> Items;
  std::span<const int32_t> Counts;
  int32_t DataTapeCount = 0;
  int32_t MinLegendary = 0;
  int32_t MinUltimate = 0;
};
CrateRewardData GetCrateRewardData(std::string_view alliance_reward_uid);

}  // namespace Vantor::AllianceUtils
