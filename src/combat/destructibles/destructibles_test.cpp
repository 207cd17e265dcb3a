#include <gtest/gtest.h>

#include "battle/flow/battle_sim.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "content/schema/world_sheets.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// In these tests, the boards of the sample content's barricade have a health of 20, and its sacks
/// a health of 30.
class BarricadeTest : public testing::Test {
 protected:
  BarricadeTest() {
    for (const auto& [piece, points] : {std::pair("piece_boards", "20"), {"piece_sacks", "30"}}) {
      TestWorld::AddRow(points,
                        {{HealthComponentDataColumnId::HealthFormula, std::string(points)}});
      TestWorld::AddRow(
          piece, {{DamageablePieceDataColumnId::HealthComponentDataUid, std::string(points)}});
    }
  }
  DamageableSimComponent& Build() {
    return *world_.AddObject("obj_barricade", {0, 0, 10}).Get<DamageableSimComponent>();
  }
  static int Strike(Entity* piece, int amount) {
    return piece->Get<HealthSimComponent>()->ApplyDamage(amount, HealthModifierType::Default);
  }

  TestWorld world_{TestWorld::SAMPLE_CONTENT};
};

TEST_F(BarricadeTest, ASupportingPieceAbsorbsDamageUntilItBreaks) {
  const struct {
    int Damage, Dealt, Boards, Sacks;
  } kCases[] = {{15, 0, 5, 30}, {25, 5, 0, 25}, {50, 30, 0, 0}, {500, 30, 0, 0}};
  for (const auto& test : kCases) {
    const DamageableSimComponent& barricade = Build();
    EXPECT_EQ(Strike(barricade.FindPiece("piece_sacks"), test.Damage), test.Dealt);
    EXPECT_EQ(world_.GetHealth(*barricade.FindPiece("piece_boards")), test.Boards);
    EXPECT_EQ(world_.GetHealth(*barricade.FindPiece("piece_sacks")), test.Sacks);
  }
}

TEST_F(BarricadeTest, InAChainOfSupportsTheLastPieceTakesTheDamageFirst) {
  const DamageableSimComponent& booth =
      *world_.AddObject("obj_tollbooth", {0, 0, 10}).Get<DamageableSimComponent>();
  for (const char* next : {"piece_booth_barrier", "piece_booth_roof"}) {
    Entity& piece = *booth.FindPiece(next);
    Entity& walls = *booth.FindPiece("piece_booth_walls");
    const int health = world_.GetHealth(walls);
    EXPECT_EQ(Strike(&walls, world_.GetHealth(piece)), 0);
    EXPECT_EQ(world_.GetHealth(piece), 0) << next;
    EXPECT_EQ(world_.GetHealth(walls), health);
  }
}

TEST_F(BarricadeTest, ProtectsTheCharacterBehindItUntilItIsDestroyed) {
  DamageableSimComponent& barricade = Build();
  Entity& shooter = world_.AddFighter("charRook", 'a', {});
  // The goose stands lower than the shooter, or its head would be above the barricade.
  Entity& goose = world_.AddFighter("charGoose", 'b', {0, -0.6F, 13});
  const int health = world_.GetHealth(goose);
  const EventLog broken(EventId::DamageablePieceDestroyed);

  world_.Aim(shooter, goose);
  for (const bool is_enabled : {false, false, true}) {
    barricade.SetCollidersEnabled(is_enabled);
    world_.Step();
    EXPECT_EQ(shooter.Get<TargetSimComponent>()->GetTarget(),
              is_enabled ? barricade.FindPiece("piece_boards") : &goose);
  }
  world_.Shoot(shooter, goose);
  world_.Step(20);
  EXPECT_EQ(broken.GetCount(), 1);
  EXPECT_EQ(world_.GetHealth(goose), health);

  barricade.SetCollidersEnabled(true);
  world_.Shoot(shooter, goose);
  world_.Step(20);
  EXPECT_LT(world_.GetHealth(goose), health);
}

TEST_F(BarricadeTest, CanBeRemovedByAnEventHandlerWhenAPieceBreaks) {
  DamageableSimComponent& barricade = Build();
  const EntityHandle sacks = barricade.FindPiece("piece_sacks");
  EventObservers events;
  events.OnSim(EventId::DamageablePieceDestroyed, [](const DamageablePieceDestroyedData& data) {
    BattleSim::TearDownBattleComponents(*data.RootEntity);
  });
  Strike(sacks.Get(), 100);
  world_.Step(2);
  EXPECT_FALSE(sacks);
  EXPECT_EQ(world_.GetErrors(), std::vector<std::string>());
}

TEST_F(BarricadeTest, LogsAnErrorIfTwoPiecesSupportEachOther) {
  TestWorld::AddRow("piece_boards",
                    {{DamageablePieceDataColumnId::SupportedPieceUid, std::string("piece_sacks")}});
  EXPECT_EQ(Strike(Build().FindPiece("piece_boards"), 40), 10);
  EXPECT_EQ(world_.GetErrors().size(), 1);
}

TEST(PowderBarrel, ExplodesAndDamagesBothTeamsAndNearbyBarrels) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  const auto add_barrel = [&](float z) {
    return world.AddObject("obj_powder_barrel", {0, 0, z}).Get<DamageableSimComponent>();
  };
  Entity& first = *add_barrel(0)->FindPiece("piece_barrel");
  add_barrel(3);
  Entity& distant = *add_barrel(20)->FindPiece("piece_barrel");
  Entity& by_first = world.AddFighter("charRook", 'a', {0, 0, -1.6F});
  Entity& by_second = world.AddFighter("charRook", 'b', {0, 0, 4.6F});
  const int health = world.GetHealth(by_first);
  world.Step();

  first.Get<HealthSimComponent>()->SetHealth(0, false);
  world.Step(3);
  EXPECT_LT(world.GetHealth(by_first), health);
  EXPECT_EQ(world.GetHealth(by_second), world.GetHealth(by_first));
  EXPECT_EQ(distant.Get<HealthSimComponent>()->GetPercentHealth(), 1);
  EXPECT_EQ(world.GetErrors(), std::vector<std::string>());
}

}  // namespace
}  // namespace Vantor
