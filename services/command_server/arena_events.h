#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/leaderboard_results.h"

namespace Vantor {

struct Account;
struct Backend;
class OpenAccount;

/// Who stands where in the arena's events, and what that brings at their ends. A player's score is
/// the rating.
namespace ArenaEvents {

/// A player who has fought a match gets a place on the board of the event that runs.
void AddStanding(Backend& backend, const Account& account);
/// Keeps the place up to date, if there is one.
void UpdateStanding(Backend& backend, const Account& account);
/// From 1; 0 for a player who is not on the board.
int32_t GetRank(Backend& backend, std::string_view event, std::string_view player_id);
/// The best hundred, and the player.
TarvoShared::PersonalLeaderboardDataResult GetLeaderboard(Backend& backend, std::string_view event,
                                                          std::string_view player_id);

/// If the account's event is over, leaves its rewards to be claimed and begins the one that runs.
/// True if that has changed the model: the reply must then carry it.
bool CloseEndedEvent(Backend& backend, OpenAccount& account);
/// Of events that the content has dropped: nobody is paid for them any more.
void ForgetStandings(Backend& backend);

}  // namespace ArenaEvents
}  // namespace Vantor
