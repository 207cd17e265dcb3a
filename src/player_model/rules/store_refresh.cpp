/*
 * Brings a player's store records up to the current time. A store's record is refreshed once its
 * interval has passed, which resets its purchase statistics and sets whether it counts as seen.
 * Bundles with a time for each player get a record with an end time when that time begins. The two
 * `IsDue` overloads decide without changing the player, and both the updates and
 * `IsAnyStoreRefreshDue` rely on them, so that a check and the following update agree.
 */
#include "player_model/rules/store_refresh.h"

#include <algorithm>
#include <vector>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/dated_answer.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/store_offers.h"

namespace Vantor::TarvoShared {

using Pellix::Row;

static int64_t GetInterval(const Row& store) {
  return store.GetInt(StoresColumnId::RefreshInterval) * DateTimeUtils::ONE_MINUTE_MS;
}

int64_t GetRefreshInterval(std::string_view store) {
  return GetInterval(GetContent().GetRow(SheetId::Stores, store));
}

static bool IsDue(const PlayerModel& player, const Row& store) {
  // This also protects the modulo in `AutoRefresh` from an interval of 0.
  if (GetInterval(store) <= 0) return false;
  const StoreActivity* activity = GetActivityForStoreIfExists(player, store.GetUid());
  return !activity || activity->LastRefreshTime == 0 ||
         DateTimeUtils::GetElapsed(activity->LastRefreshTime) >= GetInterval(store);
}

void AutoRefresh(PlayerModel& player, std::string_view store, bool is_seen) {
  const Row& row = GetContent().GetRow(SheetId::Stores, store);
  if (!IsDue(player, row)) return;
  StoreActivity& activity = GetActivityForStore(player, store);
  if (activity.LastRefreshTime == 0) {
    activity.LastRefreshTime = GetNow();
    return;
  }
  // Keeps refreshes on the grid of the first one: with an interval of 60 minutes and 150 elapsed,
  // the new time is 30 minutes ago, so the next refresh is due in 30, not 60.
  activity.LastRefreshTime =
      GetNow() - DateTimeUtils::GetElapsed(activity.LastRefreshTime) % GetInterval(row);
  ResetStatistics(activity);
  MarkSeen(player, store, is_seen);
}

/// Whether the player's own time for the bundle begins now, or can be removed since it cannot begin
/// again.
static bool IsDue(const PlayerModel& player, const BundleTimes& bundle) {
  const int64_t now = GetNow();
  if (const auto* own_time = player.Store->LimitedDurationBundles.Find(bundle.Uid)) {
    // An expired record stays while the offer's period runs or has no end, since without it the
    // player's time would begin again.
    return bundle.End > 0 && now >= bundle.End && now >= (*own_time)->ExpirationTime;
  }
  return bundle.OwnSeconds >= 1 && now >= bundle.Start && (bundle.End == 0 || now < bundle.End);
}

static std::vector<BundleTimes> FindAllBundleTimes() {
  std::vector<BundleTimes> bundles;
  for (const Row& store : GetContent().GetRows(SheetId::Stores)) {
    const std::vector<BundleTimes> times = LookupBundleTimes(store.GetUid());
    bundles.insert(bundles.end(), times.begin(), times.end());
  }
  return bundles;
}

static const std::vector<BundleTimes>& LookupAllBundleTimes() {
  static thread_local DatedAnswer<std::vector<BundleTimes>> bundles(
      {StoreBundlesColumnId::StartTime, StoreBundlesColumnId::EndTime});
  return bundles.Get(GetNow(), FindAllBundleTimes);
}

void AutoRefreshAllStoresAsNeeded(PlayerModel& player) {
  auto& own_times = player.Store->LimitedDurationBundles;
  for (const BundleTimes& bundle : LookupAllBundleTimes()) {
    // `Remove` succeeds for an existing record, which ends the work for this bundle. Otherwise its
    // time begins, and the new record keeps the same bundle in a later store from starting it
    // twice.
    if (!IsDue(player, bundle) || own_times.Remove(bundle.Uid)) continue;
    const int64_t end = GetNow() + bundle.OwnSeconds * DateTimeUtils::ONE_SECOND_MS;
    own_times.Add(bundle.Uid, std::make_shared<LimitedBundleActivity>(
                                  LimitedBundleActivity{std::string(bundle.Uid), end}));
  }
  for (const Row& store : GetContent().GetRows(SheetId::Stores)) {
    AutoRefresh(player, store.GetUid(), /*is_seen=*/false);
  }
}

bool IsAnyStoreRefreshDue(const PlayerModel& player) {
  const auto is_due = [&](const auto& subject) { return IsDue(player, subject); };
  return std::ranges::any_of(GetContent().GetRows(SheetId::Stores), is_due) ||
         std::ranges::any_of(LookupAllBundleTimes(), is_due);
}

}  // namespace Vantor::TarvoShared
