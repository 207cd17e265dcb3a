#include "testing/test_world.h"

#include "combat/health_sim_component.h"
#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_systems.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"

namespace Vantor {

TestWorld::TestWorld(bool in_server) : in_server_(in_server) {
  Service::EnterSim(in_server);
  systems_.push_back(std::make_unique<MovementSimSystem>());
  systems_.push_back(std::make_unique<GravitySimSystem>());
  systems_.push_back(std::make_unique<LevitationSimSystem>());
  for (const auto& system : systems_) Service::GetSim().GetSimSystems().AddSimSystem(*system);
}

TestWorld::~TestWorld() {
  for (const auto& system : systems_) Service::GetSim().GetSimSystems().RemoveSimSystem(*system);
  Service::LeaveSim();
}

Entity& TestWorld::AddBody(const Vector3& position, float speed) {
  Entity& entity = Service::GetAssetManager().CreateEntity();
  entity.Attach<HealthSimComponent>().SetCurrentHealth(1);
  entity.Attach<LocationSimComponent>().MoveTo(position);
  entity.Attach<LevitationSimComponent>();
  auto& movement = entity.Attach<MovementSimComponent>();
  movement.SetBaseSpeed(speed);
  movement.StopMoving(position);
  for (const SystemId id : {SystemId::MovementSim, SystemId::LevitationSim}) {
    Service::GetSim().GetSimSystems().GetSimSystem(id)->AddEntity(entity);
  }
  return entity;
}

void TestWorld::Step(int steps) {
  constexpr uint32_t kStep = 50;
  for (; steps > 0; steps--) {
    Service::GetSim().GetSimTimers().OnSimTime(kStep);
    Service::GetSim().GetSimSystems().OnSimTime(kStep);
  }
}

EventLog::EventLog(EventId id) : events_(Service::GetSim().GetEventManager()), id_(id) {
  events_.RegisterObserver(this, id);
}

EventLog::~EventLog() { events_.UnregisterObserver(this, id_); }

EatResponse EventLog::OnEvent(int, Object* cookie) {
  auto* entity = dynamic_cast<Entity*>(cookie);
  Entities.push_back(entity);
  if (OnSent && entity) OnSent(*entity);
  return EatResponse::NotEaten;
}

}  // namespace Vantor
