#pragma once

#include "backend/results/daily_rival_results.h"

namespace Vantor {

struct Backend;
class OpenAccount;

/// The daily rivalry: a player competes with another player of similar rating for more arena wins
/// until midnight in the player's time zone. A tie counts as a victory if both have won at least
/// once.
namespace DailyRivals {

/// Records an arena win of the player, with the current time.
void CountWin(Backend& backend, OpenAccount& account);
/// Evaluates a finished rivalry and starts the next one. The return value must be sent to the game,
/// which makes the same changes to its copy of the account.
TarvoShared::GetDailyRivalOpponentResults Update(Backend& backend, OpenAccount& account);
/// Grants the rewards that can be claimed, if any. The return value must be sent to the game.
TarvoShared::ClaimDailyRivalRewardResults Claim(OpenAccount& account);

}  // namespace DailyRivals
}  // namespace Vantor
