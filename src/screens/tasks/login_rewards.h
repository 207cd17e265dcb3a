#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "player_model/rules/reward_times.h"

/// The daily login rewards. The backend grants them; these functions only look them up.
namespace Vantor::LoginRewards {

using TarvoShared::RewardUtils::DAYS_IN_A_ROW;
using TarvoShared::RewardUtils::DAYS_OF_MONTH;

struct Reward {
  std::string_view ItemUid;
  /// The sprite of the item; empty if it has none.
  std::string_view AssetName;
  int32_t Amount = 0;
};

/// None if the content has no reward for this day.
std::optional<Reward> GetWeekly(int32_t days_in_a_row);
/// The current month's reward for `day`, or the general one for `day` if the month has none.
std::optional<Reward> GetMonthly(int32_t day);

/// 1 to 7, then again from 1; 0 before the first day.
int32_t GetDayOfStreak();
/// The day of the latest monthly reward, or the day before the first if there is none yet.
int32_t GetDayOfMonth();
/// 1 to 12.
int32_t GetMonth();

}  // namespace Vantor::LoginRewards
