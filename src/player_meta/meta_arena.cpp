#include "backend/args/arena_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/login_results.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "player_meta/meta_support.h"
#include "player_model/game_status.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/battle_maps.h"
#include "shared_support/calendar.h"

namespace Vantor::PlayerMetaUtils {

int32_t GetArenaRating() { return GetPlayer()->Arena->GetRating(); }

// Events

std::optional<Rules::EventResult> GetArenaEvent(int64_t time) {
  std::optional<Rules::EventResult> event;
  Debug::Guard([&] { event = Rules::ArenaUtils::GetEvent(time); });
  return event;
}

std::optional<Rules::EventResult> GetArenaEventDetails() { return GetArenaEvent(GetTime()); }

std::string GetPreviousArenaEventId() {
  const auto results = GetPlayer()->Arena->PreviousEventResults;
  return results ? results->EventId.value_or("") : "";
}

int32_t GetPreviousArenaEventRank() {
  const auto results = GetPlayer()->Arena->PreviousEventResults;
  return results ? results->FinalRank : 1;
}

RecordList<Rules::Loot> GetPreviousArenaEventRankRewards() {
  const auto results = GetPlayer()->Arena->PreviousEventResults;
  return results && results->RankRewards ? *results->RankRewards : RecordList<Rules::Loot>();
}

Uids GetPreviousArenaEventMilestoneRewards() {
  const auto results = GetPlayer()->Arena->PreviousEventResults;
  return results ? ToUids(View(results->MilestoneRewards)) : Uids();
}

/// `rule` returns the id of the event whose rewards it has paid.
static bool ClaimForEvent(std::string_view suffix,
                          const std::function<Rules::OptionalText(PlayerModel&)>& rule) {
  const AnyRecord args = Rules::ClaimArenaEventRewardArgs();
  return Predict({suffix, args}, [&](PlayerModel& player) {
    args.As<Rules::ClaimArenaEventRewardArgs>()->ArenaEventId = rule(player);
  });
}

bool ClaimArenaMilestoneRewards() {
  return ClaimForEvent("arena.claimMilestoneReward", [](PlayerModel& player) {
    FlushEvents();
    const std::optional<Rules::EventResult> event = GetArenaEventDetails();
    const Uid id = event ? event->EventId : "";
    Rules::ClaimMilestoneRewards(player, id);
    return Rules::OptionalText(id);
  });
}

bool ClaimPreviousArenaEventRewards() {
  return ClaimForEvent("arena.claimEventRewards", [](PlayerModel& player) {
    const auto results = player.Arena->PreviousEventResults;
    Rules::ClaimPreviousEventRewards(player);
    return results ? results->EventId : std::nullopt;
  });
}

// Maps

std::string GetCurrentMapId() {
  const Uid first = Rules::ConstantUtils::Get(GameConstants::PLAYER_FUE_FIRST_PVP_MAP);
  if (!GetPlayer()->Arena->DidCompleteFUE && !first.empty()) return std::string(first);
  return GetCurrentMapId(GetTime());
}

std::string GetCurrentMapId(int64_t time) {
  return std::string(Rules::BattleUtils::GetMapId(time));
}

std::string GetDailyMapIdForDay(int64_t start_time, int32_t add_days) {
  const DateTime day = DateTime::FromUnixMilliseconds(start_time).AddDays(add_days);
  return GetCurrentMapId(day.ToUnixSeconds() * 1000);
}

int32_t GetDayOfWeek(int64_t start_time, int32_t add_days) {
  Portway::Calendar day(0);
  day.SetTime(DateTime::FromUnixMilliseconds(start_time).AddDays(add_days));
  return static_cast<int32_t>(day.Get(Portway::Calendar::DayOfWeek));
}

int64_t GetTimeUntilMapChange() { return Rules::BattleUtils::GetTimeUntilMapChange(GetTime()); }

// Battles

bool NotifyArenaDisconnect(std::string_view opponent_id, std::string_view battle_id) {
  Rules::ArenaOpponentArgs args;
  args.OpponentId = opponent_id;
  args.BattleId = battle_id;
  return Request({"arena.notifyDisconnect", std::move(args)});
}

void GetBattleEndResults(std::function<void(Reply&)> handler) {
  Request({.Suffix = "battle.getresults", .OnReply = std::move(handler), .IsBlocking = true});
}

void ConsolidateBattleResults(std::function<void(Reply&)> handler) {
  Request(
      {.Suffix = "battle.consolidateresults", .OnReply = std::move(handler), .IsBlocking = true});
}

// Requests to the backend

static void SendLeaderboard(EventId id, const Rules::PersonalLeaderboardDataResult* result) {
  if (result && result->Players) {
    SendClientEvent(id, Boxed(*result->Players));
  } else {
    SendClientEvent(id);
  }
}

bool GetArenaEventLeaderboard(Callback callback) {
  const auto on_reply = [callback = std::move(callback)](Reply& reply) {
    std::shared_ptr<Rules::PersonalLeaderboardDataResult> result;
    if (reply.GetStatus() == static_cast<int32_t>(Rules::GameStatus::Ok)) {
      result = TakeResult<Rules::PersonalLeaderboardDataResult>(reply);
      PlayerCommandUtils::GetClient().UpdatePlayerRank(result->Rank);
    }
    SendLeaderboard(EventId::ArenaEventLeaderboardReceived, result.get());
    if (callback) callback();
  };
  return Request({.Suffix = "arena.getLeaderboard", .OnReply = on_reply, .IsBlocking = true});
}

static void ProcessPreviousLeaderboardResult(
    const std::shared_ptr<Rules::PersonalLeaderboardDataResult>& result) {
  SendLeaderboard(EventId::ArenaEventPreviousLeaderboardReceived, result.get());
}

bool GetPreviousArenaEventLeaderboard(Callback callback) {
  return Fetch("arena.getPrevLeaderboard", ProcessPreviousLeaderboardResult, std::move(callback));
}

static void ProcessArenaEventResults(
    const std::shared_ptr<Rules::ProcessArenaEventResult>& result) {
  if (result->PlayerModel) PlayerCommandUtils::GetClient().UpdatePlayerModel(result->PlayerModel);
  SendClientEvent(EventId::ProcessArenaEventResultsRecieved, Boxed(result));
}

bool ProcessArenaEvent(Callback callback) {
  return Fetch("arena.processArenaEvent", ProcessArenaEventResults, std::move(callback));
}

static void ProcessPostLogin(const std::shared_ptr<Rules::PostLoginResult>& result) {
  if (result->DailyRivalOpponentResults) ProcessDailyRivalResult(result->DailyRivalOpponentResults);
  if (result->ProcessArenaEventResult) ProcessArenaEventResults(result->ProcessArenaEventResult);
  if (result->PreviousLeaderboardResult) {
    ProcessPreviousLeaderboardResult(result->PreviousLeaderboardResult);
  }
}

bool PostLogin(Callback callback) {
  return Fetch("postLogin", ProcessPostLogin, std::move(callback));
}

}  // namespace Vantor::PlayerMetaUtils
