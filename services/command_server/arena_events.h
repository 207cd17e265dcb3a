#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/leaderboard_results.h"

namespace Vantor {

struct Account;
struct Backend;
class OpenAccount;

/// The leaderboards of arena events, and the rewards when an event ends. A player's score is the
/// arena rating.
namespace ArenaEvents {

/// Adds a player who has fought a match to the leaderboard of the current event, unless the rating
/// is too low, or `CloseEndedEvent` hasn't prepared the account for this event yet. `address`: the
/// player's network address, of which only the few best accounts stay on the leaderboard; empty for
/// no such limit.
void AddStanding(Backend& backend, const Account& account, std::string_view address = "");
/// Updates the player's score if the player is on the current event's leaderboard.
void UpdateStanding(Backend& backend, const Account& account);
/// The player's rank, starting at 1; 0 if the player isn't on the leaderboard.
int32_t GetRank(Backend& backend, std::string_view event, std::string_view player_id);
/// The top 100 players. If this player has a lower rank, the player's entry follows them.
TarvoShared::PersonalLeaderboardDataResult GetLeaderboard(Backend& backend, std::string_view event,
                                                          std::string_view player_id);

/// Prepares the account for the current arena event. If it still belongs to an earlier event, first
/// grants that event's rewards or makes them claimable. Returns true if the player model has
/// changed; the reply must then include it.
bool CloseEndedEvent(Backend& backend, OpenAccount& account);
/// Deletes the leaderboards of arena events that were removed from the game's content data.
void ForgetStandings(Backend& backend);

}  // namespace ArenaEvents
}  // namespace Vantor
