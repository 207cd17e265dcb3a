/*
 * Tests that a battle's simulation and view clean up after themselves when their construction
 * fails at the last system.
 */
#include <gtest/gtest.h>

#include "battle/flow/battle_sim.h"
#include "battle/flow/battle_view.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "match/loading_sim.h"
#include "presentation/health_bar_true_system.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

// Each test occupies the place of the system that is added last, so that adding it throws.

TEST(BattleSystems, ABattleSimThatCannotBeCreatedLeavesNothingBehind) {
  const TestFramework framework;
  GameSim& sim = GameService::GetSim();
  // Takes the id that the battle's own loading system needs, so the failure comes after the other
  // systems have been added.
  LoadingSimSystem other(1);
  sim.GetSimSystems().AddSimSystem(other);
  EXPECT_THROW(BattleSim(1), Exception);
  // Movement was added well before the failure, so its absence shows that the earlier systems were
  // taken out again.
  EXPECT_FALSE(sim.GetSimSystems().GetSimSystem(SystemId::MovementSim));
  EXPECT_FALSE(sim.BattleContext);
  sim.GetSimSystems().RemoveSimSystem(other);
}

TEST(BattleSystems, ABattleViewThatCannotBeCreatedLeavesNothingBehind) {
  const TestFramework framework;
  HealthBarTrueSystem other;
  Service::GetTrueSystems().AddTrueSystem(other);
  EXPECT_THROW(BattleView(), Exception);
  EXPECT_FALSE(Service::GetView().GetViewSystems().GetViewSystem(SystemId::MovementView));
  // The system lives on the stack, so it must be unregistered before the test ends.
  Service::GetTrueSystems().RemoveTrueSystem(other);
}

}  // namespace
}  // namespace Vantor
