#pragma once

#include <optional>

#include "backend/args/battle_args.h"

namespace Vantor {

class BattleManager;
class PlayerJoinManager;

/// The report of a match's end to the backend, from the current simulation. `winner`: a team's
/// letter, or a constant such as `Constants::DRAW_TEAM`. Empty, with the reason in the log, if
/// something is missing.
std::optional<TarvoShared::BattleEndArgs> MakeArenaEndReport(const BattleManager& battle,
                                                             const PlayerJoinManager& players,
                                                             char winner);

/// The report of a match that was called off before it began: nobody wins.
TarvoShared::BattleEndArgs MakeArenaCancelReport(const BattleManager& battle);

}  // namespace Vantor
