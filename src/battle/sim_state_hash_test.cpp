/*
 * Checks two sides of the state hash: it must react to small changes of many kinds, and it must
 * not depend on what may differ between peers. The first test changes one world step by step and
 * collects the hashes. The second runs the same short scene as server and as client and compares
 * the results.
 */
#include "battle/sim_state_hash.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "core/host/service.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/interactables.h"
#include "teams/cleanup.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(SimStateHash, ChangesWithEachPartOfTheState) {
  TestWorld world("map_quay", {{"charRook", "team_a_1"}});
  world.Step(10);
  Entity& hero = world.GetHero(0);
  auto& location = *hero.Get<LocationSimComponent>();
  // The changes run in this order on the same world and are not undone, so each hash is compared
  // with those of all earlier steps. The first entry changes nothing and records the starting
  // hash. The last destroys the hero that the others use, so new entries belong before it.
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"nothing", [] {}},
      {"the last bit of a place",
       [&] {
         Vector3 place = location.GetGroundPosition();
         // Moves X by the smallest step a float can make towards zero, for example from 4 to about
         // 3.9999998. At X = 0 nothing would change, so the hero must stand elsewhere.
         place.X = std::nextafter(place.X, 0.0F);
         location.MoveTo(place);
       }},
      {"a random number", [] { Service::GetSim().GetSimRand().Range(0, 2); }},
      {"a link", [&] { world.GetNode("b_post").OutgoingLinks[0]->SetEnabled(false); }},
      {"a claim", [&] { world.GetNode("b_post_cover").SetClaim(&hero); }},
      {"a zone",
       [] {
         TestWorld::GetMap().GetTriggerZoneManager().Find("zone_tollbooth")->SetEnabled(false);
       }},
      {"a halt", [&] { hero.Get<MovementSimComponent>()->SetHaltTimer(1); }},
      {"a goal",
       [&] { hero.Get<NodeMovementComponent>()->AssignTargetNode(&world.GetNode("a_post")); }},
      {"a facing",
       [&] {
         hero.Get<RotationSimComponent>()->SetDestinationFacing({0, 0, -1});
       }},
      {"a look",
       [&] {
         hero.Get<LookSimComponent>()->ComputeLookAt({1, 2, 3});
       }},
      {"a lock", [&] { hero.Get<LookSimComponent>()->HookToDisable(); }},
      {"a stance", [&] { hero.Get<StanceSimComponent>()->TransitionToReady(); }},
      {"a height", [&] { hero.Get<LevitationSimComponent>()->SetHeight(1, 1); }},
      {"a tag", [&] { hero.Get<TagSimComponent>()->AddTag("new"); }},
      {"a wheel", [&] { hero.Get<InteractableSimComponent>()->EnterZone("turn_gate_wheel"); }},
      {"its turning", [&] { hero.Get<InteractableSimComponent>()->StartInteraction(); }},
      {"a death", [&] { hero.Get<CleanupComponent>()->Flag(); }},
      {"an end", [&] { world.Destroy(hero); }}};
  std::set<uint64_t> hashes;
  for (const auto& [name, change] : changes) {
    change();
    // The insertion fails if the hash has occurred before; the name then tells which change went
    // unnoticed.
    EXPECT_TRUE(hashes.insert(HashSimState()).second) << name;
  }
}

TEST(SimStateHash, IsEqualOnClientAndServerWhateverTheEntityIds) {
  const auto get_hash = [](bool in_server) {
    TestWorld world(in_server);
    // The seed is part of the hash, so both worlds must start from the same one.
    Service::GetSim().GetSimRand().SetSeed({1, 2});
    // An additional entity on one side only, made before the body, so that the ids can differ
    // between the two runs.
    if (in_server) Service::GetAssetManager().CreateEntity();
    // The body is sent off towards a distant point, so that the hash covers a movement and not
    // only a resting state.
    world.AddBody({1, 0, 0}).Get<MovementSimComponent>()->StartMovingTo({1, 0, 0}, {9, 0, 9});
    world.Step(10);
    return HashSimState();
  };
  // Each call builds its own world and destroys it on return, so the two never exist together and
  // the order of the calls doesn't matter.
  EXPECT_EQ(get_hash(true), get_hash(false));
}

}  // namespace
}  // namespace Vantor
