#pragma once

#include <memory>
#include <string_view>

#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/results/battle_results.h"

namespace Vantor {

struct Backend;
class OpenAccount;

/// Matchmaking and results of the arena. A result is booked when the player's game can be notified
/// of it: when it asks for the results, or at the next search or login.
namespace Matches {

/// Answers a poll, with the match as soon as there is one. A player who stops polling no longer
/// searches. `address`: the player's.
TarvoShared::FindMatchResult Find(Backend& backend, OpenAccount& account,
                                  const TarvoShared::FindMatchArgs& args, std::string_view address);
/// Whether the player may enter the room: he was called there and has not left it. Starts the
/// room's server for the first player.
bool Admit(Backend& backend, std::string_view room, std::string_view player_id);
/// The teams of all players in the room; none if it doesn't exist.
TarvoShared::BattleGetAllPlayerSelectionsResult GetSelections(Backend& backend,
                                                              std::string_view room);
/// The team in the player's latest match; null without one.
std::shared_ptr<TarvoShared::GetPlayerSelectionResult> FindSelection(Backend& backend,
                                                                     std::string_view player_id);

/// The match server's report. Only the first one counts.
void End(Backend& backend, const TarvoShared::BattleEndArgs& report);
/// Ends a match without a winner, since its server has gone; an empty room stands for all matches
/// with servers.
void CallOff(Backend& backend, std::string_view room);
/// The same for a server that has started and then failed: no player counts as absent.
void EndWithoutReport(Backend& backend, std::string_view room);
/// Accepts a device's report of a match that it hosts. In any other match it can only stop waiting
/// for the beginning and search again; that match's result comes from its server.
void EndByDevice(Backend& backend, std::string_view player_id,
                 const TarvoShared::BattleEndArgs& report);
/// Books the results of finished matches. Null without any, or if all were called off.
std::shared_ptr<TarvoShared::BattleGetResultsResult> Book(Backend& backend, OpenAccount& account);

}  // namespace Matches
}  // namespace Vantor
