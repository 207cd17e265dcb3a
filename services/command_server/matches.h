#pragma once

#include <memory>
#include <string_view>

#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/results/battle_results.h"

namespace Vantor {

struct Backend;
class OpenAccount;

/// Who meets whom in the arena, and what comes of it. How a match has ended is booked when the
/// player's game can learn of it: when it asks for the results, or at the next search or login.
namespace Matches {

/// Answers a poll: names a match as soon as there is one. Who stops polling has stopped searching.
/// `address`: the player's.
TarvoShared::FindMatchResult Find(Backend& backend, OpenAccount& account,
                                  const TarvoShared::FindMatchArgs& args, std::string_view address);
/// Whether the player, who wants to enter that room, has been called there and has not left it. For
/// the first one its server starts.
bool Admit(Backend& backend, std::string_view room, std::string_view player_id);
/// The teams of all who play there; those of nobody if there is no such room.
TarvoShared::BattleGetAllPlayerSelectionsResult GetSelections(Backend& backend,
                                                              std::string_view room);
/// Of the player's latest match; null without one.
std::shared_ptr<TarvoShared::GetPlayerSelectionResult> FindSelection(Backend& backend,
                                                                     std::string_view player_id);

/// By the match's server. Only the first report counts.
void End(Backend& backend, const TarvoShared::BattleEndArgs& report);
/// Its server is gone; an empty room stands for those of all servers. Nobody wins or loses.
void CallOff(Backend& backend, std::string_view room);
/// The same for a server that was there and has failed: nobody was absent.
void EndWithoutReport(Backend& backend, std::string_view room);
/// A device is believed about a match that it hosts. In any other it can only give up waiting for
/// the beginning, and may then search anew: how that match ends is for its server to say.
void EndByDevice(Backend& backend, std::string_view player_id,
                 const TarvoShared::BattleEndArgs& report);
/// Books what has ended. Null if that is nothing, or only matches that were called off.
std::shared_ptr<TarvoShared::BattleGetResultsResult> Book(Backend& backend, OpenAccount& account);

}  // namespace Matches
}  // namespace Vantor
