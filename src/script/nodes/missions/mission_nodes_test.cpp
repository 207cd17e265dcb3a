/*
 * Runs small text scripts with the mission, spawn, squad and switch nodes against a world with
 * sample content. Each test builds a script, fires an input port and compares the outputs that
 * fired, which are returned as one string in which "node.Port" entries are separated by commas.
 * Effects on the battle are checked through the list of non-player characters, values through
 * reads of output ports, and problems through the errors that the world has collected. The fixture
 * prepares the spawner and a player with a squad first, since the spawn nodes need both.
 */
#include <gtest/gtest.h>

#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/entity_asset_manager.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "loaders/mission_loader.h"
#include "loaders/spawn_manager.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "player_model/model/character_data.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Player 2 has heroes of the levels 4 and 8, and the squad of lamplighters.
class MissionNodesTest : public testing::Test {
 protected:
  // The spawner must exist before a script runs, because the spawn nodes throw without one.
  MissionNodesTest() {
    SpawnManager& spawner = GameService::Get().SpawnManager.Create();
    spawner.Initialize();
    spawner.SpawnGlobalEntities();
    // The levels 4 and 8 average to 6, which neither hero has, so a test can tell the team's
    // average from a copied level.
    const std::array heroes = {
        &TestWorld::AddFighter("charRook", 'a', {}, {.PlayerNumber = 2, .Level = 4}),
        &TestWorld::AddFighter("charEmber", 'a', {}, {.PlayerNumber = 2, .Level = 8})};
    PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), 2, "", 'a',
                                            heroes, "squad_lamplighters", false);
  }

  // Holds only non-player characters, so the heroes of the fixture don't count.
  static const std::vector<EntityHandle>& GetSpawned() {
    return GameService::GetSim().BattleContext->GetNonPlayerCharacters();
  }

  // Members are initialised before the constructor's body runs, so the world is there when the
  // body uses its services.
  TestWorld world_{TestWorld::SAMPLE_CONTENT};
};

TEST_F(MissionNodesTest, SquadMembersSpawnInTurnWithTheTeamsLevelAndTheSquadsRole) {
  TestScript script("n: SpawnUsingSquadManagerNode\n  Player Number = 2");
  for (int i = 0; i < 4; i++) EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  std::string uids;
  for (const EntityHandle& troop : GetSpawned()) {
    uids += troop.Find<CharacterComponent>()->CharacterUid + " ";
    EXPECT_EQ(troop.Find<CharacterComponent>()->Data->Level, 6);
    EXPECT_TRUE(EntityTagUtils::HasTag(*troop.Get(), "tagCommando"));
  }
  EXPECT_EQ(uids, "charLamplighter charLamplighter charDockhand charLamplighter ");

  // No squad belongs to player 0, so the node continues without a spawn: the count stays at 4 and
  // no error is logged.
  script.Set("n.Player Number", 0);
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out") << "without such a player the script goes on";
  EXPECT_EQ(GetSpawned().size(), 4);
  EXPECT_EQ(world_.GetErrors(), std::vector<std::string>());
}

TEST_F(MissionNodesTest, ScriptsCanSkipSquadMembersAndReturnToTheFirst) {
  TestScript script(R"(
next: UpdateSquadManagerNode
  Player Number = 2
anew: ResetSquadManagerNode
  Player Number = 2
spawn: SpawnUsingSquadManagerNode
  Player Number = 2
)");
  // The two skips pass over both lamplighters, so the first spawn yields the dockhand in third
  // place. The reset then makes the next spawn start from the first member again.
  for (const char* node : {"next", "next", "spawn", "anew", "spawn"}) {
    EXPECT_EQ(script.Fire(Format("{0}.Trigger", node)), Format("{0}.Out", node));
  }
  // Stops the test here if the count is wrong, since the next lines index into the list.
  ASSERT_EQ(GetSpawned().size(), 2);
  EXPECT_EQ(GetSpawned()[0].Find<CharacterComponent>()->CharacterUid, "charDockhand");
  EXPECT_EQ(GetSpawned()[1].Find<CharacterComponent>()->CharacterUid, "charLamplighter");
}

TEST_F(MissionNodesTest, AnObjectCanBeSpawnedAndRemoved) {
  // An arrow connects an input to another node's output, so "take" removes the very entity that
  // the event reported.
  TestScript script(R"(
bring: SpawnDynamicObjectNode
  Dynamic Object Id = obj_water_barrel
heard: OnDynamicObjectSpawnedEventNode
take: DespawnDynamicObjectNode
  Entity <- heard.Entity
there: GetAllDynamicObjectsNode
)");
  // The event's output comes first, because the object is announced during the spawn and Out fires
  // only after it.
  EXPECT_EQ(script.Fire("bring.Trigger"), "heard.Spawned, bring.Out");
  EXPECT_EQ(script.Read("there.Entities"), "[Pellix.Entities.Entity]");
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Out");
  EXPECT_EQ(script.Read("there.Entities"), "[]");
}

TEST_F(MissionNodesTest, SwitchNodesFireTheOutputThatMatchesTheirInput) {
  TestScript script(R"(
who: SwitchEntityNode
side: SwitchClientServerNode
left: SwitchMovementDirectionNode
  Movement Direction = Left
spot: SwitchMovementDirectionNode
  Movement Direction = Spot
)");
  EXPECT_EQ(script.Fire("who.Trigger"), "") << "nobody";
  script.Set("who.Entity", &TestWorld::AddFighter("charRook", 'a', {}, {.PlayerNumber = 0}));
  EXPECT_EQ(script.Fire("who.Trigger"), "who.Player");
  script.Set("who.Entity", &TestWorld::AddFighter("charTollClerk", 'b', {}, {.IsPlayer = false}));
  EXPECT_EQ(script.Fire("who.Trigger"), "who.AI");
  // This entity fires four outputs at once: they don't exclude each other as Player and AI do.
  script.Set("who.Entity", &world_.AddBody({}));
  EXPECT_EQ(script.Fire("who.Trigger"),
            "who.ActionPoint, who.Interactable, who.MovementNode, who.TriggerZone");
  EXPECT_EQ(script.Fire("side.Trigger"), "side.Server");
  EXPECT_EQ(script.Fire("left.Trigger"), "left.Left");
  EXPECT_EQ(script.Fire("spot.Trigger"), "spot.None");
}

TEST_F(MissionNodesTest, LogHandledExceptionNodeLogsItsMessageAndContinues) {
  // The placeholders count from 0 but the ports from 1, so {0} is "Object 1" with 12 and {1} is
  // "Object 2" with boats.
  TestScript script(
      "n: LogHandledExceptionNode(2)\n Message = {1} of {0}\n Object 1 = 12\n Object 2 = boats");
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  EXPECT_EQ(world_.GetErrors(), std::vector<std::string>{"boats of 12"});
}

TEST_F(MissionNodesTest, NobodyIsSpawnedOnceTheMissionHasEnded) {
  TestScript script(
      "n: SpawnCharacterFullNode\n  Character Id = charTollClerk\n  Character Rank = 2\n"
      "  Character Level = 5");
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  ASSERT_EQ(GetSpawned().size(), 1);
  EXPECT_EQ(GetSpawned()[0].Find<CharacterComponent>()->Data->Rank, 2);

  MissionSimSystem::GetCurrent().EndMission({});
  // Out stays silent too: a spawn without an entity doesn't let the flow continue.
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_EQ(GetSpawned().size(), 1);
}

}  // namespace
}  // namespace Vantor
