#include <algorithm>
#include <cmath>
#include <utility>

#include "backend/xrq_json_adapter.h"
#include "player_model/context/game_constants.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/team_rules.h"
#include "services/command_server/account.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/backend.h"
#include "services/command_server/command.h"
#include "services/command_server/contestants.h"
#include "services/command_server/daily_rivals.h"
#include "services/command_server/matches.h"

namespace Vantor {

using namespace TarvoShared;
using Tarvo::XRQJsonAdapter;

namespace {

/// Whether the player could have decided the match's result alone. The player's own device usually
/// reports the results of bot matches, and an opponent at the same address may be the same person.
bool IsEasy(const Database::Row& match) {
  return match.GetInt("is_bot_match") != 0 || match.GetInt("is_of_neighbours") != 0;
}

/// The change of a player's Elo rating after a match. If both players had the same rating, the
/// winner gains half of `kMaxChange`.
int32_t GetRatingChange(int32_t own, int32_t other, double score) {
  constexpr double kMaxChange = 32;
  const double expected = 1 / (1 + std::pow(10, (other - own) / 400.0));
  return static_cast<int32_t>(std::lround(kMaxChange * (score - expected)));
}

int32_t GetRatingAfter(int32_t own, double score, const Database::Row& match) {
  const auto other = static_cast<int32_t>(match.GetInt("opponent_rating"));
  // A win would gain nothing, so a defeat must not cost anything. Otherwise the ratings of a family
  // would only fall.
  if (match.GetInt("is_of_neighbours") != 0 && own >= BEST_BOT_RATING) return own;
  const int32_t rating = std::max(own + GetRatingChange(own, other, score), 0);
  return IsEasy(match) ? std::min(rating, std::max(own, BEST_BOT_RATING)) : rating;
}

/// Whether an easy victory (see `IsEasy`) earns the bonus for rival heroes, and counts for the
/// daily rivalry and the alliance. It doesn't after many victories within 24 hours.
bool CountsDespiteEase(Backend& backend, std::string_view player_id) {
  constexpr int64_t kMaxInDay = 100;
  // Times in the future are from before the clock was set back.
  return backend.Database.GetInt(
             "SELECT count(*) FROM arena_wins WHERE player = ? AND time BETWEEN ? AND ?",
             {player_id, GetNow() - DateTimeUtils::ONE_DAY_MS, GetNow()}) < kMaxInDay;
}

/// Credits a match to the player's account. The rewards go to the characters that have played, even
/// if the player has selected a different team since.
ArenaEndResult BookMatch(Call& call, Standing standing, const Database::Row& match) {
  Backend& backend = call.Backend;
  OpenAccount& account = *call.Account;
  PlayerModel& player = *account.Player;
  Arena& arena = *player.Arena;
  const bool counts = !IsEasy(match) || CountsDespiteEase(backend, account.Id);
  const TextList team =
      GetUids(XRQJsonAdapter::DeserializeFromString<Contestant>(match.GetText("info")));
  // A draw counts as a win for both players, except for the rating.
  const bool did_win = standing != Standing::Lost;

  // The end isn't stored. If the match is credited late, the team may have rested since.
  constexpr int64_t kLongestMatch = 10 * DateTimeUtils::ONE_MINUTE_MS;
  const int64_t latest_end = match.GetInt("begin") + kLongestMatch;

  TextList selected = std::exchange(player.CharSelection, team);
  ArenaEndResult result;
  // If the content defines invalid rewards, the match is credited without them. An exception would
  // prevent the player from logging in, because the login also credits matches.
  try {
    TextList rewarded;
    for (const auto& character : GetCharacterSelection(player)) {
      if (did_win && IsCharacterRewardEligible(*character)) rewarded.push_back(character->Uid);
    }
    result = ProcessArenaRewards(player, did_win, counts && match.GetInt("has_rivalry") != 0,
                                 did_win ? ResetRewardEligibility(player, latest_end) : 0);
    for (const auto& update : *result.CharacterUpdates) {
      update->RewardEligible = Contains(rewarded, View(update->CharacterUid));
    }
  } catch (const RuleException& e) {
    backend.ReportError(e.what(), "the rewards of a match");
  }
  player.CharSelection = std::move(selected);

  const int32_t rating = arena.GetRating();
  const double score = standing == Standing::Won ? 1 : standing == Standing::Drawn ? 0.5 : 0;
  arena.SetRating(GetRatingAfter(rating, score, match));
  result.TrophiesEarned = arena.GetRating() - rating;
  result.IsBeyondLimit = did_win && !counts;
  arena.Streak =
      arena.DidWin != did_win
          ? 1
          : std::min(arena.Streak + 1, ConstantUtils::Get(GameConstants::PVP_RATING_MAX_STREAK));
  arena.DidWin = did_win;
  arena.DidCompleteFUE = true;
  arena.SetLastUsedCharacters(team);
  if (did_win) {
    arena.IncrementWins();
    if (counts) DailyRivals::CountWin(backend, account);
  }
  FinishArenaMatch(player, did_win);
  ArenaEvents::AddStanding(backend, account, call.IsLocal ? "" : call.SenderAddress);
  backend.Database.Run(
      "INSERT INTO arena_battles (player, count) VALUES (?, 1) "
      "ON CONFLICT DO UPDATE SET count = count + 1",
      {account.Id});
  return result;
}

}  // namespace

/// Resets the count of missed matches for each player who was present. The count was increased when
/// the match was found.
///
/// If the match didn't begin, the report may show all players as present, or none. Then only those
/// count as present who are still in the match's room. If all players are still there, no count is
/// reset, because it is unknown which of them has prevented the match.
static void ForgiveThosePresent(Backend& backend, const BattleEndArgs& report) {
  const auto players = backend.Database.Run(
      "SELECT player, (room, player) IN (SELECT room, player FROM room_members) AS is_in_room "
      "FROM contestants JOIN matches USING (room) "
      "WHERE room = ? AND standing <= ? AND is_hosted = 0",
      {View(report.RoomName), static_cast<int64_t>(Standing::Left)});
  const auto has_taken_part = [&](const Database::Row& player) {
    const auto has_stood_there = [&](const auto& stats) {
      return stats->PlayerId == player.GetText("player") &&
             std::ranges::any_of(View(stats->Characters),
                                 [](const auto& hero) { return hero->TimeUsed > 0; });
    };
    return std::ranges::any_of(View(report.WinningPlayers), has_stood_there) ||
           std::ranges::any_of(View(report.LosingPlayers), has_stood_there);
  };
  const auto is_in_room = [](const Database::Row& player) {
    return player.GetInt("is_in_room") != 0;
  };
  const auto forgive = [&](const auto& was_there) {
    for (const Database::Row& player : players) {
      if (!was_there(player)) continue;
      backend.Database.Run("UPDATE absences SET count = 0, excused = -1 WHERE player = ?",
                           {player.GetText("player")});
    }
  };
  const auto differ = [&](const auto& was_there) {
    return std::ranges::any_of(players, was_there) && !std::ranges::all_of(players, was_there);
  };
  const bool has_begun = View(report.WinningSideOfMap) != "-" || report.BattleDurationMs > 0;
  if (has_begun || differ(has_taken_part)) return forgive(has_taken_part);
  if (differ(is_in_room)) forgive(is_in_room);
}

void Matches::CallOff(Backend& backend, std::string_view room) {
  // This statement comes first, because the next one fails if the disk is full.
  backend.Database.Run("DELETE FROM battles WHERE room = ?1 OR ?1 = ''", {room});
  backend.Database.Run(
      "UPDATE contestants SET standing = ?1 WHERE standing <= ?2 AND (room = ?3 OR ?3 = '') AND "
      "room IN (SELECT room FROM matches WHERE is_hosted = 0)",
      {static_cast<int64_t>(Standing::CalledOff), static_cast<int64_t>(Standing::Left), room});
}

void Matches::EndWithoutReport(Backend& backend, std::string_view room, std::string_view absent) {
  backend.Database.Run(
      "UPDATE absences SET count = max(count - 1, 0) WHERE player != ? AND player IN "
      "(SELECT player FROM contestants JOIN matches USING (room) "
      "WHERE room = ? AND standing <= ? AND bot = '')",
      {absent, room, static_cast<int64_t>(Standing::Left)});
  CallOff(backend, room);
}

void Matches::End(Backend& backend, const BattleEndArgs& report) {
  const std::string_view winner = View(report.WinningSideOfMap);
  ForgiveThosePresent(backend, report);
  const auto get_standing = [&](const std::string& player) {
    if (winner == "-") return Standing::CalledOff;
    for (const auto& stats : View(report.WinningPlayers)) {
      if (stats->PlayerId == player) return winner == "=" ? Standing::Drawn : Standing::Won;
    }
    return Standing::Lost;
  };
  for (const Database::Row& row :
       backend.Database.Run("SELECT player FROM contestants WHERE room = ? AND standing <= ?",
                            {View(report.RoomName), static_cast<int64_t>(Standing::Left)})) {
    const std::string& player = row.GetText("player");
    backend.Database.Run(
        "UPDATE contestants SET standing = ? WHERE room = ? AND player = ?",
        {static_cast<int64_t>(get_standing(player)), View(report.RoomName), player});
  }
}

/// After a match against a bot, the player's missed matches no longer delay the search for other
/// players. If the player has missed more than `kFew` in a row, the delay only ends with time.
static void Excuse(Backend& backend, std::string_view player_id) {
  constexpr int64_t kFew = 3;
  backend.Database.Run(
      "UPDATE absences SET excused = count WHERE player = ? AND count BETWEEN 1 AND ?",
      {player_id, kFew});
}

void Matches::EndByDevice(Backend& backend, std::string_view player_id,
                          const BattleEndArgs& report) {
  // No match can be won in less than this time, in milliseconds. A match can be lost at any time.
  constexpr int64_t kShortestMatch = 20'000;
  const auto rows = backend.Database.Run(
      "SELECT is_hosted, begin FROM contestants JOIN matches USING (room) "
      "WHERE room = ? AND player = ? AND standing = ?",
      {View(report.RoomName), player_id, static_cast<int64_t>(Standing::Playing)});
  if (rows.empty()) return;
  if (rows[0].GetInt("is_hosted") != 0) {
    const int64_t duration = backend.Clock.GetNow() - rows[0].GetInt("begin");
    // `duration` is negative if the clock was set back.
    const bool has_lasted = duration < 0 || duration >= kShortestMatch;
    Require(View(report.WinningPlayers).empty() || has_lasted, GameStatus::InvalidArgument,
            "The match has only just begun");
    if (has_lasted) Excuse(backend, player_id);
    End(backend, report);
  } else if (View(report.WinningSideOfMap) == "-") {
    backend.Database.Run("UPDATE contestants SET standing = ? WHERE room = ? AND player = ?",
                         {static_cast<int64_t>(Standing::Left), View(report.RoomName), player_id});
  }
}

std::shared_ptr<BattleGetResultsResult> Matches::Book(Call& call) {
  std::shared_ptr<BattleGetResultsResult> result;
  for (const Database::Row& match : call.Backend.Database.Run(
           "SELECT room, begin, standing, opponent_rating, has_rivalry, info, "
           "bot != '' AS is_bot_match, room IN (SELECT room FROM neighbour_matches) "
           "AS is_of_neighbours "
           "FROM contestants JOIN matches USING (room) "
           "WHERE player = ? AND standing >= ? ORDER BY begin",
           {call.PlayerId, static_cast<int64_t>(Standing::Won)})) {
    const auto standing = static_cast<Standing>(match.GetInt("standing"));
    RemoveContestant(call.Backend, match.GetText("room"), call.PlayerId);
    if (standing == Standing::CalledOff) continue;
    result = std::make_shared<BattleGetResultsResult>();
    result->ArenaResult = std::make_shared<ArenaEndResult>(BookMatch(call, standing, match));
    result->DidWin = standing != Standing::Lost;
    result->PlayerModel = call.Account->Player;
  }
  return result;
}

std::shared_ptr<BattleGetResultsResult> Matches::BookMissed(Call& call) {
  auto booked = Book(call);
  if (booked && !booked->DidWin) {
    call.AddMessage("arena", XRQJsonAdapter::SerializeToDictionary(*booked->ArenaResult));
  }
  return booked;
}

}  // namespace Vantor
