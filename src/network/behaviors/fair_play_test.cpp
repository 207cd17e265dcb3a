// Tests that shots hit what players see on their screens, and that modified clients gain nothing by
// sending forbidden orders.

#include <gtest/gtest.h>

#include <random>
#include <set>

#include "camera_input/camera_layer.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_network_manager.h"
#include "entities/nodes/node_utils.h"
#include "network/replication/network_server.h"
#include "platform/shapes/colliders.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"
#include "testing/test_duelist.h"
#include "testing/test_match.h"
#include "testing/test_peer.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// A modified client that controls the enemy team, and can send any message to the server.
struct Cheat {
  // The peer joins the room when the members are initialized, but takes control only here. After
  // 60 steps it reports that it is ready, one step lets the server handle that, and the newest
  // connection, the peer's, is then given the enemy.
  explicit Cheat(const char* uid) : Match({.Enemies = {uid, "charOsric"}}) {
    Match.Step(60);
    Peer.Say(TestRoom::SERVER_ID, MsgType::Ready);
    Match.Step();
    NetworkServer& server = *Match.GetManager().GetServer();
    server.AddPlayerForConnection(server.GetConnections().back(), Match.GetEnemy());
  }

  // The hero is looked up anew for each order, so after a swap the orders go to the hero who is
  // active then.
  template <class... T>
  void Order(std::string_view name, const T&... arguments) {
    const InstanceId hero = NetworkUtils::GetNetId(&Match.GetEnemy());
    Peer.Call(TestRoom::SERVER_ID, MsgType::Command, name, hero, arguments...);
  }
  // Orders a run from the node where the hero stands on the server, in the first available
  // direction counting up from `Forward`. The search has no other end, so the node needs at least
  // one way out.
  void Run() {
    const auto [node, way] = Match.OnServer([&] {
      const auto& nodes = *Match.GetEnemy().Get<NodeMovementComponent>();
      auto direction = NodeLinkType::Forward;
      while (!nodes.IsDirectionAvailable(direction)) {
        direction = static_cast<NodeLinkType>(static_cast<int>(direction) + 1);
      }
      return std::pair(NodeUtils::GetIndexFor(nodes.GetCurrentNode()), direction);
    });
    const PackedUInt32 none(NodeUtils::NO_MAP);
    Order("NODE_MOVE_COMMAND", none, PackedUInt32(node), static_cast<uint8_t>(way), false, none,
          none);
  }

  TestMatch Match;
  // Must be declared after `Match`, since members are initialized in this order and the peer joins
  // the match's room.
  TestPeer Peer{Match.GetRoom().Join()};
};

TEST(FairPlay, HeroesCannotFireOrUseAbilitiesWhileRunning) {
  for (const char* uid : {"charRook", "charMarrow", "charEmber", "charOsric"}) {
    SCOPED_TRACE(uid);
    Cheat cheat(uid);
    const PackedUInt32 one(1);
    int on_the_way = 0, at_rest = 0;
    const auto count = [&](const Entity& entity) {
      if (&entity != &cheat.Match.GetEnemy()) return;
      (EntityUtils::IsMoving(entity) ? on_the_way : at_rest)++;
    };
    EventObservers events;
    cheat.Match.OnServer([&] {
      // Registered within `OnServer`, so that shots are judged by the server's simulation, where a
      // forbidden order would have to take effect.
      events.OnSim(EventId::WeaponShotFired, count);
      events.OnSim(EventId::AbilityActivated, count);
    });
    for (int step = 0; step < 300; step++) {
      if (step % 100 == 0) cheat.Run();
      cheat.Order("LOOK_COMMAND", Vector3{0, 1.5F, 0},
                  cheat.Match.GetHero()->Get<LocationSimComponent>()->GetPosition());
      cheat.Order("WEAPON_ATTACK_COMMAND", one, one);
      if (step % 20 == 19) cheat.Order("WEAPON_RELEASE_COMMAND", one, one);
      cheat.Order("ABILITY_COMMAND", one);
      cheat.Match.Step();
    }
    EXPECT_EQ(on_the_way, 0);
    // Without this, the zero above would also hold if none of the orders had any effect.
    EXPECT_GT(at_rest, 0) << "what comes a little early must wait";
    EXPECT_LE(cheat.Match.GetWarnings().size(), 3U);
  }
}

/// Whether the position lies on a link that the hero may use. The link may also begin or end at a
/// cover spot of its nodes. Must be called on the server.
bool IsOnALink(const Entity& hero, const Vector3& position) {
  const auto get_ends = [](const NodePoint& point) {
    std::vector<Vector3> ends = {point.Position};
    for (const NodeLink* link : point.OutgoingLinks) {
      if (link->Type == NodeLinkType::Spot) ends.push_back(link->Destination.Position);
    }
    return ends;
  };
  for (const NodeLink* link : NodeNetworkManager::GetCurrent()->GetNodeLinks()) {
    if (!link->IsAllowed(hero)) continue;
    for (const Vector3& start : get_ends(link->Source)) {
      for (const Vector3& end : get_ends(link->Destination)) {
        // The way through a point is as short as the direct way only if the point lies on the
        // segment. The tolerance also admits points slightly aside: at the middle of a segment of
        // length 4, an offset of 0.1 gives 4.005 and passes, while 0.2 gives 4.02 and fails.
        const float detour = Length(position - start) + Length(end - position);
        if (detour < Length(end - start) + 0.01F) return true;
      }
    }
  }
  return false;
}

TEST(FairPlay, HeroesOnlyWalkAlongLinksWhateverAClientOrders) {
  Cheat cheat("charMarrow");
  cheat.Match.Step(60);
  const Entity& hero = cheat.Match.GetEnemy();
  const auto [points, links] = cheat.Match.OnServer([] {
    const NodeNetworkManager& networks = *NodeNetworkManager::GetCurrent();
    return std::pair(networks.GetNodePoints().size(), networks.GetNodeLinks().size());
  });
  std::mt19937 random(1);
  const auto draw = [&](size_t count) { return static_cast<uint32_t>(random() % count); };
  std::set<const NodePoint*> visited;
  // Within a step, each further order follows with a chance of two in three, which makes two
  // orders per step on average.
  for (int step = 0; step < 6000; step++) {
    // Several orders may arrive at once.
    while (draw(3) > 0) {
      // About half of the orders name a random link, the others none. The node, the direction and
      // the end are drawn independently, so they may contradict each other.
      const PackedUInt32 link(draw(2) ? draw(links) : NodeUtils::NO_MAP);
      const PackedUInt32 end(draw(points));
      cheat.Order("NODE_MOVE_COMMAND", link, PackedUInt32(draw(points)),
                  static_cast<uint8_t>(draw(8)), draw(2) == 0, end, end);
    }
    cheat.Match.Step();
    cheat.Match.OnServer([&] {
      const Vector3& position = hero.Get<LocationSimComponent>()->GetGroundPosition();
      ASSERT_TRUE(IsOnALink(hero, position)) << position.X << ", " << position.Z;
      visited.insert(hero.Get<NodeMovementComponent>()->GetNodeDestination());
    });
    // A failed `ASSERT_TRUE` only leaves the lambda, so the test has to be ended here.
    if (testing::Test::HasFatalFailure()) return;
  }
  EXPECT_GT(visited.size(), 3U);
}

TEST(FairPlay, HonestPlayersWalkWhereTheyWantOnAnyConnection) {
  for (const double delay : {0.0, 0.05, 0.15}) {
    for (uint32_t seed = 1; seed <= 8; seed++) {
      SCOPED_TRACE(Format("{0} s, seed {1}", delay, seed));
      TestMatch match({.Heroes = {"charRook", "charMarrow"},
                       .Line = {.Delay = delay, .Jitter = delay / 3, .Loss = 0.1, .Seed = seed}});
      match.Step(100);
      std::mt19937 random(seed);
      for (int step = 0; step < 1200; step++) {
        // Looked up in each step, because a swap makes another hero the active one.
        Entity& hero = *TestMatch::FindHero(0);
        // Several keys may be pressed within a frame.
        for (uint32_t presses = random() % 16; presses > 0 && presses < 4; presses--) {
          // `presses` starts at 1, 2 or 3 in about 3 of 16 steps and then causes that many dashes;
          // other values skip the loop. The direction is one of the values 1 to 4.
          TestDuelist::Dash(hero, static_cast<NodeLinkType>(1 + random() % 4));
        }
        if (random() % 40 == 0) {
          auto& team = PlayerManagerComponent::Of(&hero)->TagTeamInfo;
          hero.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, 1 - team.ActiveIndex);
        }
        match.StepInFrames();
      }
      const auto get_destination = [](const Entity& hero) {
        return NodeUtils::GetIndexFor(hero.Get<NodeMovementComponent>()->GetNodeDestination());
      };
      // 30 steps are usually too few for a client to repeat an order that had no effect.
      match.Step(30);
      Entity& hero = *TestMatch::FindHero(0);
      EXPECT_EQ(match.OnServer([&] { return get_destination(match.GetServerCopy(hero)); }),
                get_destination(hero));
      match.Step(60);
      EXPECT_EQ(match.Compare(), "");
      EXPECT_EQ(match.GetWarnings(), std::vector<std::string>());
    }
  }
}

TEST(FairPlay, EnemiesBehindWallsCannotBeTargeted) {
  Cheat cheat("charMarrow");
  Entity& hero = cheat.Match.GetServerCopy(*cheat.Match.GetHero());
  const Entity& enemy = cheat.Match.GetEnemy();
  const Vector3 place = enemy.Get<LocationSimComponent>()->GetPosition();
  const Vector3 other = hero.Get<LocationSimComponent>()->GetPosition();
  const Vector3 way = other - place;
  // Five units behind the enemy, seen from the hero. Eye positions in this test are offsets from
  // the enemy's place, whereas the point looked at is a position in the world.
  const Vector3 back = -Normalized(way) * 5;
  const auto is_seen = [&](const Vector3& eye) {
    for (int step = 0; step < 5; step++) {
      cheat.Order("LOOK_COMMAND", eye, other + Vector3::Up());
      cheat.Match.Step();
    }
    return enemy.Get<TargetSimComponent>()->GetTarget() == &hero;
  };
  const Vector3 honest = Vector3::Up() * 2 + back;
  EXPECT_TRUE(is_seen(honest));

  const Ref<SceneObject> wall = SceneObject::Create("Wall");
  wall->SetLayer(CameraLayer::STATICENVIRONMENT);
  wall->SetPosition(place + way / 2);
  // Aligns the box's Z axis, along which it is only 0.2 thick, with the line between the heroes,
  // so that the wall stands across it.
  wall->SetRotation(Quaternion::Look(way));
  wall->Add<BoxCollider>()->SetSize({20, 9, 0.2F});
  EXPECT_FALSE(is_seen(honest));
  EXPECT_FALSE(is_seen(way * 0.7F)) << "from beyond";
  // If both heroes stand equally high, the line from 10 up to 1 up crosses the middle at 5.5,
  // above the wall's top at 4.5. The wall alone wouldn't block this view, so the server must not
  // accept such an eye position.
  EXPECT_FALSE(is_seen(Vector3::Up() * 10)) << "from above";
  EXPECT_FALSE(is_seen(way - back)) << "from his back";
}

TEST(FairPlay, OnTheServerAHerosHitboxCrouchesOneStepLaterThanOnTheClient) {
  TestMatch match;
  match.Step(60);
  Entity& enemy = match.GetEnemy();
  Entity& copy = match.GetClientCopy(enemy);
  const auto get_height = [](const Entity& entity) {
    return entity.Get<CharacterLimbSimComponent>()->GetHead()->GetColliderCenter().Y;
  };
  const float down = get_height(enemy);
  match.OnServer([&] { enemy.Get<StanceSimComponent>()->CommandSwitchToReady(); });
  match.Step(20);
  const float up = get_height(enemy);
  ASSERT_GT(up, down);
  // Both sides are switched directly before the same step, so the delay of the connection plays no
  // part and only the difference in the hitboxes' timing remains.
  match.OnServer([&] { enemy.Get<StanceSimComponent>()->TransitionToIdle(); });
  copy.Get<StanceSimComponent>()->TransitionToIdle();
  match.Step();
  EXPECT_EQ(get_height(enemy), up);
  EXPECT_EQ(get_height(copy), down);
  match.Step();
  EXPECT_EQ(get_height(enemy), down);
}

TEST(FairPlay, ShotsHitWhatThePlayersScreenShows) {
  const struct {
    double Ping;
    // The share of shots on target on the client that must also be on target on the server. At
    // 0.85, 100 such shots need more than 85 true hits.
    float Part;
  } kLines[] = {{0.06, 0.85F}, {0.3, 0.75F}};
  for (const auto& line : kLines) {
    SCOPED_TRACE(line.Ping);
    TestMatch match({.Heroes = {"charMarrow"}, .Line = {.Delay = line.Ping / 2}});
    match.Step(60);
    Entity& hero = *match.GetHero();
    Entity& runner = match.GetClientCopy(match.GetEnemy());
    int seen = 0, true_hits = 0;
    // The returned lambda keeps a reference to its counter, so the counters are declared before
    // `events` and outlive it.
    const auto count = [](int& hits) {
      return [&hits](const Entity& shooter) {
        const Entity* target = shooter.Get<TargetSimComponent>()->GetTarget();
        hits += target && target->Has<CharacterComponent>();
      };
    };
    EventObservers events;
    events.OnSim(EventId::WeaponShotFired, count(seen));
    match.OnServer([&] {
      events.OnSim(EventId::WeaponShotFired, count(true_hits));
      for (Entity* entity : {&match.GetServerCopy(hero), &match.GetEnemy()}) {
        entity->Get<HealthSimComponent>()->SetMinimumHealth(1);
      }
    });
    for (int step = 0; step < 2400; step++) {
      match.OnServer([&] {
        for (const auto way : {NodeLinkType::Left, NodeLinkType::Right}) {
          // The check is repeated for each direction: once a dash to the left has begun, the one
          // to the right isn't tried. This keeps the enemy running to and fro.
          if (!EntityUtils::IsMoving(match.GetEnemy())) TestDuelist::Dash(match.GetEnemy(), way);
        }
      });
      // Aims at the client's copy of the runner, which is where the player sees him, not where the
      // server has him at that moment.
      hero.Get<LookSimComponent>()->CommandLookAt(
          runner.Get<LocationSimComponent>()->GetPosition() + Vector3::Up());
      hero.Get<WeaponSimComponent>()->OnTriggerWeapon();
      match.StepInFrames();
    }
    EXPECT_GT(seen, 50);
    EXPECT_GT(true_hits, seen * line.Part);
  }
}

TEST(FairPlay, AClientCannotShortenTheDelayBeforeADeadHeroIsReplaced) {
  for (const bool is_waiting : {false, true}) {
    SCOPED_TRACE(is_waiting);
    Cheat cheat("charEmber");
    int32_t next = 1;
    const auto swap = [&] {
      cheat.Order("SWAP_COMMAND", next);
      cheat.Match.Step(5);
    };
    if (is_waiting) {
      // The first swap starts a cooldown, which delays the next swap.
      swap();
      next = 0;
      // Requested during the cooldown, so that a swap is already waiting when the active hero
      // falls.
      swap();
    }
    const Entity& fallen = cheat.Match.GetEnemy();
    cheat.Match.OnServer(
        [&] { cheat.Match.GetEnemy().Get<HealthSimComponent>()->SetHealth(0, false); });
    int steps = 0;
    // Each pass requests the swap again and takes 5 steps, so `steps` is a multiple of 5 and the
    // accepted values are 60, 65, 70 and 75. The limit of 200 ends the loop if no replacement
    // comes.
    for (; steps < 200 && &cheat.Match.GetEnemy() == &fallen; steps += 5) swap();
    EXPECT_GE(steps, 60);
    EXPECT_LT(steps, 80);
  }
}

TEST(FairPlay, AnAbilityThatTheServerRefusesHasNoCooldown) {
  TestMatch match({.Line = {.Delay = 0.1}});
  match.Step(60);
  Entity& hero = *match.GetHero();
  // Only the server knows of the death at first. The news takes 0.1 seconds, so the client still
  // starts the ability and its cooldown.
  match.OnServer([&] { match.GetServerCopy(hero).Get<HealthSimComponent>()->SetHealth(0, false); });
  auto& ability = *hero.Get<AbilitySimComponent>();
  ASSERT_TRUE(ability.TryActivateAbility());
  ASSERT_TRUE(ability.IsInCooldown());
  match.Step(10);
  EXPECT_FALSE(ability.IsInCooldown());
}

TEST(FairPlay, ASwapIsUndoneIfEitherHeroWasAlreadyDeadOnTheServer) {
  struct Case {
    bool HasActiveFallen;
    /// By how many steps the hero's death is delayed.
    int Phase;
  };
  for (const Case& test : {Case{true, 0}, Case{true, 1}, Case{false, 0}}) {
    // Each pass starts a new match and requests the swap one step later after the death, until the
    // client has learned of the death and `break` ends the case. This covers each step in between.
    for (int later = 0;; later++) {
      SCOPED_TRACE(Format("active {0}, phase {1}, {2} steps later", test.HasActiveFallen,
                          test.Phase, later));
      TestMatch match({.Heroes = {"charRook", "charMarrow"}, .Line = {.Delay = 0.03}});
      match.Step(60);
      Entity& hero = *match.GetHero();
      auto& team = PlayerManagerComponent::Of(&hero)->TagTeamInfo;
      Entity& fallen = *team.GetCharacterAt(test.HasActiveFallen ? 0 : 1);
      auto& health = *match.GetServerCopy(fallen).Get<HealthSimComponent>();
      for (int i = 0; i < 10 + test.Phase; i++) {
        match.OnServer([&] { health.SetCurrentHealth(health.GetCurrentHealth() - 1); });
        match.Step();
      }
      match.OnServer([&] { health.SetCurrentHealth(0); });
      match.Step(later);
      if (TagTeamInfo::IsDead(&fallen)) break;
      const EventLog countdowns(EventId::CharacterAutoSwapStarted);
      hero.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, 1);
      EXPECT_NE(team.GetActiveCharacter(), &hero);
      match.Step(20);
      EXPECT_EQ(team.GetActiveCharacter(), &hero);
      EXPECT_EQ(countdowns.GetCount(), 1) << "a dead hero was active, and is replaced";
      match.Step(80);
      // If the active hero has fallen, the other one must have replaced him by now. If the waiting
      // hero has, the swap stays undone and `hero` remains active.
      EXPECT_EQ(team.GetActiveCharacter() == &hero, !test.HasActiveFallen);
      EXPECT_EQ(match.Compare(), "");
    }
  }
}

}  // namespace
}  // namespace Vantor
