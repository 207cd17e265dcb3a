/*
 * Works out the current streak day, month day and month from the player's data, and looks up
 * rewards by a uid built from such a day. Nothing is stored here, so each call reads the current
 * state.
 */
#include "screens/tasks/login_rewards.h"

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "core/host/service.h"
#include "core/vantor.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/reward_times.h"
#include "ui/widgets/item_client_utils.h"

namespace Vantor {

namespace {

std::optional<LoginRewards::Reward> Find(std::string_view uid) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Rewards, uid);
  if (!row.Exists()) return {};
  const std::string_view item = row.GetString(RewardsColumnId::ItemUid, "");
  return LoginRewards::Reward{item, ItemClientUtils::GetItemIcon(item),
                              row.GetInt(RewardsColumnId::Amount)};
}

}  // namespace

std::optional<LoginRewards::Reward> LoginRewards::GetWeekly(int32_t days_in_a_row) {
  return Find(TarvoShared::RewardUtils::ConstructWeeklyRewardUid(days_in_a_row));
}

std::optional<LoginRewards::Reward> LoginRewards::GetMonthly(int32_t day) {
  using TarvoShared::RewardUtils::ConstructMonthlyRewardUid;
  // The uid counts months from 0, so March, 3 from `GetMonth`, is looked up as 2; -1 selects the
  // general reward.
  const auto reward = Find(ConstructMonthlyRewardUid(GetMonth() - 1, day));
  return reward ? reward : Find(ConstructMonthlyRewardUid(-1, day));
}

int32_t LoginRewards::GetDayOfStreak() {
  const int32_t days = PlayerMetaUtils::GetPlayerConsecutiveLiveDays();
  // Shifting by one before and after the modulo keeps the last day at 7 instead of 0: 7 days give
  // 7, 8 give 1.
  return days > 0 ? (days - 1) % DAYS_IN_A_ROW + 1 : 0;
}

int32_t LoginRewards::GetDayOfMonth() {
  // The start day itself counts as the first, hence the -1: a start on day 5 with 3 live days
  // gives 7.
  return PlayerMetaUtils::GetPlayerMonthRewardStartDay() +
         PlayerMetaUtils::GetPlayerLiveDaysThisMonth() - 1;
}

int32_t LoginRewards::GetMonth() {
  // In the player's own time zone, by which the backend chooses the reward.
  const auto today = TarvoShared::DateTimeUtils::GetCalendarFromDate(
      DateTime::FromUnixMilliseconds(PlayerMetaUtils::GetTime()),
      PlayerMetaUtils::GetPlayer()->TimeZoneOffset);
  // `Calendar::Month` counts from 0.
  return static_cast<int32_t>(today.Get(Portway::Calendar::Month)) + 1;
}

}  // namespace Vantor
