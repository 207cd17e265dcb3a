#include "testing/test_world.h"

#include <map>

#include "app/game_service.h"
#include "battle/battle_context.h"
#include "combat/buff_controller.h"
#include "combat/health_sim_component.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "core/time/timer_manager.h"
#include "entities/characters/character_component.h"
#include "entities/characters/cleanup.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_ref.h"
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
#include "entities/zones/interactables.h"
#include "loaders/script_sim_loader.h"
#include "loaders/sim_map.h"
#include "platform/shapes/colliders.h"
#include "script/script_sim_system.h"

namespace Vantor {
namespace {

void AddToSystems(Entity& entity, std::initializer_list<SystemId> ids) {
  for (const SystemId id : ids) {
    Service::GetSim().GetSimSystems().GetSimSystem(id)->AddEntity(entity);
  }
}

class TestBuffController final : public BuffController {
 public:
  explicit TestBuffController(std::vector<std::string>& calls) : calls_(calls) {}

  void ApplyBuffStack(InstanceId, Entity&, std::string_view buff_uid) override {
    calls_.push_back(Format("apply {0}", buff_uid));
  }
  void RemoveBuffStack(InstanceId, Entity&, std::string_view buff_uid) override {
    calls_.push_back(Format("remove {0}", buff_uid));
  }

 private:
  std::vector<std::string>& calls_;
};

}  // namespace

TestWorld::TestWorld(bool in_server) {
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  Service::EnterSim(in_server);
  GameSim& sim = GameService::GetSim();
  sim.ScriptLoader = std::make_unique<ScriptSimLoader>();
  sim.BuffController = std::make_unique<TestBuffController>(Calls);
  sim.BattleContext = std::make_unique<BattleContext>();
  sim.Map = std::make_unique<SimMap>();
  systems_.push_back(std::make_unique<MovementSimSystem>());
  systems_.push_back(std::make_unique<NodeMovementSystem>());
  systems_.push_back(std::make_unique<RotationSimSystem>());
  systems_.push_back(std::make_unique<GravitySimSystem>());
  systems_.push_back(std::make_unique<LevitationSimSystem>());
  systems_.push_back(std::make_unique<TriggerZoneSimSystem>());
  systems_.push_back(std::make_unique<InteractableSimSystem>());
  systems_.push_back(std::make_unique<CleanupSystem>());
  auto scripts = std::make_unique<ScriptSimSystem>();
  scripts->StartScripts();
  systems_.push_back(std::move(scripts));
  for (const auto& system : systems_) sim.GetSimSystems().AddSimSystem(*system);
}

TestWorld::~TestWorld() {
  for (const auto& system : systems_) Service::GetSim().GetSimSystems().RemoveSimSystem(*system);
  GameService::GetSim().Map.reset();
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

  GameSim& sim = GameService::GetSim();
  if (!sim.Map) sim.Map = std::make_unique<SimMap>();
  auto& manager = GetMap().GetNodeNetworkManager();
  manager.SetNetworks(std::move(networks));
  for (NodePoint* point : manager.GetNodePoints()) {
    manager.SetNodeEntity(*point, Service::GetAssetManager().CreateEntity());
  }
}

NodePoint& TestWorld::GetNode(std::string_view id) const {
  return *GetMap().GetNodeNetworkManager().GetPoint(id);
}

Entity& TestWorld::AddCharacter(const Vector3& position, float speed) {
  Entity& entity = AddBody(position, speed);
  entity.Attach<CharacterComponent>();
  entity.Attach<GroupComponent>();
  entity.Attach<CleanupComponent>();
  entity.Attach<InteractableSimComponent>();
  entity.Attach<TriggerZoneComponent>();
  AddToSystems(entity, {SystemId::Cleanup, SystemId::InteractableSim, SystemId::TriggerZoneSim});
  return entity;
}

void TestWorld::Destroy(Entity& entity) {
  for (const auto& system : systems_) system->RemoveEntity(entity);
  Service::GetAssetManager().DestroyEntity(entity);
}

void TestWorld::AddCollider(Entity& body, float radius) {
  const Ref<SceneObject>& object = body.Get<LocationSimComponent>()->GetSimObject();
  if (!object->Get<EntityRef>()) object->Add<EntityRef>(&body);
  object->Add<SphereCollider>()->SetRadius(radius);
}

void TestWorld::AddRow(std::string_view uid, Cells cells) {
  ContentDatabase& content = Service::GetContentDatabase();
  for (const auto& [column, cell] : cells) {
    const SheetSpec& sheet = content.GetSchema()[static_cast<size_t>(column.Sheet.Value)];
    const ColumnSpec& spec = sheet.Columns[static_cast<size_t>(column.Position)];
    const SheetSource source{
        .Name = std::string(sheet.Name),
        .Columns = {{"Uid"}, {std::string(spec.Name), spec.Type.Holds, spec.Type.IsList}},
        .Rows = {{std::string(uid), cell}}};
    if (!content.ApplyPatch(WriteSheetFile(std::span(&source, 1)))) {
      throw Exception(Format("The cell {0} of {1} does not fit its sheet", spec.Name, uid));
    }
  }
}

SimMap& TestWorld::GetMap() { return *GameService::GetSim().Map; }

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
