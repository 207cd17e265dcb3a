/*
 * Plays the sample map without a view and checks the walk itself: that heroes use the map, that
 * both simulations agree step by step, that a warm walk allocates nothing, and that a picture from
 * above shows what is there. `SetUp` waits until the main scene has a running walk. `Walk`
 * replaces it by one with a chosen seed and records a hash of the state after each step, from the
 * first step on.
 */
#include "app/walk/map_walk.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "app/main_scene.h"
#include "app/walk/sim_walk.h"
#include "battle/sim_state_hash.h"
#include "camera_input/input_manager.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "core/time/sim_time_engine.h"
#include "entities/movement/location.h"
#include "entities/zones/collision_volumes.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "loaders/sim_map.h"
#include "platform/scenes/scene.h"
#include "testing/allocation_counter.h"
#include "testing/test_world.h"
#include "testing/world_picture.h"

namespace Vantor {
namespace {

/// The state of one simulation after each of its steps.
class HashLog final : public ISimTimeObserver {
 public:
  /// Of the current one.
  HashLog() { clock_.RegisterSimTimeObserver(this); }
  ~HashLog() { clock_.UnregisterSimTimeObserver(this); }

  std::vector<uint64_t> Hashes;

 private:
  void OnSimTime(uint32_t) override { Hashes.push_back(HashSimState()); }

  // Kept from the construction, when the right simulation is current; the destructor runs outside
  // of such a callback.
  SimTimeEngine& clock_ = Service::GetSim().GetSimTime();
};

/// The program after its start, with nothing to show.
class MapWalkTest : public testing::Test {
 protected:
  void SetUp() override {
    RegisterScenes();
    Scene::Load("MainScene");
    ASSERT_TRUE(application_.StepUntil(
        [] { return Service::HasInstance() && GetWalk() && Service::GetUserInput().IsEnabled(); }));
    ASSERT_TRUE(GetWalk()->IsRunning());
  }
  // An error logged at any time in a test makes it fail, even if its own checks pass.
  void TearDown() override { EXPECT_EQ(application_.GetErrors(), std::vector<std::string>()); }

  static Owned<MapWalk>& GetWalk() { return GameService::Get().MapWalk; }
  void Step(int steps) {
    for (; steps > 0; steps--) application_.Step(0.05);
  }

  /// A new walk: the hashes of the client's simulation, which must also be the server's.
  std::vector<uint64_t> Walk(RandSimSeed seed, size_t steps, double frame_time) {
    std::optional<HashLog> client, server;
    // The old walk's destructor resets the simulations' maps, so it has to run before a new walk
    // puts its own there.
    GetWalk().Reset();
    GetWalk().Create(MapWalk::SAMPLE_MAP, seed, [&] {
      Service::RequestSimCallback(
          [&] { (Service::GetSim().IsServer() ? server : client).emplace(); });
    });
    if (!application_.StepUntil([&] { return client.has_value(); })) return {};
    // One simulation may be ahead of the other after a frame, so the shorter log decides when
    // there are enough steps.
    while (std::min(client->Hashes.size(), server->Hashes.size()) < steps) {
      application_.Step(frame_time);
    }
    client->Hashes.resize(steps);
    // The index of the first hash that differs. If all agree it is the end of the client's log,
    // that is `steps`.
    const auto difference = std::ranges::mismatch(client->Hashes, server->Hashes).in1;
    EXPECT_EQ(difference - client->Hashes.begin(), steps) << "the step in which they part";
    return client->Hashes;
  }

  TestApplication application_{
      {.Arguments = {"test", "IsViewDisabled=true"}, .ShippedFolder = GetSampleContent()}};
};

TEST_F(MapWalkTest, HeroesTakeCoverTripZonesAndOpenTheGate) {
  const EventLog cover(EventId::EntityEnteredCover), zones(EventId::TriggerZoneEntered),
      sightings(EventId::StanceTransitionToReadyStarted);
  const NodePoint& store = *NodeNetworkManager::GetCurrent()->GetPoint("b_store");
  const NodeLink& way_in = *store.IncomingLinks.at(0);
  // Looks from the link's source, raised by the up vector, over the length of the link, and counts
  // nothing but damageable pieces as a hit. So it tells whether the gate's body stands there,
  // apart from whether the link is enabled.
  const auto is_way_blocked = [&] {
    return GameService::Get()
        .IntersectionManager
        ->Raycast(way_in.Source.Position + Vector3::Up(), Vector3::Forward(), way_in.Cost, ~0U,
                  [](const Entity& entity) { return entity.Has<DamageablePieceComponent>(); })
        .has_value();
  };
  Step(1);  // The level's script shuts the gate.
  EXPECT_FALSE(way_in.IsEnabled());
  EXPECT_TRUE(is_way_blocked());

  // The gate opens when the script says so, hence a limit of 10'000 steps, or 500 seconds, in
  // place of a fixed number.
  for (int step = 0; step < 10'000 && !way_in.IsEnabled(); step++) Step(1);
  Step(30);
  EXPECT_TRUE(way_in.IsEnabled());
  EXPECT_FALSE(is_way_blocked());
  Step(1000);
  for (const EventLog* log : {&cover, &zones, &sightings}) EXPECT_GT(log->GetCount(), 0);
}

/// `.ci/run` compares the file that this leaves with those of the other builds.
TEST_F(MapWalkTest, IsTheSameToTheBitInBothSimulations) {
  const std::vector<uint64_t> hashes = Walk({7, 11}, 10'000, 0.37);
  ASSERT_EQ(hashes.size(), 10'000);
  std::ofstream file(GetBuildFolder() + "/walk_hashes");
  for (const uint64_t hash : hashes) file << std::hex << hash << "\n";

  const std::vector<uint64_t> beginning(hashes.begin(), hashes.begin() + 500);
  // Neither the length of a frame nor entities left from an earlier walk may change the result:
  // 1/60 second here against 0.37 above.
  EXPECT_EQ(Walk({7, 11}, 500, 1 / 60.0), beginning) << "in other frames, with used entities";
  // Only half of the seed differs, and after 500 steps the states must have parted.
  EXPECT_NE(Walk({7, 12}, 500, 0.37).back(), beginning.back());
}

TEST_F(MapWalkTest, AllocatesNothingOnceItIsWarm) {
  // 600 seconds of play let pools and lists grow to their full size; the 100 seconds after that
  // are measured.
  Step(12'000);
  const AllocationCounter allocations;
  Step(2000);
  EXPECT_EQ(allocations.GetCount(), 0);
}

TEST_F(MapWalkTest, CanBeSeenFromAbove) {
  Step(200);
  // The last check compares its centre with a point 3 units beside it, which lies outside since
  // both measures are 2.
  const CollisionCylinder blast({-4, 0, 15}, 2, 2);
  const WorldPicture picture(std::array<const ICollisionVolume*, 1>{&blast});
  picture.Save("map_walk");
  for (const SimWalk::Hero& hero : GetWalk()->GetClient().GetHeroes()) {
    EXPECT_EQ(picture.GetColor(hero.Body.Find<LocationSimComponent>()->GetPosition()),
              WorldPicture::BODY);
  }
  EXPECT_EQ(picture.GetColor({0, 0, 22}), WorldPicture::DISABLED_LINK);
  EXPECT_GT(picture.GetColor({-4, 0, 15}).R, picture.GetColor({-1, 0, 15}).R);
}

}  // namespace
}  // namespace Vantor
