#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/battle_results.h"
#include "player_model/model/record_fields.h"

namespace Vantor {

struct Backend;

/// Nobody gets beyond it by victories over bots.
constexpr int32_t BEST_BOT_RATING = 1400;

/// Of one player in one match. Those from `Won` on are its end, which waits to be booked.
enum class Standing : int64_t { Called, Playing, Left, Won, Drawn, Lost, CalledOff };

/// A player as opponents see him.
using Contestant = TarvoShared::OpponentMatchmakingInfoResult;

/// Of the characters in the team.
TarvoShared::TextList GetUids(const Contestant& contestant);

/// A match that is over for all its players is forgotten.
void RemoveContestant(Backend& backend, std::string_view room, std::string_view player_id);

}  // namespace Vantor
