/*
 * Connects the match commands of players and battle servers to `Matches`. The table at the end
 * pairs each command name with its kind of sender and its handler. Handlers for players act on the
 * sender's own id or call, while those for battle servers take the room or player from the
 * arguments.
 */
#include "backend/args/battle_args.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/command.h"
#include "services/command_server/matches.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

// Passes the sender's id along with the reported result, which `EndMatch` doesn't do for a battle
// server.
void EndMatchByDevice(Call& call, const BattleEndArgs& args) {
  Matches::EndByDevice(call.Backend, call.PlayerId, args);
}

void EndMatch(Call& call, const BattleEndArgs& args) { Matches::End(call.Backend, args); }

BattleGetResultsResult GetResults(Call& call, const PlayerIdArgs&) {
  const auto result = Matches::Book(call);
  // With nothing booked, the reply is an empty result and no rank is looked up.
  if (!result) return {};
  result->Rank = ArenaEvents::GetRank(call.Backend, call.Account->ArenaEvent, call.PlayerId);
  return *result;
}

BattleConsolidationResult BookMatches(Call& call, const PlayerIdArgs&) {
  const auto result = Matches::Book(call);
  // Runs the same booking as `GetResults`, but replies with the player model alone, or null
  // without a result.
  return {result ? result->PlayerModel : nullptr};
}

BattleGetAllPlayerSelectionsResult GetAllSelections(Call& call,
                                                    const BattleGetAllPlayerSelectionsArgs& args) {
  return Matches::GetSelections(call.Backend, View(args.RoomId));
}

GetPlayerSelectionResult GetSelection(Call& call, const PlayerIdArgs& args) {
  const auto selection = Matches::FindSelection(call.Backend, View(args.PlayerId));
  Require(selection != nullptr, GameStatus::PlayerNotFound, "The player is in no match");
  return *selection;
}

}  // namespace

Commands GetMatchCommands() {
  using enum Sender;
  return {
      {"player.findMatch", Player, Matches::Find},
      {"player.battle.end", Player, EndMatchByDevice},
      {"player.battle.getresults", Player, GetResults},
      {"player.battle.consolidateresults", Player, BookMatches},
      {"external2.battle.getAllSelections", BattleServer, GetAllSelections},
      {"external2.battle.getSelection", BattleServer, GetSelection},
      {"external2.battle.end", BattleServer, EndMatch},
  };
}

}  // namespace Vantor
