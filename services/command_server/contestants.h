#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/battle_results.h"
#include "player_model/model/record_fields.h"

namespace Vantor {

struct Backend;

/// Victories over bots don't raise a rating beyond this.
constexpr int32_t BEST_BOT_RATING = 1400;

/// The state of one player in one match. From `Won` on it is the result, which is yet to be booked.
enum class Standing : int64_t { Called, Playing, Left, Won, Drawn, Lost, CalledOff };

/// A player as opponents see him.
using Contestant = TarvoShared::OpponentMatchmakingInfoResult;

/// Uids of the team's characters.
TarvoShared::TextList GetUids(const Contestant& contestant);

/// Deletes the match if it is over for all its players.
void RemoveContestant(Backend& backend, std::string_view room, std::string_view player_id);

}  // namespace Vantor
