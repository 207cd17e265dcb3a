/*
 * Answers the arena commands of a logged-in player: leaderboards, milestone rewards, the daily
 * rival, and a combined answer for the moment after login. The running event is looked up from the
 * time for each command that needs it, and ArenaEvents, DailyRivals or the arena rules do the work
 * on the account of the call. PostLogin calls the handlers of three of these commands directly, so
 * one request gives the same answers as three. GetArenaCommands binds the command names to the
 * handlers.
 */
#include "backend/args/arena_args.h"
#include "player_model/rules/arena_rules.h"
#include "services/command_server/alliance_feed.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/command.h"
#include "services/command_server/commands/rule_command.h"
#include "services/command_server/daily_rivals.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

/// The arena event at `time`. Its id is empty if there is no event.
EventResult GetEventAt(int64_t time) { return ArenaUtils::GetEvent(time).value_or(EventResult()); }

PersonalLeaderboardDataResult GetLeaderboard(Call& call, const PlayerIdArgs&) {
  return ArenaEvents::GetLeaderboard(call.Backend, GetEventAt(call.Now).EventId, call.PlayerId);
}

PersonalLeaderboardDataResult GetPreviousLeaderboard(Call& call, const PlayerIdArgs&) {
  // Finds the previous event by time: if the current one starts at 5000, the lookup is for 4999,
  // its last millisecond before the start. If no event covers that moment, the id passed on is
  // empty.
  const EventResult previous = GetEventAt(GetEventAt(call.Now).StartTime - 1);
  return ArenaEvents::GetLeaderboard(call.Backend, previous.EventId, call.PlayerId);
}

ProcessArenaEventResult ProcessArenaEvent(Call& call, const PlayerIdArgs&) {
  // Only sends the account if it has changed. When a game receives the account, it replaces its
  // copy, and loses all changes that it has made since it sent this command.
  if (!ArenaEvents::CloseEndedEvent(call.Backend, *call.Account)) return {};
  return {call.Account->Player};
}

void ClaimMilestones(Call& call, const ClaimArenaEventRewardArgs& args) {
  // Two checks are needed because the event can change while the account still holds the wins of
  // the one before. The first refuses an event that is over, the second an account that has not
  // yet moved on to the running event.
  Require(View(args.ArenaEventId) == GetEventAt(GetNow()).EventId, GameStatus::CannotClaimReward,
          "That event is not running");
  Require(View(args.ArenaEventId) == call.Account->ArenaEvent, GameStatus::CannotClaimReward,
          "The player's wins are those of another event");
  ClaimMilestoneRewards(call.GetPlayer(), View(args.ArenaEventId));
}

GetDailyRivalOpponentResults GetDailyRival(Call& call, const PlayerIdArgs&) {
  return DailyRivals::Update(call.Backend, *call.Account);
}

ClaimDailyRivalRewardResults ClaimDailyRival(Call& call, const PlayerIdArgs&) {
  return DailyRivals::Claim(*call.Account);
}

PostLoginResult PostLogin(Call& call, const PlayerIdArgs& args) {
  AllianceFeed::BeginToListen(call);
  PostLoginResult result;
  // The login command has already closed an ended event, so the arena result below carries an
  // account only if there was still something to close.
  result.DailyRivalOpponentResults =
      std::make_shared<GetDailyRivalOpponentResults>(GetDailyRival(call, args));
  result.ProcessArenaEventResult =
      std::make_shared<ProcessArenaEventResult>(ProcessArenaEvent(call, args));
  result.PreviousLeaderboardResult =
      std::make_shared<PersonalLeaderboardDataResult>(GetPreviousLeaderboard(call, args));
  return result;
}

}  // namespace

Commands GetArenaCommands() {
  using enum Sender;
  // Claiming the rewards of a previous event has no handler above: Apply makes one from the rule
  // itself.
  return {
      {"player.postLogin", Player, PostLogin},
      {"player.arena.getLeaderboard", Player, GetLeaderboard},
      {"player.arena.getPrevLeaderboard", Player, GetPreviousLeaderboard},
      {"player.arena.processArenaEvent", Player, ProcessArenaEvent},
      {"player.arena.claimMilestoneReward", Player, ClaimMilestones},
      {"player.arena.claimEventRewards", Player, Apply<ClaimPreviousEventRewards>},
      {"player.arena.getDailyRivalOpponent", Player, GetDailyRival},
      {"player.arena.claimDailyRival", Player, ClaimDailyRival},
  };
}

}  // namespace Vantor
