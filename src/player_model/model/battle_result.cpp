/*
 * Scores a battle by weighing defeated units and defeated player units with constants that are
 * read at each call; `BossUnitsDefeated` adds nothing by itself, and a sum or product that
 * overflows wraps around.
 */
#include "player_model/model/battle_result.h"

#include "player_model/context/game_constants.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Portway::SharedUtils::AddWrapped;
using Portway::SharedUtils::MultiplyWrapped;

int32_t BattleResult::ComputeTotalScore() const {
  return AddWrapped(ComputeUnitsScore(),
                    MultiplyWrapped(PlayerUnitsDefeated,
                                    ConstantUtils::Get(GameConstants::PVP_PLAYER_KILL_SCORE)));
}

int32_t BattleResult::ComputeUnitsScore() const {
  return MultiplyWrapped(UnitsDefeated, ConstantUtils::Get(GameConstants::PVP_NPC_KILL_SCORE));
}

}  // namespace Vantor::TarvoShared
