#include <vector>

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
  movement.SetHaltTimer(movement.GetHaltTimer() + height);
}

class MoveSystem final : public SimSystem {
 public:
  MoveSystem() : SimSystem(SystemId::MovementSim) {}

 private:
  void OnSystemSimTime(uint32_t, Entity& entity) override {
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
  std::vector<Body> bodies(kEntities);
  for ([[maybe_unused]] const auto _ : state) {
    for (Body& body : bodies) Move(body.Movement, body.Levitation, body.Gravity);
  }
}

/// Bodies that walk to and fro for ever.
void StepWalkers(benchmark::State& state) {
  TestWorld world;
  EventLog arrivals(EventId::MovementDestinationReached);
  arrivals.OnSent = [](Entity& body) {
    auto& movement = *body.Get<MovementSimComponent>();
    const Vector3 here = body.Get<LocationSimComponent>()->GetGroundPosition();
    movement.StartMovingTo(here, here * -1);
  };
  for (int i = 0; i < 200; i++) {
    const Vector3 start = {static_cast<float>(i % 20) - 9.5F, 0, static_cast<float>(i / 20) + 1};
    world.AddBody(start).Get<MovementSimComponent>()->StartMovingTo(start, start * -1);
  }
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
}

}  // namespace Pellix
