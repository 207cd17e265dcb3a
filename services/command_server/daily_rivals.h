#pragma once

#include "backend/results/daily_rival_results.h"

namespace Vantor {

struct Backend;
class OpenAccount;

/// Each day a player competes with the one of the nearest rating: the winner is the one with more
/// victories until the player's midnight. A draw with at least one win counts as a victory.
namespace DailyRivals {

/// Counts a match that the player has just won.
void CountWin(Backend& backend, OpenAccount& account);
/// Decides a rivalry that is over and begins the next. The result must be sent to the game, which
/// applies the same changes to its own model.
TarvoShared::GetDailyRivalOpponentResults Update(Backend& backend, OpenAccount& account);
/// Pays what waits, which may be nothing. The same holds for its result.
TarvoShared::ClaimDailyRivalRewardResults Claim(OpenAccount& account);

}  // namespace DailyRivals
}  // namespace Vantor
