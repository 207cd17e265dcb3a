#include "testing/test_world.h"

#include <map>

#include "combat/health_sim_component.h"
#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "entities/characters/character_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_systems.h"
#include "entities/movement/rotation_behaviors.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/rotation_systems.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/nodes/node_movement_system.h"
#include "entities/system_manager.h"
#include "loaders/sim_map.h"

namespace Vantor {
namespace {

void AddToSystems(Entity& entity, std::initializer_list<SystemId> ids) {
  for (const SystemId id : ids) {
    Service::GetSim().GetSimSystems().GetSimSystem(id)->AddEntity(entity);
  }
}

}  // namespace

TestWorld::TestWorld(bool in_server) : in_server_(in_server) {
  Service::EnterSim(in_server);
  systems_.push_back(std::make_unique<MovementSimSystem>());
  systems_.push_back(std::make_unique<NodeMovementSystem>());
  systems_.push_back(std::make_unique<RotationSimSystem>());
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
  AddToSystems(entity, {SystemId::MovementSim, SystemId::LevitationSim});
  return entity;
}

Entity& TestWorld::AddWalker(const Vector3& position, float speed) {
  Entity& entity = AddBody(position, speed);
  entity.Attach<CharacterComponent>().UsesCover = true;
  entity.Attach<CoverUserComponent>();
  entity.Attach<StanceSimComponent>();
  entity.Attach<NodeMovementComponent>();
  entity.Attach<RotationSimComponent>().Initialize(
      180, Vector3::Forward(), true, std::make_unique<HumanoidRotationSimBehavior>(true));
  entity.Attach<LookSimComponent>().Init(position, {}, Vector3::Up() * 1.5F);
  AddToSystems(entity, {SystemId::NodeMovement, SystemId::RotationSim});
  return entity;
}

void TestWorld::SetNetwork(std::span<const TestNode> nodes, std::span<const TestLink> links) {
  auto network = std::make_unique<NodeNetwork>("test");
  std::map<std::string_view, NodePoint*> points;
  for (const TestNode& node : nodes) {
    points[node.Id] = &network->AddPoint(node.Id, node.Type, node.Position, node.Facing);
  }
  for (const TestLink& link : links) {
    network->AddLink(link.Type, *points.at(link.Source), *points.at(link.Destination),
                     link.RestrictionTags, link.IsReversible);
  }
  std::vector<std::unique_ptr<NodeNetwork>> networks;
  networks.push_back(std::move(network));

  Sim& sim = Service::GetSim();
  if (!sim.GetMap()) sim.SetMap(std::make_unique<SimMap>());
  auto& manager = sim.GetMap()->GetNodeNetworkManager();
  manager.SetNetworks(std::move(networks));
  for (NodePoint* point : manager.GetNodePoints()) {
    manager.SetNodeEntity(*point, Service::GetAssetManager().CreateEntity());
  }
}

NodePoint& TestWorld::GetNode(std::string_view id) const {
  return *Service::GetSim().GetMap()->GetNodeNetworkManager().GetPoint(id);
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
