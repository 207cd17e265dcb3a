/*
 * Tests trigger zones and action points in a small simulated world. The zone tests share a fixture
 * with two overlapping zones and a log that turns events into text, such as "+a " for entering
 * zone a and "-a " for leaving it. Characters are moved and the world is stepped, then the log is
 * taken and compared, so the order of events is tested too.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/utils/sim_rand.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "script/script_component.h"
#include "testing/allocation_counter.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Texts = std::vector<std::string>;

/// The corners of an area from `left` to `right` along x.
std::vector<Vector3> Strip(float left, float right) {
  // Zones ignore height, so the one corner at 7 must make no difference.
  return {{left, 0, -5}, {right, 7, -5}, {right, 0, 5}, {left, 0, 5}};
}

/// Records which zones are entered and left.
class ZoneLog {
 public:
  ZoneLog() {
    for (const auto& [id, sign] :
         {std::pair(EventId::TriggerZoneEntered, "+"), {EventId::TriggerZoneExited, "-"}}) {
      events_.OnSim(id, [this, sign = sign](const TriggerEventData& data) {
        // The callback runs before the event is logged, so events that it causes appear in the log
        // ahead of this one.
        if (OnSent) OnSent(data);
        log_ += sign + std::string(data.Uid) + " ";
      });
    }
  }

  // Empties the log, so that each expectation sees only the events since the last call.
  std::string Take() { return std::exchange(log_, ""); }
  /// Lets a test act during each event.
  std::function<void(const TriggerEventData&)> OnSent;

 private:
  std::string log_;
  EventObservers events_;
};

class TriggerZones : public testing::Test {
 protected:
  TriggerZones() {
    // The zones overlap from x = 2 to x = 4: x = 1 is only in a, x = 3 in both and x = 5 only in
    // b.
    zones_.Add("a", Strip(0, 4));
    zones_.Add("b", Strip(2, 6));
  }
  void Put(Entity& entity, float x, float height = 0) {
    entity.Get<LocationSimComponent>()->MoveTo({x, height, 0});
    world_.Step();
  }

  TestWorld world_;
  TriggerZoneManager& zones_ = TestWorld::GetMap().GetTriggerZoneManager();
  ZoneLog log_;
};

TEST_F(TriggerZones, SendEventsWhenCharactersEnterAndLeave) {
  Entity& entity = world_.AddCharacter({1, 0, 0});
  // No step is needed, since the system already updates a character when it is added.
  EXPECT_EQ(log_.Take(), "+a ");
  world_.Step(3);
  EXPECT_EQ(log_.Take(), "");
  Put(entity, 3, 100);
  EXPECT_EQ(log_.Take(), "+b ");
  Put(entity, 5);
  EXPECT_EQ(log_.Take(), "-a ");
  auto& tags = entity.Attach<TagSimComponent>();
  // A character with this tag counts as outside of all zones, so it leaves b without moving and
  // enters it again once the tag is cleared.
  tags.AddTag("melee_in_attack");
  world_.Step();
  EXPECT_EQ(log_.Take(), "-b ");
  tags.ClearTag("melee_in_attack");
  world_.Step();
  EXPECT_EQ(log_.Take(), "+b ");
}

TEST_F(TriggerZones, ObserversCanAddAndDestroyCharacters) {
  // An observer spawns a second character at the same position.
  log_.OnSent = [&](const TriggerEventData& data) {
    log_.OnSent = {};
    world_.AddCharacter({3, 0, 0});
    EXPECT_EQ(data.Uid, "b");
  };
  Entity& entity = world_.AddCharacter({3, 0, 0});
  // The first character's "+b" triggers the spawn, so the second character's "+b +a" is logged
  // first, followed by the first one's own "+b +a".
  EXPECT_EQ(log_.Take(), "+b +a +b +a ");

  // Another observer destroys the character, and the next character reuses its entity.
  log_.OnSent = [&](const TriggerEventData& data) {
    log_.OnSent = {};
    ASSERT_EQ(data.Entity, &entity);
    world_.Destroy(entity);
    EXPECT_EQ(&world_.AddCharacter({1, 0, 0}), &entity);
  };
  Put(entity, 10);
  // The "+a" is from the new character, logged within the old one's "-b". The old one's "-a" is
  // never sent, since its entries were cleared when it was destroyed.
  EXPECT_EQ(log_.Take(), "+a -b ");
  world_.Step();
  EXPECT_EQ(log_.Take(), "");
}

TEST_F(TriggerZones, EncloseNobodyIfTheyHaveNoArea) {
  zones_.Add("nothing", std::vector<Vector3>());
  zones_.Add("line", std::vector<Vector3>{{-9, 0, 0}, {-8, 0, 0}});
  // Lies between the two corners of "line", yet two corners enclose nothing.
  world_.AddCharacter({-8.5F, 0, 0});
  EXPECT_EQ(log_.Take(), "");
  EXPECT_EQ(world_.GetErrors(),
            (Texts{"Trigger zone nothing has 0 corners", "Trigger zone line has 2 corners"}));
}

TEST_F(TriggerZones, NeedNoMemoryAllocationsAfterTheFirstUse) {
  Entity& entity = world_.AddCharacter({-3, 0, 0}, 10);
  const auto cross = [&] {
    entity.Get<MovementSimComponent>()->StartMovingTo({-3, 0, 0}, {9, 0, 0});
    world_.Step(30);
  };
  // The first crossing lets the containers grow, so that the second can reuse their memory.
  cross();
  log_.Take();
  log_.OnSent = {};
  const AllocationCounter allocations;
  cross();
  EXPECT_EQ(allocations.GetCount(), 0);
  // The path meets the borders at x = 0, 2, 4 and 6, in that order.
  EXPECT_EQ(log_.Take(), "+a +b -a -b ");
}

TEST(ActionPoints, PlayersStartAtThePointsOfTheirOwnTeam) {
  TestWorld world;
  auto& points = TestWorld::GetMap().GetActionPointManager();
  EXPECT_EQ(points.GetFirstStartPosition("team_a"), nullptr);
  EXPECT_EQ(world.GetErrors(), Texts{"No start positions registered."});
  for (const char* uid : {"boss", "team_a_npc_1", "team_a_1", "team_b_1", "team_a_2"}) {
    points.Add(uid, Vector3(), Vector3());
  }
  // "team_a_npc_1" was added earlier but does not count as a start position of the team.
  EXPECT_EQ(points.GetFirstStartPosition("team_a"), points.Find("team_a_1"));
  EXPECT_EQ(points.GetFirstStartPosition("team_c"), nullptr);
  SimRand& random = Service::GetSim().GetSimRand();
  const int draws = random.Count;
  std::set<std::string> drawn;
  // With 50 draws both points should turn up.
  for (int i = 0; i < 50; i++) drawn.insert(points.GetRandomStartPosition("team_a")->GetUid());
  EXPECT_EQ(drawn, (std::set<std::string>{"team_a_1", "team_a_2"}));
  // Each pick must take exactly one number from the simulation's random generator.
  EXPECT_EQ(random.Count, draws + 50);
}

TEST(ActionPoints, HaveAPositionAScriptAndAnEntityOfTheirOwn) {
  TestWorld world;
  TestScript::Provide("boss_script", "");
  const Vector3 position = {1, 2, 3};
  const auto& point = TestWorld::GetMap().GetActionPointManager().Add(
      "boss", position, Vector3{0, 90, 0}, "boss_script");
  const EntityHandle entity(point.GetEntity());
  EXPECT_EQ(point.GetPosition(), position);
  // A turn of 90 degrees about the y axis takes forward to right.
  EXPECT_EQ(point.GetRotation() * Vector3::Forward(), Vector3::Right());
  entity.Get()->Detach<LocationSimComponent>();
  // The position is read from the entity's location, and is zero without one.
  EXPECT_EQ(point.GetPosition(), Vector3());
  world.Step();
  EXPECT_TRUE(entity.Get()->Get<ScriptComponent>()->IsRunning(ScriptId::GENERAL));
  GameService::GetSim().Map.Reset();
  // Destroying the map destroys its places, and with them their entities, which empties the
  // handle.
  EXPECT_FALSE(entity);
}

// Has no expectations: it passes if the framework can shut down while the map still holds a point.
TEST(ActionPoints, CanStillExistAtShutdown) {
  const TestFramework framework;
  GameService::GetSim().Map.Create();
  GameService::GetSim().Map->GetActionPointManager().Add("boss", Vector3(), Vector3());
}

}  // namespace
}  // namespace Vantor
