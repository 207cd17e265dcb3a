#include "services/command_server/matches.h"

#include <algorithm>
#include <cstdlib>

#include "backend/xrq_json_adapter.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "match/relay/battle_server_proof.h"
#include "platform/system/clock.h"
#include "platform/system/crypto.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/battle_maps.h"
#include "player_model/rules/bots.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/team_rules.h"
#include "services/command_server/account.h"
#include "services/command_server/alliances.h"
#include "services/command_server/backend.h"
#include "services/command_server/command.h"
#include "services/command_server/contestants.h"

namespace Vantor {

using namespace TarvoShared;
using Tarvo::XRQJsonAdapter;

namespace {

constexpr int64_t kSecond = 1000;
/// A player's search for a match ends if the game hasn't polled for this time. The game may have
/// crashed.
constexpr int64_t kSearchLifetime = 10 * kSecond;

/// Describes the player and the team to opponents. Throws if the player isn't allowed to use this
/// team.
Contestant Describe(const Account& account, const FindMatchArgs& args) {
  const PlayerModel& player = *account.Player;
  Contestant contestant;
  contestant.OpponentId = account.Id;
  contestant.OpponentName = player.AccountDetails->Name;
  contestant.OpponentAvatar = player.AccountDetails->CurrentAvatar;
  contestant.OpponentLevel = player.GetAccountLevel();
  Require(View(args.Characters).size() == Arena::ARENA_CHARACTERS_COUNT,
          GameStatus::InvalidArgument, "The team is too small or too large");
  RecordList<CharacterData>& team = contestant.OpponentCharacterSelection.emplace();
  for (const OptionalText& uid : View(args.Characters)) {
    const bool is_new = std::none_of(team.begin(), team.end(),
                                     [&](const auto& other) { return other->Uid == uid; });
    Require(is_new, GameStatus::InvalidArgument, "The team has a character twice");
    team.push_back(std::make_shared<CharacterData>(GetCharacter(player, View(uid))));
  }
  if (!View(args.Squad).empty()) {
    contestant.OpponentSquadSelection = GetSquad(player, View(args.Squad)).Uid;
  }
  return contestant;
}

/// Makes a bot's character weak, for players who have never won a match.
void Weaken(CharacterData& character, const RecordList<CharacterData>& opponents) {
  const auto get_least = [&](auto field) {
    return (*std::ranges::min_element(opponents, {},
                                      [&](const auto& other) { return (*other).*field; }))
               .get()
               ->*field;
  };
  character.Level = get_least(&CharacterData::Level);
  character.Rank = get_least(&CharacterData::Rank);
  if (character.SlotTiers) std::ranges::fill(*character.SlotTiers, 0);
}

Contestant MakeBot(const Contestant& player, bool has_won) {
  Contestant bot;
  bot.OpponentId = BotUtils::BOT_ID;
  bot.OpponentName = BotUtils::GetRandomBotName();
  bot.OpponentLevel = player.OpponentLevel;
  bot.OpponentCharacterSelection =
      BotUtils::GenerateBotControlledCharacterSelection(*player.OpponentCharacterSelection);
  constexpr int32_t kFirstRank = 1;
  const bool is_beginner = std::ranges::all_of(
      *player.OpponentCharacterSelection, [](const auto& own) { return own->Rank <= kFirstRank; });
  for (const auto& character : *bot.OpponentCharacterSelection) {
    if (!has_won) Weaken(*character, *player.OpponentCharacterSelection);
    // A bot's characters usually get random ranks near the average rank of the player's team.
    // Against beginners, they always have the lowest rank.
    if (is_beginner) character->Rank = kFirstRank;
  }
  if (!bot.OpponentCharacterSelection->empty()) {
    bot.OpponentAvatar = GetContent().GetString(View(bot.OpponentCharacterSelection->front()->Uid),
                                                CharactersColumnId::Avatar);
  }
  bot.OpponentSquadSelection = BotUtils::GenerateBotControlledSquadSelection();
  return bot;
}

int64_t CountBattles(Backend& backend, std::string_view player_id) {
  return backend.Database.GetInt("SELECT count FROM arena_battles WHERE player = ?", {player_id});
}

/// How long to search for a human opponent before the player gets a bot, in milliseconds.
int64_t GetPatience(const Backend& backend, std::string_view player_id, int64_t search_begin) {
  // If no other player was online recently, the player only waits for a short time.
  constexpr int64_t kRecently = DateTimeUtils::ONE_HOUR_MS;
  constexpr int64_t kAlone = 3 * kSecond;
  // Finding another player may take this long. Games poll once a second, and the first poll never
  // leads to a match with another player.
  constexpr int64_t kUntilFound = 2 * kSecond;
  const int64_t others = backend.LatestPlayers.GetTimeOfOthers(player_id);
  const int64_t now = backend.Clock.GetNow();
  // A time in the future means that the clock was set back.
  if (others < now - kRecently || others > now) return kAlone;
  const int64_t jitter = std::max(ConstantUtils::Get(GameConstants::BOT_MATCH_JITTER), 0) * kSecond;
  return ConstantUtils::Get(GameConstants::BOT_MATCH_WAIT_TIME) * kSecond - jitter + kUntilFound +
         search_begin % (2 * jitter + 1);
}

void AddContestant(Backend& backend, std::string_view room, const Contestant& contestant,
                   const Contestant& opponent, int32_t opponent_rating) {
  backend.Database.Run(
      "INSERT INTO contestants (room, player, opponent_rating, has_rivalry, info, standing) "
      "VALUES (?, ?, ?, ?, ?, ?)",
      {room, View(contestant.OpponentId), int64_t{opponent_rating},
       int64_t{CharacterStatsUtils::HasHeroRivalry(GetUids(contestant), GetUids(opponent))},
       XRQJsonAdapter::SerializeToString(contestant), static_cast<int64_t>(Standing::Called)});
  backend.Database.Run("DELETE FROM searches WHERE player = ?", {View(contestant.OpponentId)});
}

/// Returns the map for a match: a special one if all players are new to the arena, otherwise the
/// arena's current map.
std::string GetMap(Backend& backend, std::string_view wanted, std::string_view wanted_by_other) {
  const std::string_view first = ConstantUtils::Get(GameConstants::PLAYER_FUE_FIRST_PVP_MAP);
  const std::string_view current = BattleUtils::GetMapId(backend.Clock.GetNow());
  return std::string(wanted == first && wanted_by_other == first ? first : current);
}

/// Whether all players are beginners. Their matches get only a part of the battle servers.
/// Otherwise somebody could occupy all servers with masses of new accounts.
bool AreBeginners(Backend& backend, const Contestant& one, const Contestant& other) {
  constexpr int32_t kExperienced = 3;
  const auto is_experienced = [&](const Contestant& player) {
    // A modified game can reach this level within minutes, but it can't make its account older.
    return player.OpponentLevel >= kExperienced &&
           backend.Database.GetInt(
               "SELECT count(*) FROM new_accounts WHERE player = ? AND time > ?",
               {View(player.OpponentId), backend.Clock.GetNow() - DateTimeUtils::ONE_DAY_MS}) == 0;
  };
  return !is_experienced(one) && !is_experienced(other);
}

/// What the backend must know about a match on a battle server before it begins.
struct BattlePlan {
  std::string Map;
  /// Whether all players are beginners, see `AreBeginners`.
  bool IsOfBeginners = false;
  /// The network address of one of the players.
  std::string_view Address;
};

/// Whether another match may use a battle server. The number of such matches is limited for each
/// network address, and for beginners.
bool HasShare(Backend& backend, const BattlePlan& plan) {
  // The maximum number of simultaneous matches with the same `BattlePlan::Address`.
  constexpr int kMaxOfAddress = 25;
  // The maximum number of simultaneous matches of beginners.
  constexpr int kMaxOfBeginners = 50;
  const Database::Row battles = backend.Database.Run(
      "SELECT sum(address = ?) AS of_address, sum(is_of_beginners) AS of_beginners FROM battles",
      {plan.Address})[0];
  return battles.GetInt("of_address") < kMaxOfAddress &&
         (!plan.IsOfBeginners || battles.GetInt("of_beginners") < kMaxOfBeginners);
}

/// Takes a manually started battle server off the waiting list, and returns its room; empty if
/// there is none.
std::string TakeWaitingServer(Backend& backend) {
  // Skips servers that have waited for long. They could time out while the players are loading.
  const int64_t max_wait = ConstantUtils::Get(GameConstants::PVP_LOAD_TIMEOUT) * kSecond / 2;
  const auto rows = backend.Database.Run(
      "DELETE FROM waiting_servers WHERE room = "
      "(SELECT min(room) FROM waiting_servers WHERE since > ?) RETURNING room",
      {Clock::GetSteadyMilliseconds() - max_wait});
  return rows.empty() ? "" : rows[0].GetText("room");
}

/// Creates a match and returns its room; empty if no match can be started now.
std::string BeginMatch(Backend& backend, const BattlePlan& plan, const Contestant* bot,
                       int32_t bot_level = 0) {
  const bool is_hosted = bot && ConstantUtils::Get(GameConstants::BOT_MATCH_CLIENT_HOSTED);
  std::string room = bot ? "" : TakeWaitingServer(backend);
  const bool has_server = !room.empty();
  if (room.empty()) {
    if (!is_hosted && (!backend.HasBattleServer() || !HasShare(backend, plan))) return "";
    room = Crypto::ToHex(Crypto::RandomBytes(12));
  }
  const int64_t now = backend.Clock.GetNow();
  backend.Database.Run(
      "INSERT INTO matches (room, begin, is_hosted, bot_level, bot) VALUES (?, ?, ?, ?, ?)",
      {room, now, int64_t{is_hosted}, int64_t{bot_level},
       bot ? XRQJsonAdapter::SerializeToString(*bot) : std::string()});
  if (!is_hosted) {
    backend.Database.Run(
        "INSERT INTO battles (room, map, time, has_server, is_of_beginners, address) "
        "VALUES (?, ?, ?, ?, ?, ?)",
        {room, plan.Map, now, int64_t{has_server}, int64_t{plan.IsOfBeginners}, plan.Address});
  }
  return room;
}

/// Refuses games with older content. They then offer to reload. Battle servers send row numbers of
/// the current content. In older content, the same numbers could belong to other heroes.
void RequireCurrentContent(Backend& backend, std::string_view player_id) {
  Require(backend.IsUpToDate(player_id), GameStatus::OldContent,
          "The game was started with older content");
}

void BeginBotMatch(Backend& backend, const Account& account, const Contestant& contestant,
                   std::string_view map, std::string_view address) {
  if (!ConstantUtils::Get(GameConstants::BOT_MATCH_CLIENT_HOSTED)) {
    RequireCurrentContent(backend, account.Id);
  }
  const int32_t rating = account.Player->Arena->GetRating();
  const Contestant bot = MakeBot(contestant, account.Player->Arena->TotalLifetimeWins > 0);
  const std::string room = BeginMatch(
      backend, {GetMap(backend, map, map), AreBeginners(backend, contestant, contestant), address},
      &bot, BotUtils::GetBotLevel(CountBattles(backend, account.Id), rating));
  if (room.empty()) return;
  AddContestant(backend, room, contestant, bot, std::min(rating, BEST_BOT_RATING));
}

/// The value by which opponents are matched: the rating, plus a bonus for purchases.
int64_t GetStrength(const Account& account) {
  constexpr int32_t kMaxSpendMod = 100;
  return account.Player->Arena->GetRating() + std::min(account.Player->SpendMod, kMaxSpendMod);
}

struct Search {
  int64_t Begin = 0;
  int64_t PreviousPoll = 0;
  /// Whether the player has searched long enough to be matched with other players, see
  /// `GetProbation`.
  bool IsReady = false;
};

/// Finds another player who is searching in the same region, with the current content.
/// `is_patient`: only accepts players of similar strength. This is false after a long search.
///
/// Ignores players who haven't polled since this player's previous poll, because they may have
/// closed the game. If both are still searching, at least one of them can find the other.
std::optional<Database::Row> FindOpponent(Backend& backend, const Account& account,
                                          const Search& search, std::string_view region,
                                          bool is_patient) {
  const int64_t max_difference = ConstantUtils::Get(GameConstants::MAX_MATCH_SCORE_DIFFERENCE);
  const auto rows = backend.Database.Run(
      "SELECT info, accounts.rating AS true_rating, map, address FROM searches "
      "JOIN accounts ON accounts.id = player "
      "JOIN started_games USING (player) "
      "WHERE player != ?1 AND last_poll BETWEEN ?2 AND ?7 AND is_ready = 1 AND region = ?3 "
      "AND content = ?8 "
      "AND (?4 = 0 OR abs(searches.rating - ?5) <= ?6) "
      "ORDER BY abs(searches.rating - ?5), begin LIMIT 1",
      {account.Id, search.PreviousPoll, region, int64_t{is_patient}, GetStrength(account),
       max_difference, backend.Clock.GetNow(), int64_t{backend.ManifestVersion}});
  return rows.empty() ? std::nullopt : std::optional(rows[0]);
}

/// Whether anybody else is searching in the region. Closed games still count for `kSearchLifetime`.
bool AreOthersSearching(Backend& backend, std::string_view player_id, std::string_view region) {
  const int64_t now = backend.Clock.GetNow();
  return backend.Database.GetInt(
             "SELECT count(*) FROM searches "
             "WHERE player != ? AND region = ? AND last_poll BETWEEN ? AND ?",
             {player_id, region, now - kSearchLifetime, now}) > 0;
}

/// How long a player must search before being matched with other players, in milliseconds. The more
/// matches the player has recently missed in a row, the longer this time is. A match against a bot
/// can make up for them if there are at most three.
///
/// Many missed matches by other players of the same network address can also make it longer.
/// Otherwise somebody could keep missing matches with new accounts.
int64_t GetProbation(Backend& backend, std::string_view player_id, std::string_view address) {
  // How many missed matches of other players at the address are ignored.
  constexpr int64_t kIgnoredOfOthers = 20;
  // The usual time. It is shorter than the interval between two polls, so that the player can be
  // matched at the next poll.
  constexpr int64_t kUsual = kSecond / 2;
  // The extra time after one missed match: the player can still meet others before getting a bot.
  // After two in a row, the extra time is four times as long, so the player gets a bot first.
  constexpr int64_t kForAbsence = 8 * kSecond;
  // The player's missed matches are ignored if the latest of them was longer ago than this.
  constexpr int64_t kOwnMemory = 900 * kSecond;
  const auto known = backend.Database.Run(
      "SELECT count FROM absences WHERE player = ? AND time > ? AND count != excused",
      {player_id, backend.Clock.GetNow() - kOwnMemory});
  const int64_t own = known.empty() ? 0 : known[0].GetInt("count");
  // If the player has recently taken part in a match and missed none since, the missed matches of
  // others don't matter.
  if (!known.empty() && own == 0) return kUsual;
  // Ignores players who may still be taking part in their match.
  const int64_t others = backend.Database.GetInt(
      "SELECT sum(count) FROM absences a WHERE address = ? AND player != ? AND NOT EXISTS "
      "(SELECT * FROM contestants JOIN matches USING (room) "
      "WHERE player = a.player AND standing <= ? AND is_hosted = 0)",
      {address, player_id, static_cast<int64_t>(Standing::Playing)});
  return kUsual + (own * own + std::max(others - kIgnoredOfOthers, int64_t{0})) * kForAbsence;
}

/// Returns the region in which the player searches. Ignores a region that the relay doesn't have.
/// Otherwise two modified games could choose one in which they only find each other.
std::string_view GetRegion(const Backend& backend, std::string_view wanted) {
  const auto found =
      std::ranges::find(backend.Regions, wanted, &std::pair<std::string, std::string>::first);
  return found == backend.Regions.end() ? backend.Regions.front().first : found->first;
}

/// Records that the player's game has polled for a match. This continues the player's search, or
/// starts a new one.
Search NotePoll(Backend& backend, const Account& account, const Contestant& contestant,
                const FindMatchArgs& args, std::string_view address) {
  const Database::Row search = backend.Database.Run(
      "INSERT INTO searches (player, begin, previous_poll, last_poll, is_ready, region, rating, "
      "map, info, address) VALUES (?1, ?2, ?2, ?2, 0, ?4, ?5, ?6, ?7, ?9) "
      "ON CONFLICT DO UPDATE SET "
      "begin = iif(last_poll BETWEEN ?2 - ?3 AND ?2, begin, ?2), "
      "is_ready = last_poll BETWEEN ?2 - ?3 AND ?2 AND begin <= ?2 - ?8, "
      "previous_poll = last_poll, last_poll = ?2, "
      "region = ?4, rating = ?5, map = ?6, info = ?7, address = ?9 "
      "RETURNING begin, previous_poll, is_ready",
      {account.Id, backend.Clock.GetNow(), kSearchLifetime, GetRegion(backend, View(args.Region)),
       GetStrength(account), View(args.MapId), XRQJsonAdapter::SerializeToString(contestant),
       GetProbation(backend, account.Id, address), address})[0];
  return {search.GetInt("begin"), search.GetInt("previous_poll"), search.GetInt("is_ready") != 0};
}

/// Tries to start a match with a suitable opponent, or with a bot if the player has waited long
/// enough. Players with few matches or a low rating get a bot at once.
void TryBeginMatch(Call& call, const FindMatchArgs& args) {
  Backend& backend = call.Backend;
  const Account& account = *call.Account;
  const std::string& address = call.SenderAddress;
  Contestant contestant = Describe(account, args);
  if (const auto alliance = Alliances::GetInfo(backend, account.Id)) {
    contestant.OpponentGuildName = alliance->GuildName;
  }
  const Search search = NotePoll(backend, account, contestant, args, address);
  const int32_t rating = account.Player->Arena->GetRating();
  const std::string_view map = View(args.MapId);
  if (BotUtils::ShouldMatchWithBot(CountBattles(backend, account.Id), rating)) {
    return BeginBotMatch(backend, account, contestant, map, address);
  }
  const std::string_view region = GetRegion(backend, View(args.Region));
  // The first poll isn't refused, since that would undo its entry in `searches`. Another player
  // with older content would then not be refused either.
  if (search.IsReady && AreOthersSearching(backend, account.Id, region)) {
    RequireCurrentContent(backend, account.Id);
  }
  const int64_t waited = backend.Clock.GetNow() - search.Begin;
  const int64_t patience = GetPatience(backend, account.Id, search.Begin);
  const auto found = search.IsReady
                         ? FindOpponent(backend, account, search, region, waited < patience / 2)
                         : std::nullopt;
  if (found) {
    const auto opponent = XRQJsonAdapter::DeserializeFromString<Contestant>(found->GetText("info"));
    const std::string room = BeginMatch(backend,
                                        {GetMap(backend, map, found->GetText("map")),
                                         AreBeginners(backend, contestant, opponent), address},
                                        nullptr);
    if (!room.empty()) {
      backend.Database.Run(
          "INSERT INTO absences (player, count, time, address, excused) "
          "SELECT player, 1, last_poll, address, 0 FROM searches "
          "WHERE player IN (?, ?) ON CONFLICT DO UPDATE SET count = count + 1, "
          "time = excluded.time, address = excluded.address",
          {account.Id, View(opponent.OpponentId)});
      AddContestant(backend, room, contestant, opponent,
                    static_cast<int32_t>(found->GetInt("true_rating")));
      AddContestant(backend, room, opponent, contestant, rating);
      if (!call.IsLocal && found->GetText("address") == address) {
        backend.Database.Run("INSERT INTO neighbour_matches (room) VALUES (?)", {room});
      }
      return;
    }
  }
  if (waited >= patience) BeginBotMatch(backend, account, contestant, map, address);
}

/// Records that the player was invited to the match, and returns the invitation.
FindMatchResult InviteToMatch(Backend& backend, std::string_view player_id,
                              const Database::Row& match) {
  const std::string& room = match.GetText("room");
  backend.Database.Run("UPDATE contestants SET standing = ? WHERE room = ? AND player = ?",
                       {static_cast<int64_t>(Standing::Playing), room, player_id});
  FindMatchResult result;
  result.RoomId = room;
  result.Token = backend.Keys.GetRoomToken(room, player_id);
  result.Count = 2;
  result.IsBotMatch = !match.GetText("bot").empty();
  result.BotLevel = static_cast<int32_t>(match.GetInt("bot_level"));
  if (match.GetInt("has_battle") != 0) result.MapId = match.GetText("map");
  std::string opponent = match.GetText("bot");
  if (!result.IsBotMatch) {
    const auto others = backend.Database.Run(
        "SELECT info FROM contestants WHERE room = ? AND player != ?", {room, player_id});
    if (!others.empty()) opponent = others[0].GetText("info");
  }
  if (!opponent.empty()) {
    result.OpponentInfo =
        std::make_shared<Contestant>(XRQJsonAdapter::DeserializeFromString<Contestant>(opponent));
  }
  return result;
}

}  // namespace

/// Deletes old records of missed matches. Cancels matches whose battle server wasn't started in
/// time, because no player has joined.
static void RemoveExpired(Backend& backend) {
  const int64_t now = backend.Clock.GetNow();
  backend.Database.Run("DELETE FROM absences WHERE time NOT BETWEEN ? AND ?",
                       {now - DateTimeUtils::ONE_HOUR_MS, now});
  const int64_t patience = ConstantUtils::Get(GameConstants::PVP_LOAD_TIMEOUT) * kSecond;
  // Uses `abs`, because the clock may have been set back.
  for (const Database::Row& battle :
       backend.Database.Run("SELECT room FROM battles WHERE has_server = 0 AND abs(? - time) > ?",
                            {now, patience})) {
    Matches::CallOff(backend, battle.GetText("room"));
  }
}

FindMatchResult Matches::Find(Call& call, const FindMatchArgs& args) {
  // A player who searches has left any earlier match. The match's server usually notices that and
  // ends the match within this many seconds.
  constexpr int32_t kUntilNoticed = 15;
  Backend& backend = call.Backend;
  RemoveExpired(backend);
  const std::shared_ptr<BattleGetResultsResult> booked = BookMissed(call);
  const auto find_open = [&] {
    return backend.Database.Run(
        "SELECT room, standing, is_hosted, bot, bot_level, b.room NOT NULL AS has_battle, map, "
        "has_server FROM contestants JOIN matches USING (room) LEFT JOIN battles b USING (room) "
        "WHERE player = ? AND standing <= ?",
        {call.PlayerId, static_cast<int64_t>(Standing::Playing)});
  };
  auto open = find_open();
  const auto is_called = [&] {
    return !open.empty() && open[0].GetInt("standing") == static_cast<int64_t>(Standing::Called);
  };
  // Nobody has entered the match's room yet, and this player no longer will. So the match is
  // cancelled, and only this player counts as absent.
  if (!open.empty() && !is_called() && !args.ShouldCancel && open[0].GetInt("has_battle") != 0 &&
      open[0].GetInt("has_server") == 0) {
    EndWithoutReport(backend, open[0].GetText("room"), call.PlayerId);
    RemoveContestant(backend, open[0].GetText("room"), call.PlayerId);
    open.clear();
  }
  // A device that hosted a match never reports its result after starting a new search. Any other
  // match has ended if it isn't in `battles`, even if its end couldn't be stored in `contestants`,
  // for instance because the disk was full.
  const bool is_over =
      !open.empty() &&
      (open[0].GetInt("is_hosted") != 0 ? !args.ShouldCancel : open[0].GetInt("has_battle") == 0);
  if (is_over) {
    RemoveContestant(backend, open[0].GetText("room"), call.PlayerId);
    open.clear();
  }

  FindMatchResult result;
  // A defeat that the player hasn't seen yet also ends the search, so that the game can show it.
  const bool is_cancelled = args.ShouldCancel || (booked && !booked->DidWin);
  if (!is_called() && is_cancelled) {
    backend.Database.Run("DELETE FROM searches WHERE player = ?", {call.PlayerId});
    result.WasCancelled = true;
  } else if (open.empty()) {
    TryBeginMatch(call, args);
    open = find_open();
  } else if (!is_called()) {
    result.WaitTime = kUntilNoticed;
  }
  // The player is invited even after cancelling the search, because the opponent is already
  // waiting.
  if (is_called()) result = InviteToMatch(backend, call.PlayerId, open[0]);
  if (booked) result.PlayerModel = call.Account->Player;
  return result;
}

/// Returns false if no battle server can be started now.
static bool TryStartServer(Backend& backend, const BattleServerOrder& order) try {
  return backend.StartBattleServer(order);
} catch (const std::exception& e) {
  backend.ReportError(e.what(), "battle servers");
  return false;
}

bool Matches::Admit(Backend& backend, std::string_view room, std::string_view player_id) {
  const auto expected = backend.Database.Run(
      "SELECT map, has_server, bot != '' AS is_bot_match, bot_level FROM battles "
      "JOIN matches USING (room) JOIN contestants USING (room) "
      "WHERE room = ? AND player = ? AND standing <= ?",
      {room, player_id, static_cast<int64_t>(Standing::Playing)});
  if (expected.empty()) return false;
  const Database::Row& battle = expected[0];
  if (battle.GetInt("has_server") != 0) return true;
  const bool is_bot_match = battle.GetInt("is_bot_match") != 0;
  if (!TryStartServer(backend, {.Room = std::string(room),
                                .MapId = battle.GetText("map"),
                                .Players = is_bot_match ? 1 : 2,
                                .IsBotMatch = is_bot_match,
                                .BotLevel = static_cast<int32_t>(battle.GetInt("bot_level"))})) {
    EndWithoutReport(backend, room);
    return false;
  }
  backend.Database.Run("UPDATE battles SET has_server = 1 WHERE room = ?", {room});
  return true;
}

void Matches::OnServer(Backend& backend, std::string_view room, bool is_there) {
  // Only the rooms of manually started servers have this prefix. All other servers belong to
  // existing matches.
  if (is_there && room.starts_with(ROOM_BY_HAND)) {
    backend.Database.Run("INSERT OR IGNORE INTO waiting_servers (room, since) VALUES (?, ?)",
                         {room, Clock::GetSteadyMilliseconds()});
  } else if (!is_there) {
    backend.Database.Run("DELETE FROM waiting_servers WHERE room = ?", {room});
    EndWithoutReport(backend, room);
  }
}

void Matches::OnPlayer(Backend& backend, std::string_view room, std::string_view player_id,
                       bool is_there) {
  if (is_there) {
    backend.Database.Run("INSERT OR IGNORE INTO room_members (room, player) VALUES (?, ?)",
                         {room, player_id});
  } else {
    backend.Database.Run("DELETE FROM room_members WHERE room = ? AND player = ?",
                         {room, player_id});
  }
}

static std::shared_ptr<GetPlayerSelectionResult> GetSelection(const Contestant& player,
                                                              const std::string& bot_text) {
  auto selection = std::make_shared<GetPlayerSelectionResult>();
  selection->PlayerUid = player.OpponentId;
  selection->PlayerName = player.OpponentName;
  selection->PlayerAvatarUid = player.OpponentAvatar;
  selection->Characters = player.OpponentCharacterSelection;
  selection->Squad = player.OpponentSquadSelection;
  if (!bot_text.empty()) {
    const auto bot = XRQJsonAdapter::DeserializeFromString<Contestant>(bot_text);
    selection->BotCharacterSelection = bot.OpponentCharacterSelection;
    selection->BotSquadSelection = bot.OpponentSquadSelection;
  }
  return selection;
}

BattleGetAllPlayerSelectionsResult Matches::GetSelections(Backend& backend, std::string_view room) {
  BattleGetAllPlayerSelectionsResult result;
  result.SelectionResults.emplace();
  for (const Database::Row& row :
       backend.Database.Run("SELECT info, bot FROM contestants JOIN matches USING (room) "
                            "WHERE room = ? ORDER BY player",
                            {room})) {
    result.SelectionResults->push_back(
        GetSelection(XRQJsonAdapter::DeserializeFromString<Contestant>(row.GetText("info")),
                     row.GetText("bot")));
  }
  return result;
}

std::shared_ptr<GetPlayerSelectionResult> Matches::FindSelection(Backend& backend,
                                                                 std::string_view player_id) {
  const auto rows = backend.Database.Run(
      "SELECT info FROM contestants JOIN matches USING (room) WHERE player = ? ORDER BY begin DESC",
      {player_id});
  return rows.empty()
             ? nullptr
             : GetSelection(
                   XRQJsonAdapter::DeserializeFromString<Contestant>(rows[0].GetText("info")), "");
}

}  // namespace Vantor
