/*
 * Sets up a battle between two sides on a sample map and advances it in fixed steps, with
 * behaviour trees in control of the fighters. The constructor loads content, scripts and the map
 * before it adds the sides, and starts the scripts last, when everybody is in place. The handles
 * of all added fighters are kept in one list, which healing and the text description go through.
 */
#include "testing/test_fight.h"

#include "ai/behavior_trees/behavior_tree.h"
#include "ai/behavior_trees/behavior_tree_component.h"
#include "combat/health/health_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/game_schema.h"
#include "core/time/sim_time_engine.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/shared_map.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/map_database.h"
#include "loaders/mission_loader.h"
#include "loaders/spawn_manager.h"
#include "presentation/map/map_loader_utils.h"
#include "teams/character_utils.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {

static void LoadFightMap(std::string_view uid) {
  const auto map = TestWorld::ReadSampleMap(uid);
  // Has to come before `LoadSimMap`, which is given this script by name.
  TestScript::Provide("script_idle", "n: OnAwakeEventNode");
  MapLoaderUtils::LoadAssetSimData(*map);
  MapLoaderUtils::LoadSimMap(*map, "script_idle");
  GameService::Get().Map->OnMapLoaded();
  SpawnManager& spawner = GameService::Get().SpawnManager.Create();
  spawner.Initialize();
  spawner.SpawnMovementNodes();
  spawner.SpawnDynamicObjects();
}

static void SetUpAI(Entity& fighter, std::string_view skill) {
  // The tree's name is the character's behaviour plus the skill: "guard" and "_hard" give
  // "guard_hard". The content must have a tree for each suffix in use.
  const std::string_view tree = Service::GetContentDatabase().GetString(
      fighter.Get<CharacterComponent>()->CharacterUid, CharactersColumnId::BehaviorUid, "");
  CharacterSimLoader::SetUpAI(fighter, std::string(tree) += skill);
}

FightSetup TestFight::GetBrawl() {
  return {.A = {{"charEmber"},
                {"charRook", "charVesper", "charDockhand", "charLamplighter", "charGoose"}},
          .B = {{"charOsric"},
                {"charMarrow", "charTansy", "charTollClerk", "charBailiff", "charCabinet"}}};
}

// The order matters: `Prepare` sees the loaded sample content before a fighter is built from it,
// and the random numbers are seeded before start positions are drawn. The seed's products wrap at
// 32 bits, so seed 2 gives 1013904226 and 81983.
TestFight::TestFight(const FightSetup& setup) : training_(setup.Training) {
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  TestWorld::LoadSampleContent();
  if (setup.Prepare) setup.Prepare(Service::GetContentDatabase());
  // Scrambles the seed, since similar seeds begin with similar random numbers.
  Service::GetSim().GetSimRand().SetSeed({setup.Seed * 2654435761U, setup.Seed * 40503U + 977});
  battle_.emplace(2);
  TestWorld::LoadSampleScriptsAndTrees();
  LoadFightMap(setup.Map);
  AddSide(setup.A, Constants::TEAM_A);
  AddSide(setup.B, Constants::TEAM_B);
  battle_->StartScripts();
}

TestFight::~TestFight() {
  // Entities go while the battle and its map still exist. The members then follow in reverse order
  // of declaration: the battle before the sim scope, and that before the framework.
  battle_->DestroyEntities();
  GameService::GetSim().Map.Reset();
}

void TestFight::AddSide(const FightSide& side, char team) {
  if (side.Heroes.empty()) return;
  ActionPointManager& points = GameService::GetSim().Map->GetActionPointManager();
  // The map must have a start position for the team, since the result is dereferenced unchecked.
  const ActionPoint& start =
      *points.GetRandomStartPosition(std::string(Constants::TEAM_PREFIX) + team);
  // The letters become the player numbers 0 and 1.
  const int player = team - Constants::TEAM_A;
  std::vector<Entity*> heroes;
  TestFighter fighter = training_;
  fighter.Facing = start.GetRotation().ToEuler().Y;
  fighter.PlayerNumber = player;
  // All heroes of a side share one start position, as they form a single tag team. They are
  // gathered first because the player manager takes the whole team at once.
  for (const std::string& uid : side.Heroes) {
    heroes.push_back(&TestWorld::AddFighter(uid, team, start.GetPosition(), fighter));
  }
  PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), player, "",
                                          team, heroes, "", false);
  for (Entity* hero : heroes) {
    SetUpAI(*hero, side.Skill);
    fighters_.emplace_back(hero);
  }
  for (size_t i = 0; i < side.Troops.size(); i++) {
    // Troops alternate between two named points of the map: of five, the first, third and fifth
    // stand at number 1, the second and fourth at number 2. Both points must exist.
    const ActionPoint& point = *points.Find(
        Format("{0}{1}_npc_{2}", Constants::TEAM_PREFIX, std::string{team}, i % 2 + 1));
    AddTroop(side.Troops[i], team, point.GetPosition(), side.Skill);
  }
}

Entity& TestFight::AddTroop(std::string_view uid, char team, const Vector3& position,
                            std::string_view skill) {
  TestFighter fighter = training_;
  fighter.Facing = team == Constants::TEAM_A ? 0 : 180;
  fighter.IsPlayer = false;
  Entity& troop = TestWorld::AddFighter(uid, team, position, fighter);
  // Without a skill, no tree is set up here, whereas `AddSide` calls `SetUpAI` for heroes in any
  // case.
  if (!skill.empty()) SetUpAI(troop, skill);
  fighters_.emplace_back(&troop);
  return troop;
}

void TestFight::Step(int steps) {
  // Each step adds 50 ms to the fight's clock, so `GetSeconds` grows by one every 20 steps.
  for (; steps > 0; steps--, step_count_++) Service::GetSim().GetSimTime().Step(STEP);
}

void TestFight::StepUndying(int steps) {
  for (; steps > 0; steps--) {
    for (const EntityHandle& fighter : fighters_) {
      auto& health = *fighter.Find<HealthSimComponent>();
      // The minimum stays set after the call, so later plain steps keep it too. Each fighter in
      // the list must still exist, as its health is used without a check.
      health.SetMinimumHealth(1);
      health.SetPercentHealth(1);
    }
    Step();
  }
}

void TestFight::FinishFrame() {
  // The frame has to run outside the simulation that this object keeps current, which is entered
  // again afterwards.
  Service::LeaveSim();
  framework_.Step();
  Service::EnterSim(false);
}

char TestFight::Play(int seconds) {
  while (!GetWinner() && GetSeconds() < static_cast<float>(seconds)) Step();
  return GetWinner();
}

char TestFight::GetWinner() const {
  const bool has_a_lost = CharacterUtils::ArePlayersOnTeamDead(Constants::TEAM_A);
  const bool has_b_lost = CharacterUtils::ArePlayersOnTeamDead(Constants::TEAM_B);
  if (has_b_lost) return has_a_lost ? '=' : Constants::TEAM_A;
  return has_a_lost ? Constants::TEAM_B : 0;
}

std::string TestFight::Describe() const {
  std::string text;
  for (const EntityHandle& fighter : fighters_) {
    const auto* behavior = fighter.Find<BehaviorTreeComponent>();
    // Leaves out fighters without a behaviour component before their entity is touched.
    if (!behavior || !CharacterUtils::IsCharacterValid(*fighter.Get())) continue;
    const Vector3 place = fighter.Find<LocationSimComponent>()->GetPosition();
    text +=
        Format("{0} at {1:F1}, {2:F1} with {3} health: {4}\n\n",
               fighter.Find<CharacterComponent>()->CharacterUid, place.X, place.Z,
               TestWorld::GetHealth(*fighter.Get()),
               behavior->GetActiveBehavior() ? behavior->GetActiveBehavior()->ToText() : "no tree");
  }
  return text;
}

}  // namespace Vantor
