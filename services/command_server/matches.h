#pragma once

#include <memory>
#include <string_view>

#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/results/battle_results.h"

namespace Vantor {

struct Backend;
struct Call;

/// Matchmaking and match results of the arena. A result isn't credited to the player's account
/// immediately, but when the game next requests results, searches for a match or logs in. The reply
/// then informs the game of the changes.
namespace Matches {

/// Handles one poll of a player who searches for a match. The result contains the match as soon as
/// there is one. The search ends when the player's game stops polling.
TarvoShared::FindMatchResult Find(Call& call, const TarvoShared::FindMatchArgs& args);
/// Whether the player may enter the room. The player must belong to the room's match, and must not
/// have left it. Also starts the match's battle server if that hasn't happened yet.
bool Admit(Backend& backend, std::string_view room, std::string_view player_id);
/// The teams of the match in this room; empty if there is no such match.
TarvoShared::BattleGetAllPlayerSelectionsResult GetSelections(Backend& backend,
                                                              std::string_view room);
/// The player's team in the latest match that wasn't credited yet; null if there is none.
std::shared_ptr<TarvoShared::GetPlayerSelectionResult> FindSelection(Backend& backend,
                                                                     std::string_view player_id);

/// Handles a battle server's report of a match's end. Only the first report of each match counts.
void End(Backend& backend, const TarvoShared::BattleEndArgs& report);
/// Cancels the unfinished match in the room; all unfinished matches if `room` is empty. Matches
/// that run on a player's device aren't cancelled.
void CallOff(Backend& backend, std::string_view room);
/// Cancels an unfinished match, because its server has failed or a player has left before the
/// beginning. `absent`: the id of the only player who counts as absent; empty for none.
void EndWithoutReport(Backend& backend, std::string_view room, std::string_view absent = "");
/// Must be called when a battle server has entered or left its room.
void OnServer(Backend& backend, std::string_view room, bool is_there);
/// Must be called when a player has entered or left the match's room.
void OnPlayer(Backend& backend, std::string_view room, std::string_view player_id, bool is_there);
/// Handles a device's report that a match has ended for its player. The reported result only counts
/// if the match was against a bot and ran on the device itself. For a match on a battle server, the
/// device can only report that the player left before the beginning. All other reports are ignored.
void EndByDevice(Backend& backend, std::string_view player_id,
                 const TarvoShared::BattleEndArgs& report);
/// Credits the results of all finished matches to the open account, and returns the latest one.
/// Returns null if there are none, or if all of these matches were cancelled.
std::shared_ptr<TarvoShared::BattleGetResultsResult> Book(Call& call);
/// Like `Book`, for a game that doesn't show results now. If the latest result is a defeat, a
/// message informs the game.
std::shared_ptr<TarvoShared::BattleGetResultsResult> BookMissed(Call& call);

}  // namespace Matches
}  // namespace Vantor
