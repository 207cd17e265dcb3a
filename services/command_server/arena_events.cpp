/*
 * Keeps one leaderboard per arena event in the `standings` table and settles an account when its
 * event is over. `account.ArenaEvent` ties the steps together: CloseEndedEvent sets it to the
 * running event, and only then can AddStanding list the player and UpdateStanding keep the score
 * current. Once the running event differs, CloseEndedEvent turns the rank into stored results and
 * resets the event's progress. All rankings use one order, higher score first and then smaller
 * player id, and their SQL must agree on it.
 */
#include "services/command_server/arena_events.h"

#include "backend/xrq_json_adapter.h"
#include "content/schema/sheet_id.h"
#include "player_model/context/game_constants.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/loot_rules.h"
#include "services/command_server/account.h"
#include "services/command_server/address_shares.h"
#include "services/command_server/backend.h"

namespace Vantor {

using namespace TarvoShared;

/// The id of the current arena event; empty if there is none.
static std::string_view GetRunningEvent(const Backend& backend) {
  return ArenaUtils::GetEvent(backend.Clock.GetNow()).value_or(EventResult()).EventId;
}

void ArenaEvents::AddStanding(Backend& backend, const Account& account, std::string_view address) {
  // If no event is running, GetRunningEvent returns an empty id, which would match an account
  // whose `ArenaEvent` is empty. The separate check for an empty id keeps such players out of the
  // table.
  if (account.Player->Arena->GetRating() <
          ConstantUtils::Get(GameConstants::ARENA_EVENT_MIN_RATING) ||
      account.ArenaEvent.empty() || account.ArenaEvent != GetRunningEvent(backend)) {
    return;
  }
  // A player who is already listed keeps the old row. A new row starts with placeholders, which
  // UpdateStanding replaces before the limit below sorts the players by score.
  backend.Database.Run(
      "INSERT OR IGNORE INTO standings (event, player, score, item) VALUES (?, ?, 0, '')",
      {account.ArenaEvent, account.Id});
  UpdateStanding(backend, account);
  if (address.empty()) return;
  const std::string what = "event " + account.ArenaEvent;
  // The table has no unique key, so the old share must go before the new one is inserted. Each
  // player then counts only for the latest address.
  backend.Database.Run("DELETE FROM address_shares WHERE what = ? AND player = ?",
                       {what, account.Id});
  backend.Database.Run(
      "INSERT INTO address_shares (what, address, player, until) VALUES (?, ?, ?, ?)",
      {what, address, account.Id, AddressShares::FOREVER});
  // Deletes all but the address's best `FEW` players, possibly including the one just added. In
  // SQLite, LIMIT -1 means no limit, so OFFSET alone decides: if `FEW` were 3, the fourth and
  // later players would go. A trigger then deletes their shares.
  backend.Database.Run(
      "DELETE FROM standings WHERE event = ?1 AND player IN "
      "(SELECT player FROM address_shares JOIN standings USING (player) "
      "WHERE event = ?1 AND what = ?2 AND address = ?3 ORDER BY score DESC, player "
      "LIMIT -1 OFFSET ?4)",
      {account.ArenaEvent, what, address, AddressShares::FEW});
}

void ArenaEvents::UpdateStanding(Backend& backend, const Account& account) {
  if (account.ArenaEvent != GetRunningEvent(backend)) return;
  PlayerLeaderboardItem item;
  item.Update(*account.Player);
  backend.Database.Run(
      "UPDATE standings SET score = ?3, item = ?4 "
      "WHERE event = ?1 AND player = ?2 AND (score != ?3 OR item != ?4)",
      {account.ArenaEvent, account.Id, account.Player->Arena->GetRating(),
       Tarvo::XRQJsonAdapter::SerializeToString(item)});
}

// Counts the rows that precede the player's row, plus that row itself. With the scores a = 900, b
// = 800 and c = 800, c gets 3: a is higher, b has the same score and a smaller id, and c counts
// itself. Without a row of the player the join is empty, which gives 0.
int32_t ArenaEvents::GetRank(Backend& backend, std::string_view event, std::string_view player_id) {
  return static_cast<int32_t>(backend.Database.GetInt(
      "SELECT count(*) FROM standings own JOIN standings other USING (event) "
      "WHERE event = ? AND own.player = ? AND (other.score > own.score OR "
      "(other.score = own.score AND other.player <= own.player))",
      {event, player_id}));
}

PersonalLeaderboardDataResult ArenaEvents::GetLeaderboard(Backend& backend, std::string_view event,
                                                          std::string_view player_id) {
  PersonalLeaderboardDataResult board{RecordList<PlayerLeaderboardData>(),
                                      GetRank(backend, event, player_id)};
  const auto add = [&](const Database::Row& row, int32_t rank) {
    const auto item = std::make_shared<PlayerLeaderboardItem>(
        Tarvo::XRQJsonAdapter::DeserializeFromString<PlayerLeaderboardItem>(row.GetText("item")));
    board.Players->push_back(std::make_shared<PlayerLeaderboardData>(PlayerLeaderboardData{
        row.GetText("player"), static_cast<int32_t>(row.GetInt("score")), rank, item}));
  };
  int32_t rank = 0;
  for (const Database::Row& row :
       backend.Database.Run("SELECT player, score, item FROM standings WHERE event = ? "
                            "ORDER BY score DESC, player LIMIT 100",
                            {event})) {
    add(row, ++rank);
  }
  // `rank` is now the number of listed rows. A player at rank 250 is behind the 100 listed ones
  // and is added with that rank, while rank 0, for a player without a standing, never passes this
  // check.
  if (board.Rank > rank) {
    add(backend.Database.Run(
            "SELECT player, score, item FROM standings WHERE event = ? AND player = ?",
            {event, player_id})[0],
        board.Rank);
  }
  return board;
}

/// Calls `rule`, which calculates or grants rewards. If a reward is missing in the content data,
/// only logs the error, so that the player can still log in. `rule` must look up all rewards before
/// it changes the account.
static void Pay(Backend& backend, const auto& rule) {
  try {
    rule();
  } catch (const RuleException& e) {
    backend.ReportError(e.what(), "the rewards of an event");
  }
}

static std::shared_ptr<ArenaEventResults> GetResults(Backend& backend, const Account& account,
                                                     int32_t rank) {
  const std::string& event = account.ArenaEvent;
  auto results = std::make_shared<ArenaEventResults>();
  results->EventId = event;
  results->FinalRank = rank;
  results->FinalScore = static_cast<int32_t>(backend.Database.GetInt(
      "SELECT score FROM standings WHERE event = ? AND player = ?", {event, account.Id}));
  // The list must exist even if Pay catches an exception and nothing is assigned, because the loop
  // below reads it.
  results->Rewards.emplace();
  Pay(backend, [&] {
    const int32_t level = account.Player->GetAccountLevel();
    results->Rewards = ArenaUtils::CalculateRewardsById(
        account.Id, event, ArenaUtils::GetArenaRewardId(event, level, rank), GetNow());
  });
  results->RankRewards.emplace();
  for (const Loot& loot : RewardUtils::ConvertRewardsToLoot(*results->Rewards)) {
    results->RankRewards->push_back(std::make_shared<Loot>(loot));
  }
  results->MilestoneRewards.emplace();
  // The account still holds the old event's wins and milestones here; CloseEndedEvent clears them
  // after this call.
  for (const std::string_view milestone : GetUnclaimedMilestoneRewards(*account.Player, event)) {
    results->MilestoneRewards->emplace_back(milestone);
  }
  return results;
}

void ArenaEvents::ForgetStandings(Backend& backend) {
  for (const Database::Row& row : backend.Database.Run("SELECT DISTINCT event FROM standings")) {
    if (backend.Content.HasUid(SheetId::Events, row.GetText("event"))) continue;
    backend.Database.Run("DELETE FROM standings WHERE event = ?", {row.GetText("event")});
  }
}

bool ArenaEvents::CloseEndedEvent(Backend& backend, OpenAccount& account) {
  const std::string_view running = GetRunningEvent(backend);
  if (account.ArenaEvent == running) return false;
  Arena& arena = *account.Player->Arena;
  // An event that is gone from the content counts as rank 0, even if its standings haven't been
  // deleted yet, so no results are made for it.
  const bool is_known = backend.Content.HasUid(SheetId::Events, account.ArenaEvent);
  const int32_t rank = is_known ? GetRank(backend, account.ArenaEvent, account.Id) : 0;
  // Must be computed before the resets below, which clear the wins and milestones.
  const bool is_changed = rank > 0 || arena.EventWins != 0 || !arena.MilestoneRewards.empty();
  if (rank > 0) {
    // The account can only hold the results of one event. If it still holds those of an earlier
    // event, the rewards for them are granted now.
    Pay(backend, [&] { ClaimPreviousEventRewards(*account.Player); });
    arena.PreviousEventResults = GetResults(backend, account, rank);
  } else if (!account.ArenaEvent.empty()) {
    // Players on the leaderboard receive their milestone rewards later, together with the event's
    // results. This player isn't on the leaderboard, and receives them now.
    Pay(backend, [&] { ClaimMilestoneRewards(*account.Player, account.ArenaEvent); });
  }
  arena.EventWins = 0;
  arena.MilestoneRewards.clear();
  // From now on AddStanding and UpdateStanding accept the account for the running event. The steps
  // above still needed the old id.
  account.ArenaEvent = running;
  return is_changed;
}

}  // namespace Vantor
