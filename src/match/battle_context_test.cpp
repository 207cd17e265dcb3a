/*
 * Tests the register of a battle's participants, from their entry to Unload, and the table that
 * links network ids with instance ids. The first two tests use the simulation's own BattleContext;
 * the third builds a separate BattleNetworkContext.
 */
#include "match/battle_context.h"

#include <gtest/gtest.h>

#include "battle/flow/battle_sim.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "match/battle_network_context.h"
#include "teams/character_utils.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(BattleContext, ListsParticipantsAndKeepsTheEntriesOfThoseWhoLeft) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  BattleContext& battle = *GameService::GetSim().BattleContext;
  Entity& hero = world.AddFighter("charRook", 'a', {});
  Entity& clerk = world.AddFighter("charTollClerk", 'b', {}, {.IsPlayer = false});
  Entity& barrel = world.AddObject("obj_powder_barrel", {});
  EXPECT_EQ(battle.GetPlayerCharacter(0), &hero);
  EXPECT_EQ(battle.GetNPC(0), &clerk);
  EXPECT_EQ(battle.GetNPC(1), nullptr);
  EXPECT_EQ(battle.GetNPC(-1), nullptr);
  // hero is registered and listed already, so both calls meet a duplicate; barrel has no
  // CharacterComponent.
  EXPECT_THROW(battle.AddCharacter(hero), Exception);
  EXPECT_THROW(battle.AddPlayerOrNpcCharacter(hero), Exception);
  EXPECT_THROW(battle.AddCharacter(barrel), Exception);

  // clerk is the sole fighter added to team b and not a player: a team without players counts as
  // dead here, while the other check waits for clerk's health to reach 0.
  EXPECT_TRUE(CharacterUtils::ArePlayersOnTeamDead('b'));
  EXPECT_FALSE(CharacterUtils::AreCharactersOnTeamDead('b'));
  clerk.Get<HealthSimComponent>()->SetHealth(0, false);
  EXPECT_TRUE(CharacterUtils::AreCharactersOnTeamDead('b'));

  for (Entity* entity : {&clerk, &barrel}) {
    EXPECT_EQ(EntityUtils::GetEntity(entity->GetInstanceId()), entity);
    BattleSim::TearDownBattleComponents(*entity);
    EXPECT_NE(battle.GetEntityInfo(entity->GetInstanceId()), nullptr);
    EXPECT_EQ(EntityUtils::GetEntity(entity->GetInstanceId()), nullptr);
    // No simulation system may still hold an entity that was torn down.
    for (int id = 0; id < static_cast<int>(SystemId::Count); id++) {
      const SimSystem* system = Service::GetSim().GetSimSystems().GetSimSystem(SystemId{id});
      EXPECT_FALSE(system && system->ContainsEntity(*entity)) << id;
    }
  }
  EXPECT_EQ(battle.GetNPCCount(), 0);
}

TEST(BattleContext, UnloadDestroysEachEntityOnce) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  BattleContext& battle = *GameService::GetSim().BattleContext;
  Entity& first = world.AddFighter("charRook", 'a', {});
  Entity& second = world.AddFighter("charEmber", 'a', {});
  Entity& clerk = world.AddFighter("charTollClerk", 'b', {}, {.IsPlayer = false});
  Entity& manager = Service::GetAssetManager().CreateEntity();
  battle.AddPlayerManager(3, manager);
  EXPECT_THROW(battle.AddPlayerManager(3, manager), Exception);

  std::vector<Entity*> order;
  battle.Unload([&](Entity& entity) {
    order.push_back(&entity);
    // second is not torn down, so no event takes it off the list. Unload must do that itself, or
    // it would visit second again and again.
    if (&entity != &second) BattleSim::TearDownBattleComponents(entity);
  });
  // The manager comes first, then the NPC, then the players from the back of their list: second
  // was added after first.
  EXPECT_EQ(order, (std::vector{&manager, &clerk, &second, &first}));
  EXPECT_EQ(battle.GetPlayerManager(3), nullptr);
}

TEST(BattleNetworkContext, RefusesToLinkAnIdTwice) {
  const TestWorld world;
  BattleNetworkContext ids;
  ids.LinkNetworkIdAndInstanceId(7, {70});
  // An id that names nothing is ignored without an error.
  ids.LinkNetworkIdAndInstanceId(InstanceId::Invalid().Value, {80});
  EXPECT_TRUE(world.GetErrors().empty());
  // 7 and 70 are both taken, so neither a new instance id for 7 nor a new network id for 70 is
  // accepted, and the first link stays.
  ids.LinkNetworkIdAndInstanceId(7, {71});
  ids.LinkNetworkIdAndInstanceId(8, {70});
  EXPECT_EQ(world.GetErrors().size(), 2);
  EXPECT_EQ(ids.GetCorrespondingInstanceId(7).Value, 70);
  EXPECT_EQ(ids.GetCorrespondingNetId({70}), 7);
  EXPECT_EQ(ids.GetCorrespondingNetId({80}), 0);
  EXPECT_EQ(ids.GetCorrespondingInstanceId(8).Value, 0);
}

}  // namespace
}  // namespace Vantor
