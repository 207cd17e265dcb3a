/*
 * Measures the cost of stepping many bodies, from bare components up to characters on a network of
 * nodes. StepEntities and StepStructs both call Move, so their ratio shows what the system and its
 * component lookups add to the same arithmetic. The two world benchmarks keep their bodies busy
 * through an event: a handler answers each arrival with an order to the next place, so the load
 * doesn't fade as the loop goes on.
 */
#include <vector>

#include "combat/motion/node_movement_system.h"
#include "compare.h"
#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr int kEntities = 10'000;

/// What a step does with the three components of a body.
void Move(MovementSimComponent& movement, LevitationSimComponent& levitation,
          GravitySimComponent& gravity) {
  const float height = levitation.StepSim(1, 0.05F) + gravity.StepSim(1, 0.05F);
  // Storing the sum in the component gives both results a use, so the compiler can't leave out the
  // calculation.
  movement.SetHaltTimer(movement.GetHaltTimer() + height);
}

class MoveSystem final : public SimSystem {
 public:
  MoveSystem() : SimSystem(SystemId::MovementSim) {}

 private:
  void OnSystemSimTime(uint32_t, Entity& entity) override {
    // Get() isn't checked for null, so an entity must have all three components before it is added
    // to this system, as in StepEntities.
    Move(*entity.Get<MovementSimComponent>(), *entity.Get<LevitationSimComponent>(),
         *entity.Get<GravitySimComponent>());
  }
};

void StepEntities(benchmark::State& state) {
  TestFramework framework;
  MoveSystem system;
  for (int i = 0; i < kEntities; i++) {
    Entity& entity = Service::GetAssetManager().CreateEntity();
    entity.Attach<MovementSimComponent>();
    entity.Attach<LevitationSimComponent>();
    entity.Attach<GravitySimComponent>();
    system.AddEntity(entity);
  }
  for ([[maybe_unused]] const auto _ : state) system.OnSimTime(50);
}

void StepStructs(benchmark::State& state) {
  struct Body {
    MovementSimComponent Movement;
    LevitationSimComponent Levitation;
    GravitySimComponent Gravity;
  };
  // The bodies lie side by side in one block, and a step reaches their components without any
  // lookup.
  std::vector<Body> bodies(kEntities);
  for ([[maybe_unused]] const auto _ : state) {
    for (Body& body : bodies) Move(body.Movement, body.Levitation, body.Gravity);
  }
}

/// Bodies that walk to and fro for ever.
void StepWalkers(benchmark::State& state) {
  TestWorld world;
  EventLog arrivals(EventId::MovementDestinationReached);
  // Set before the first body departs. The new target is the present place mirrored at the origin,
  // so a body from (-9.5, 0, 1) walks to (9.5, 0, -1) and then back.
  arrivals.OnSent = [](Entity& body) {
    auto& movement = *body.Get<MovementSimComponent>();
    const Vector3 here = body.Get<LocationSimComponent>()->GetGroundPosition();
    movement.StartMovingTo(here, here * -1);
  };
  for (int i = 0; i < 200; i++) {
    // A grid of 20 by 10 places. The offset of 9.5 keeps x from ever being 0, so a start and its
    // mirrored target always differ.
    const Vector3 start = {static_cast<float>(i % 20) - 9.5F, 0, static_cast<float>(i / 20) + 1};
    world.AddBody(start).Get<MovementSimComponent>()->StartMovingTo(start, start * -1);
  }
  for ([[maybe_unused]] const auto _ : state) {
    world.Step();
    // Emptied after each step, so that the log of arrivals doesn't grow with the number of runs.
    arrivals.Entities.clear();
  }
}

/// Characters that roam a grid of 250 endpoints, each with cover beside it.
void StepCharacters(benchmark::State& state) {
  using enum NodePointType;
  using enum NodeLinkType;
  constexpr int kWidth = 25;
  constexpr int kDepth = 10;
  // Sized once, because the c_str() pointers below lead into these strings and would dangle if the
  // vector grew. Endpoint i has its name at i, and its cover at i + 250.
  std::vector<std::string> ids(2 * kWidth * kDepth);
  std::vector<TestNode> nodes;
  std::vector<TestLink> links;
  for (int i = 0; i < kWidth * kDepth; i++) {
    const char* node = (ids[i] = std::to_string(i)).c_str();
    const char* spot = (ids[i + kWidth * kDepth] = "cover " + ids[i]).c_str();
    const Vector3 position = {static_cast<float>(i % kWidth) * 5, 0,
                              static_cast<float>(i / kWidth) * 5};
    nodes.push_back({node, Endpoint, position});
    nodes.push_back({spot, CoverCrouching, position + Vector3::Forward()});
    // Has to be the first link added from this node, since the arrival handler skips the first
    // one.
    links.push_back({node, Spot, spot});
    const auto connect = [&](int other, NodeLinkType there, NodeLinkType back) {
      links.push_back({node, there, ids[other].c_str()});
      links.push_back({ids[other].c_str(), back, node});
    };
    // Linking only to the left and to the back is enough, as connect() adds both directions. Node
    // 26 is joined to 25 and 1 here, and to 27 and 51 when their turn comes.
    if (i % kWidth > 0) connect(i - 1, Left, Right);
    if (i >= kWidth) connect(i - kWidth, Back, Forward);
  }
  TestWorld world;
  world.SetNetwork(nodes, links);
  EventLog arrivals(EventId::NodeEndpointReached);
  arrivals.OnSent = [](Entity& body) {
    const auto& walk = *body.Get<NodeMovementComponent>();
    NodePoint* here = walk.GetCurrentNode();
    // Skips the first link, which leads to the cover.
    const auto& ways = here->OutgoingLinks;
    // The grid gives an endpoint at least two neighbours, so the divisor is never 0. A corner has
    // 3 links: version 5 gives 1 + 5 % 2 = 2, its last one.
    const size_t way = 1 + static_cast<size_t>(walk.GetVersion()) % (ways.size() - 1);
    NodeMovementSystem::OrderNodeMoveTo(
        body, {.Direction = Ai, .StartNode = here, .TargetNode = &ways[way]->Destination});
  };
  // Endpoints and covers alternate in `nodes`, so the even indices place the walkers on the first
  // 200 of the 250 endpoints.
  for (int i = 0; i < 200; i++) world.AddWalker(nodes[i * 2].Position);
  for ([[maybe_unused]] const auto _ : state) {
    world.Step();
    arrivals.Entities.clear();
  }
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterEntitiesBenchmarks() {
  Compare("a system over 10,000 entities", Vantor::StepEntities, "an array of structs",
          Vantor::StepStructs);
  Limit("a step of 200 walking bodies", 100, Vantor::StepWalkers);
  Limit("a step of 200 characters on 500 nodes", 100, Vantor::StepCharacters);
}

}  // namespace Pellix
