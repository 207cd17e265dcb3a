#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/leaderboard_results.h"

namespace Vantor {

struct Account;
struct Backend;
class OpenAccount;

/// The standings of the arena's events, and the rewards at their ends. A player's score is the
/// rating.
namespace ArenaEvents {

/// Adds a player who has fought a match to the leaderboard of the current event.
void AddStanding(Backend& backend, const Account& account);
/// Updates the player's score, if he is on the leaderboard.
void UpdateStanding(Backend& backend, const Account& account);
/// From 1; 0 for a player who is not on the board.
int32_t GetRank(Backend& backend, std::string_view event, std::string_view player_id);
/// The best hundred, and the player.
TarvoShared::PersonalLeaderboardDataResult GetLeaderboard(Backend& backend, std::string_view event,
                                                          std::string_view player_id);

/// If the account's event is over, leaves its rewards to be claimed and begins the one that runs.
/// True if that has changed the model: the reply must then carry it.
bool CloseEndedEvent(Backend& backend, OpenAccount& account);
/// Deletes the standings of events that the content no longer has; they give no rewards any more.
void ForgetStandings(Backend& backend);

}  // namespace ArenaEvents
}  // namespace Vantor
