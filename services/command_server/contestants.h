#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/battle_results.h"
#include "player_model/model/record_fields.h"

namespace Vantor {

struct Backend;

/// Wins against bots can't raise a player's arena rating above this value.
constexpr int32_t BEST_BOT_RATING = 1400;

/// The state of a player in a match. `Called`: the player's game hasn't been informed of the match
/// yet. The values from `Won` on are results that haven't been credited to the account yet.
enum class Standing : int64_t { Called, Playing, Left, Won, Drawn, Lost, CalledOff };

/// The data of a player that is sent to opponents.
using Contestant = TarvoShared::OpponentMatchmakingInfoResult;

/// The uids of the player's characters in the match.
TarvoShared::TextList GetUids(const Contestant& contestant);

/// Removes a player from a match. Deletes the match when it has no more players.
void RemoveContestant(Backend& backend, std::string_view room, std::string_view player_id);

}  // namespace Vantor
