/*
 * Tests node movement, the search for endpoints and the conversion of indices on small networks
 * built by hand. The movement tests set up a world, wrap a new entity in a `Walker`, give orders
 * and advance the simulation by fixed numbers of steps, checking claims, directions and events in
 * between. Those step counts depend on the lengths of the links, so changing the street affects
 * them. The tests of the `Search` fixture run no steps and query the search directly.
 */
#include <gtest/gtest.h>

#include "combat/motion/node_movement_system.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/combat_sheets.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/nodes/node_utils.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "teams/character_utils.h"
#include "testing/allocation_counter.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using enum NodePointType;
using enum NodeLinkType;

/// Two endpoints with a point between, and cover at the second.
void BuildStreet(TestWorld& world) {
  // The tests expect a first walker to take "crouch", although "stand" is linked first. This holds
  // even from (12, 0, -1), where "stand" is nearer with a squared distance of 5 against 13, so
  // neither link order nor nearness decides.
  world.SetNetwork({{"A", Endpoint, {0, 0, 0}},
                    {"P", PassThrough, {5, 0, 0}},
                    {"B", Endpoint, {10, 0, 0}},
                    {"crouch", CoverCrouching, {10, 0, 2}, 90},
                    {"stand", CoverStanding, {10, 0, -2}}},
                   {{"A", Forward, "P"},
                    {"P", Forward, "B"},
                    {"B", Back, "A"},
                    {"B", Spot, "stand"},
                    {"B", Spot, "crouch"}});
}

// Wraps an entity without owning it: when a `Walker` goes out of scope, its entity stays in the
// world.
struct Walker {
  explicit Walker(TestWorld& world, const Vector3& position = {})
      : Body(world.AddWalker(position)) {
    // The step lets the entity find its first endpoint, as tests read the current node right after
    // construction.
    world.Step();
  }

  // Must stay the first member, since the two below are initialized from it in order of
  // declaration.
  Entity& Body;
  NodeMovementComponent& Nodes = *Body.Get<NodeMovementComponent>();
  MovementSimComponent& Movement = *Body.Get<MovementSimComponent>();

  bool Order(NodeLinkType direction) {
    return NodeMovementSystem::OrderNodeMoveTo(
        Body, {.Direction = direction, .StartNode = Nodes.GetCurrentNode()});
  }
  /// Turns around as a player can in the middle of a link.
  bool TurnAround() {
    NodeLink* link = Nodes.GetCurrentLink();
    return NodeMovementSystem::OrderNodeMoveTo(
        Body, {.Direction = link->Type, .IsReversed = true, .StartLink = link});
  }
  const Vector3& GetPosition() const {
    return Body.Get<LocationSimComponent>()->GetGroundPosition();
  }
  // Lists names in the order of the enum, each followed by a space, so expected strings end in a
  // space too.
  std::string GetDirections() const {
    std::string directions;
    for (const NodeLinkType direction : EnumTable<NodeLinkType>::GetValues()) {
      if (!Nodes.IsDirectionAvailable(direction)) continue;
      directions += EnumTable<NodeLinkType>::GetName(direction) + " ";
    }
    return directions;
  }
};

TEST(NodeMovement, FollowsLinksToCoverAndBack) {
  TestWorld world;
  BuildStreet(world);
  Walker walker(world);
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("A"));
  EXPECT_EQ(walker.GetDirections(), "Forward ");

  EventLog endpoints(EventId::NodeEndpointReached);
  EventLog destinations(EventId::NodeDestinationReached);
  EXPECT_TRUE(walker.Order(Forward));
  // The spot is chosen and claimed with the order itself, before the walker has moved, so others
  // find it taken during the whole walk.
  EXPECT_EQ(walker.Nodes.GetNodeDestinationSpot(), &world.GetNode("crouch"));
  EXPECT_EQ(world.GetNode("crouch").GetClaimingEntity(), &walker.Body);
  // The directions are already those of the destination B, though `Spot` is offered only after the
  // arrival.
  EXPECT_EQ(walker.GetDirections(), "Back ");
  world.Step(21);
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("P"));
  EXPECT_EQ(endpoints.GetCount(), 0);
  EXPECT_EQ(destinations.GetCount(), 1);
  world.Step(30);
  EXPECT_EQ(walker.GetPosition(), world.GetNode("crouch").Position);
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("B"));
  EXPECT_EQ(endpoints.GetCount(), 1);
  EXPECT_EQ(destinations.GetCount(), 2);
  EXPECT_EQ(walker.GetDirections(), "Back Spot ");

  EXPECT_TRUE(walker.Order(Back));
  EXPECT_EQ(world.GetNode("crouch").GetClaimingEntity(), nullptr);
}

TEST(NodeMovement, HaltsBeforeTurningAroundOnALink) {
  TestWorld world;
  BuildStreet(world);
  Walker walker(world);
  EXPECT_TRUE(walker.Order(Forward));
  world.Step(30);
  // The walker is between P and B, so the way back leads over P.
  EXPECT_TRUE(walker.TurnAround());
  EXPECT_FLOAT_EQ(walker.Movement.GetHaltTimer(), 721.5F);
  // On the way back the walk counts as coming from B, and the directions are those of the new
  // destination A.
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("B"));
  EXPECT_EQ(walker.GetDirections(), "Forward ");
  // 15 steps cover the halt, 10 the way back to P, which the walker passed about 9 steps ago, and
  // 21 the link between P and A.
  world.Step(15 + 10 + 21);
  EXPECT_EQ(walker.GetPosition(), Vector3());
  EXPECT_EQ(walker.Nodes.GetCurrentLink(), nullptr);
}

TEST(NodeMovement, CanBeReversedBeforeTheCharacterLeavesTheNode) {
  TestWorld world;
  BuildStreet(world);
  Walker walker(world);
  EXPECT_TRUE(walker.Order(Forward));
  EXPECT_TRUE(walker.TurnAround());
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("A"));
  EXPECT_EQ(walker.GetDirections(), "Forward ");
  // Turning around right after a point: the point counts as passed on the way back.
  EXPECT_TRUE(walker.Order(Forward));
  while (walker.Nodes.GetLinkIndex() == 0) world.Step();
  EXPECT_TRUE(walker.TurnAround());
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("P"));
  // The walker is just past P, so the 10 steps of the previous test drop out; the halt and the
  // link to A remain.
  world.Step(15 + 21);
  EXPECT_EQ(walker.Nodes.GetCurrentNode(), &world.GetNode("A"));
}

TEST(NodeMovement, RefusedOrdersChangeNothing) {
  TestWorld world;
  // Forward runs in a circle between P and Q, Left returns to A by way of Q, and Back needs the
  // tag "key" on its second link, so no direction leads the walker to another endpoint.
  world.SetNetwork({{"A", Endpoint, {0, 0, 0}},
                    {"P", PassThrough, {5, 0, 0}},
                    {"Q", PassThrough, {5, 0, 5}},
                    {"guarded", PassThrough, {-5, 0, 0}},
                    {"B", Endpoint, {-10, 0, 0}}},
                   {{"A", Forward, "P"},
                    {"P", Forward, "Q"},
                    {"Q", Forward, "P"},
                    {"A", Left, "Q"},
                    {"Q", Left, "A"},
                    {"A", Back, "guarded"},
                    {"guarded", Back, "B", {"key"}}});
  Walker walker(world);
  TestWorld::AddRow("gun", {{WeaponsColumnId::Cooldown, 1.0F}});
  auto& weapon = walker.Body.Attach<WeaponSimComponent>();
  weapon.ChangeWeapon("gun");
  // An attack is under way during the refused orders, which shows whether one of them interrupts
  // it.
  weapon.OnTriggerWeapon();
  struct Case {
    // Null where the refusal must not be reported, as for the two orders with direction `Ai`.
    NodeOrder Order;
    const char* Error;
  };
  NodePoint* start = &world.GetNode("A");
  const Case cases[] = {
      {{.Direction = Forward},
       "Missing critical node movement parameters - direction: Forward nodeInit:True"},
      {{.Direction = Right, .StartNode = start},
       "No valid start link assignment for node movement - direction: Right startNode: A "
       "nodeInit:True"},
      // Paths in circles, back to the start, and through a link that the walker may not use.
      {{.Direction = Forward, .StartNode = start},
       "Connection is incomplete - direction: Forward startNode: A nodeInit:True"},
      {{.Direction = Left, .StartNode = start},
       "Connection is incomplete - direction: Left startNode: A nodeInit:True"},
      {{.Direction = Back, .StartNode = start},
       "Connection is incomplete - direction: Back startNode: A nodeInit:True"},
      {{.Direction = Ai, .StartNode = start, .TargetNode = &world.GetNode("B")}, nullptr},
      {{.Direction = Ai}, nullptr},
  };
  for (const Case& test : cases) {
    const size_t errors = world.GetErrors().size();
    EXPECT_FALSE(NodeMovementSystem::OrderNodeMoveTo(walker.Body, test.Order, true));
    if (test.Error) {
      EXPECT_NE(world.GetErrors().back().find(test.Error), std::string::npos) << test.Error;
    }
    EXPECT_EQ(world.GetErrors().size(), errors + (test.Error ? 1 : 0));
    EXPECT_EQ(walker.Nodes.GetVersion(), 0);
    EXPECT_EQ(walker.Nodes.GetCurrentLink(), nullptr);
    EXPECT_EQ(walker.Nodes.GetNodeDestination(), start);
  }
  EXPECT_TRUE(walker.Body.Get<WeaponSimComponent>()->IsAttacking());

  walker.Body.Attach<TagSimComponent>().AddTag("key");
  walker.Nodes.HookToDisable();
  // With the tag the way to B is open, so only the hook prevents the walk. Unlike the refusals
  // above, this one ends the attack.
  EXPECT_FALSE(walker.Order(Back));
  EXPECT_FALSE(walker.Body.Get<WeaponSimComponent>()->IsAttacking());
  walker.Nodes.UnhookToEnable();
  EXPECT_TRUE(walker.Order(Back));
}

TEST(NodeMovement, NewCharactersGoToTheNearestEndpointAndThenRestoreTheirRotation) {
  TestWorld world;
  BuildStreet(world);
  Walker walker(world, {12, 0, -1});
  const auto& rotation = *walker.Body.Get<RotationSimComponent>();
  EXPECT_EQ(walker.Nodes.GetNodeDestinationSpot(), &world.GetNode("crouch"));
  world.Step(5);
  EXPECT_NE(rotation.GetDestinationFacingDir(), Vector3::Forward());
  world.Step(50);
  EXPECT_EQ(walker.GetPosition(), world.GetNode("crouch").Position);
  EXPECT_EQ(rotation.GetCurrentFacingDir(), Vector3::Forward());

  // The second character gets the remaining spot, the third none.
  EXPECT_EQ(Walker(world, {12, 0, 0}).Nodes.GetNodeDestinationSpot(), &world.GetNode("stand"));
  // The temporary `Walker` above is gone, but its entity still holds "stand". The third character
  // therefore goes to B without a spot.
  Walker third(world, {12, 0, 0});
  EXPECT_EQ(third.Nodes.GetNodeDestinationSpot(), nullptr);
  EXPECT_EQ(third.Nodes.GetNodeDestination(), &world.GetNode("B"));

  // A correction by a peer moves the claim too.
  NodeMovementSystem::UpdatePathWithDifferentSpot(third.Body, &world.GetNode("stand"));
  EXPECT_EQ(world.GetNode("stand").GetClaimingEntity(), &third.Body);
  Service::GetAssetManager().DestroyEntity(third.Body);
  EXPECT_EQ(world.GetNode("stand").GetClaimingEntity(), nullptr);
}

TEST(NodeMovement, WaitsForAMapAndReportsAMapWithoutEndpoints) {
  TestWorld world;
  GameService::GetSim().Map.Reset();
  Walker walker(world);
  EXPECT_FALSE(walker.Nodes.FindAndSetPath(EndpointWish()));
  walker.Nodes.AssignTargetNode(nullptr);
  // The cast picks the overload for points, since a plain nullptr would fit both.
  EXPECT_EQ(NodeUtils::GetIndexFor(static_cast<NodePoint*>(nullptr)), NodeUtils::NO_MAP);
  EXPECT_EQ(NodeUtils::GetCorrespondingLinkInfo(0), nullptr);
  EXPECT_TRUE(world.GetErrors().empty());

  world.SetNetwork({{"P", PassThrough, {}}}, {});
  world.Step(10);
  // Ten steps give two errors in all, so the report isn't repeated on every step.
  EXPECT_EQ(world.GetErrors().size(), 2U);
  EXPECT_EQ(walker.Nodes.GetNodeNetwork(), nullptr);
  // The only point has index 0, so null gets 1, and converting 1 back gives null again.
  EXPECT_EQ(NodeUtils::GetIndexFor(static_cast<NodePoint*>(nullptr)), 1U);
  EXPECT_EQ(NodeUtils::GetCorrespondingNodeInfo(0), &world.GetNode("P"));
  EXPECT_EQ(NodeUtils::GetCorrespondingNodeInfo(1), nullptr);
}

TEST(NodeMovement, SendsAnEventWhenALinkIsDisabled) {
  TestWorld world;
  BuildStreet(world);
  Walker walker(world);
  EventLog changes(EventId::MovementDirectionsUpdated);
  NodeLink& link = *world.GetNode("A").OutgoingLinks[0];
  link.SetEnabled(true);
  // The link was enabled already, so setting the same value sends nothing.
  EXPECT_EQ(changes.GetCount(), 0);
  link.SetEnabled(false);
  EXPECT_EQ(changes.GetCount(), 1);
  EXPECT_EQ(walker.GetDirections(), "");
}

TEST(NodeMovement, ASwappedInPartnerContinuesToTheSameSpot) {
  TestWorld world;
  BuildStreet(world);
  Walker old_one(world);
  Walker new_one(world);
  EXPECT_TRUE(old_one.Order(Forward));
  NodePoint& spot = world.GetNode("crouch");

  // The partner takes over the path, and the event is sent, before the old entity is destroyed:
  // destroying an entity frees the spot that it still claims.
  new_one.Nodes.SyncWith(old_one.Nodes);
  SendSimEvent(EventId::CharacterSwapped,
               CharacterSwapEventInfo(&old_one.Body, &new_one.Body, false));
  Service::GetAssetManager().DestroyEntity(old_one.Body);
  EXPECT_EQ(new_one.Nodes.GetNodeDestinationSpot(), &spot);
  // This only tells that someone holds the claim. That it is the new entity shows at the end,
  // where clearing its spot frees the claim.
  EXPECT_NE(spot.GetClaimingEntity(), nullptr);

  NodeMovementSystem::MoveUsingLinkPath(new_one.Body, 0);
  world.Step(60);
  EXPECT_EQ(new_one.GetPosition(), spot.Position);
  new_one.Nodes.SetSpot(nullptr);
  EXPECT_EQ(spot.GetClaimingEntity(), nullptr);
}

// Both tests below rely on a walk from A to B sending each of these events for the walker. With an
// event that isn't sent, the walker would stay intact and the tests would fail.
constexpr EventId kEventsOfAWalk[] = {
    EventId::MovementDestinationReached, EventId::NodeEndpointReached,
    EventId::NodeDestinationReached,     EventId::MovementDirectionsUpdated,
    EventId::NodeMovementOrderIssued,    EventId::CharacterMoved};

TEST(NodeMovement, SurvivesObserversThatDestroyTheWalker) {
  for (const EventId id : kEventsOfAWalk) {
    SCOPED_TRACE(EnumTable<EventId>::GetName(id));
    TestWorld world;
    BuildStreet(world);
    Walker walker(world);
    // Created after the walker's first step, so that events from its setup are neither counted nor
    // acted on.
    EventLog log(id);
    log.OnSent = [](Entity& entity) {
      if (!entity.IsInPool()) Service::GetAssetManager().DestroyEntity(entity);
    };
    EXPECT_TRUE(walker.Order(Forward));
    world.Step(60);
    EXPECT_TRUE(walker.Body.IsInPool());
    // The next entity gets the components in their initial state.
    log.OnSent = {};
    // The log still listens, so without clearing the handler this walker would be destroyed at its
    // first such event.
    Walker next(world);
    EXPECT_EQ(next.Nodes.GetVersion(), 0);
    EXPECT_EQ(next.GetPosition(), Vector3());
  }
}

/// Detaches components as a battle does with a removed character, whose entity exists until the
/// battle ends.
TEST(NodeMovement, SurvivesObserversThatDetachTheWalkersComponents) {
  for (const EventId id : kEventsOfAWalk) {
    SCOPED_TRACE(EnumTable<EventId>::GetName(id));
    TestWorld world;
    BuildStreet(world);
    Walker walker(world);
    EventLog log(id);
    log.OnSent = [](Entity& entity) {
      CharacterUtils::DeactivateCharacter(entity);
      entity.DetachAll();
    };
    EXPECT_TRUE(walker.Order(Forward));
    world.Step(60);
    // The event must not come a second time once the components are detached.
    EXPECT_EQ(log.GetCount(), 1);
    EXPECT_TRUE(world.GetErrors().empty());
  }
}

/// Endpoints around a hub. One of the links requires a tag.
class Search : public testing::Test {
 protected:
  // The costs match the lengths of the links: "near" is 3 away directly but 5 + 4 = 9 over "long".
  // "open" has no cover, "behind" lies past "near", and "secret" needs a tag, so each of them is
  // left out by a different rule.
  Search() {
    world_.SetNetwork({{"hub", Endpoint, {0, 0, 0}},
                       {"long", PassThrough, {3, 0, 4}},
                       {"near", Endpoint, {3, 0, 0}},
                       {"far", Endpoint, {-8, 0, 0}},
                       {"open", Endpoint, {0, 0, 1}},
                       {"behind", Endpoint, {6, 0, 0}},
                       {"secret", Endpoint, {0, 0, -2}},
                       {"near spot", CoverCrouching, {3, 0, 0}},
                       {"far spot", CoverStanding, {-8, 0, 0}},
                       {"secret spot", CoverStanding, {0, 0, -2}}},
                      {{"hub", Left, "long"},
                       {"long", Left, "near"},
                       {"hub", Forward, "near"},
                       {"hub", Back, "far"},
                       {"hub", Right, "open"},
                       {"near", Forward, "behind"},
                       {"hub", Left, "secret", {"key"}},
                       {"near", Spot, "near spot"},
                       {"far", Spot, "far spot"},
                       {"secret", Spot, "secret spot"}});
  }

  NodeSearch& GetSearch() { return GameService::GetSim().Map->GetNodeNetworkManager().GetSearch(); }
  std::string Select(NodeOption option, bool is_strict, bool is_random = false) {
    const auto* state = GetSearch().SelectBestNeighboringEndpoint(
        walker_, world_.GetNode("hub"), {option, target_, is_strict, is_random});
    return state ? state->CurrentNode->Id : "";
  }

  TestWorld world_;
  // Declared after `world_`, which must exist to create it. Both are initialized before the
  // constructor's body sets the network.
  Entity& walker_ = world_.AddWalker({});
  const Entity* target_ = nullptr;
};

TEST_F(Search, ListsNeighbouringEndpointsByDistance) {
  std::string found;
  for (const auto* state :
       GetSearch().FindNeighboringEndpoints(walker_, world_.GetNode("hub"), /*needs_spot=*/false)) {
    found += state->CurrentNode->Id + ":" + std::to_string(static_cast<int>(state->Cost)) + " ";
  }
  // The detour over "long" reaches "near" at 9 when its path of 3 is already final, so it is
  // ignored.
  EXPECT_EQ(found, "open:1 near:3 far:8 ");
  EXPECT_TRUE(GetSearch()
                  .FindNeighboringEndpoints(walker_, world_.GetNode("behind"), /*needs_spot=*/false)
                  .empty());
  const auto* state =
      GetSearch().SelectMatchingEndpoint(walker_, world_.GetNode("hub"), world_.GetNode("near"));
  EXPECT_EQ(state->LinkTaken->Type, Forward);
}

TEST_F(Search, PrefersEndpointsThatSatisfyTheWish) {
  EXPECT_EQ(Select(NodeOption::Any, true), "near");
  EXPECT_EQ(Select(NodeOption::NodeFurtherFromTarget, true), "");
  // Without a target no endpoint satisfies this option, so a wish that isn't strict falls back to
  // the nearest.
  EXPECT_EQ(Select(NodeOption::NodeFurtherFromTarget, false), "near");
  target_ = &world_.AddBody({10, 0, 0});
  // The squared distance to the target is 49 from "near", 324 from "far" and 100 from the walker,
  // so one is closer and the other further.
  EXPECT_EQ(Select(NodeOption::NodeCloserToTarget, true), "near");
  EXPECT_EQ(Select(NodeOption::NodeFurtherFromTarget, true), "far");
  std::set<std::string> random;
  for (int i = 0; i < 100; i++) random.insert(Select(NodeOption::Any, true, true));
  EXPECT_EQ(random, std::set<std::string>({"near", "far"}));
}

TEST_F(Search, CountsOnlyTheCoverOfOthersAsTaken) {
  NodePoint& spot = world_.GetNode("near spot");
  spot.SetClaim(&world_.AddBody({}));
  EXPECT_EQ(Select(NodeOption::Any, true), "far");
  // Setting the spot moves the claim to the walker, whose own claim doesn't keep it from choosing
  // "near".
  walker_.Get<NodeMovementComponent>()->SetSpot(&spot);
  EXPECT_EQ(Select(NodeOption::Any, true), "near");
}

TEST(Nodes, NeedNoMemoryAllocationsAfterTheFirstUse) {
  TestWorld world;
  BuildStreet(world);
  Walker walker(world);
  const auto walk_around = [&] {
    EXPECT_TRUE(walker.Order(Forward));
    world.Step(60);
    EXPECT_TRUE(NodeMovementSystem::OrderNodeMoveTo(
        walker.Body,
        {.Direction = Ai, .StartNode = &world.GetNode("B"), .TargetNode = &world.GetNode("A")}));
    world.Step(60);
  };
  walk_around();
  walk_around();
  // Two rounds let buffers grow to the size they need before counting begins; the third must get
  // by with them.
  const AllocationCounter allocations;
  walk_around();
  EXPECT_EQ(allocations.GetCount(), 0);
}

}  // namespace
}  // namespace Vantor
