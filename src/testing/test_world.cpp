/*
 * Sets up a battle simulation without a running game and fills it with maps, node networks and
 * entities. The basic constructor enters the simulation, creates its managers and an empty map,
 * and starts the battle systems last; the constructor for a map builds on it, loading content,
 * then the map, then the heroes at its spawn points. The helpers that add entities attach
 * components first and then register the entity with the systems that use them. Everything works
 * on the current simulation, whose time moves only in `Step`. `EventLog` observes the events of
 * that simulation.
 */
#include "testing/test_world.h"

#include <map>

#include "combat/buffs/buff_controller.h"
#include "combat/combat_managers.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/motion/rotation_behaviors.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/schema/missions_sheets.h"
#include "core/time/sim_time_engine.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_ref.h"
#include "entities/map/sim_map.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "entities/zones/interactables.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/map_database.h"
#include "loaders/movement_node_sim_loader.h"
#include "loaders/projectile_sim_loader.h"
#include "match/battle_context.h"
#include "platform/shapes/colliders.h"
#include "presentation/map/map_loader_utils.h"
#include "presentation/timelines/action_factory.h"
#include "script/script_sim_loader.h"
#include "teams/character_utils.h"
#include "teams/cleanup.h"
#include "testing/sample_files.h"

namespace Vantor {
namespace {

// Gives each point of the current networks an entity of its own. The networks must therefore be in
// the map already, as they are when `LoadMap` and `SetNetwork` call this.
void AddNodeEntities() {
  for (NodePoint* point : NodeNetworkManager::GetCurrent()->GetNodePoints()) {
    MovementNodeSimLoader::SetUpMovementNode(Service::GetAssetManager().CreateEntity(), *point);
  }
}

}  // namespace

TestWorld::TestWorld(bool in_server) {
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  Service::EnterSim(in_server);
  GameSim& sim = GameService::GetSim();
  CreateCombatManagers();
  sim.ScriptLoader.Create();
  sim.TimelineManager.Create();
  sim.TimelineSimObserver.Create();
  sim.BuffController.Create();
  sim.BattleContext.Create();
  sim.ProjectileLoader.Create();
  sim.ProjectileProtectionController.Create();
  sim.DamageableController.Create();
  sim.Map.Create();
  systems_.emplace().StartScripts();
}

// The basic constructor has finished when this body begins, so an exception from here, such as for
// an unknown spawn point, still runs the destructor, which leaves the simulation.
TestWorld::TestWorld(std::string_view map_uid, std::initializer_list<TestHero> heroes,
                     bool in_server)
    : TestWorld(in_server) {
  LoadSampleContent();
  // Without a loader no scripts are requested.
  GameService::GetSim().ScriptLoader.Reset();
  // The map must come before the heroes, whose positions and rotations are those of its action
  // points.
  LoadMap(*ReadSampleMap(map_uid));
  for (const TestHero& hero : heroes) {
    const ActionPoint* start = GetMap().GetActionPointManager().Find(hero.SpawnPoint);
    if (!start) throw Exception(Format("The map has no spawn point {0}", hero.SpawnPoint));
    Entity& entity = *heroes_.emplace_back(&Service::GetAssetManager().CreateEntity());
    CharacterSimLoader::SetUpCharacter(entity, hero.Uid, start->GetPosition(),
                                       start->GetRotation());
    CharacterUtils::SetCharacterRankLevelUpgrades(entity, 1, 1, 1);
    CharacterSimLoader::FinishSetupCharacter(entity, true);
    NodeMovementSystem::AttachToNetwork(entity);
  }
  // Restored only after all heroes are complete, so that their setup ran without it but tests find
  // a loader.
  GameService::GetSim().ScriptLoader.Create();
}

std::unique_ptr<MapDatabase> TestWorld::ReadSampleMap(std::string_view uid) {
  const auto asset = Service::GetContentDatabase().GetString(uid, MapsColumnId::AssetName, "");
  return MapDatabase::Read(ReadSampleFile(ContentLoadingUtils::GetMapAssetPath(asset)));
}

void TestWorld::LoadMap(const MapDatabase& map) {
  // The old map goes before the new one is loaded, so the two never exist side by side in the
  // simulation.
  GameService::GetSim().Map.Reset();
  MapLoaderUtils::LoadAssetSimData(map);
  MapLoaderUtils::LoadSimMap(map, "");
  AddNodeEntities();
}

TestWorld::~TestWorld() {
  // The systems and the map must go while the simulation is still entered. Left to the implicit
  // destruction of members, the systems would end only after `LeaveSim`.
  systems_.reset();
  GameService::GetSim().Map.Reset();
  Service::LeaveSim();
}

Entity& TestWorld::AddBody(const Vector3& position, float speed) {
  Entity& entity = Service::GetAssetManager().CreateEntity();
  // One point of health is enough for the entity to count as living; a test that needs it to
  // survive damage must raise this.
  entity.Attach<CharacterHealthSimComponent>().SetCurrentHealth(1);
  entity.Attach<CharacterLimbSimComponent>();
  entity.Attach<LocationSimComponent>().MoveTo(position);
  entity.Attach<LevitationSimComponent>();
  auto& movement = entity.Attach<MovementSimComponent>();
  movement.SetBaseSpeed(speed);
  movement.StopMoving(position);
  // Registered only now that the location, movement and levitation components are attached.
  Service::GetSim().GetSimSystems().AddEntity({SystemId::MovementSim, SystemId::LevitationSim},
                                              entity);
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
  // `AddBody` has already registered the entity for movement and levitation, so only the systems
  // for the components added here follow.
  Service::GetSim().GetSimSystems().AddEntity({SystemId::NodeMovement, SystemId::RotationSim},
                                              entity);
  return entity;
}

void TestWorld::SetNetwork(std::span<const TestNode> nodes, std::span<const TestLink> links) {
  auto network = std::make_unique<NodeNetwork>("test");
  // Links name their ends by id, so this finds the points while the network is built. The keys
  // refer to the text of `nodes` without copying it.
  std::map<std::string_view, NodePoint*> points;
  for (const TestNode& node : nodes) {
    points[node.Id] = &network->AddPoint(node.Id, node.Type, node.Position, node.Facing);
  }
  for (const TestLink& link : links) {
    // `at` throws `std::out_of_range` if a link names an id that isn't among the nodes, so a
    // misspelt test fails here and the current map keeps its networks.
    network->AddLink(link.Type, *points.at(link.Source), *points.at(link.Destination),
                     link.RestrictionTags, link.IsReversible);
  }
  std::vector<std::unique_ptr<NodeNetwork>> networks;
  networks.push_back(std::move(network));

  GameSim& sim = GameService::GetSim();
  // `GetMap` dereferences the simulation's map, so one must exist even if the test has removed it.
  if (!sim.Map) sim.Map.Create();
  GetMap().GetNodeNetworkManager().SetNetworks(std::move(networks));
  AddNodeEntities();
}

NodePoint& TestWorld::GetNode(std::string_view id) const {
  // The id must be that of a point in the current networks, because the result is dereferenced at
  // once.
  return *GetMap().GetNodeNetworkManager().GetPoint(id);
}

Entity& TestWorld::AddCharacter(const Vector3& position, float speed) {
  Entity& entity = AddBody(position, speed);
  entity.Attach<CharacterComponent>();
  entity.Attach<GroupComponent>();
  entity.Attach<CleanupComponent>();
  entity.Attach<InteractableSimComponent>();
  entity.Attach<TriggerZoneComponent>();
  Service::GetSim().GetSimSystems().AddEntity(
      {SystemId::Cleanup, SystemId::InteractableSim, SystemId::TriggerZoneSim}, entity);
  return entity;
}

void TestWorld::Destroy(Entity& entity) {
  // This order matters: a system that still listed the entity would reach a destroyed object in
  // its next step.
  Service::GetSim().GetSimSystems().RemoveEntity(entity);
  Service::GetAssetManager().DestroyEntity(entity);
}

void TestWorld::AddCollider(Entity& body, float radius) {
  const Ref<SceneObject>& object = body.Get<LocationSimComponent>()->GetSimObject();
  // The reference leads from the scene object that a query finds back to the entity. A second
  // collider on the same body adds another sphere but shares the one reference.
  if (!object->Get<EntityRef>()) object->Add<EntityRef>(&body);
  object->Add<SphereCollider>()->SetRadius(radius);
}

void TestWorld::AddRow(std::string_view uid, Cells cells) {
  for (const auto& [column, cell] : cells) {
    // Each pair writes one cell straight into the current content, so a change is also there for
    // other code that reads that database.
    SetCell(Service::GetContentDatabase(), uid, column, cell);
  }
}

SimMap& TestWorld::GetMap() { return *GameService::GetSim().Map; }

void TestWorld::Step(int steps) {
  constexpr uint32_t kStep = 50;
  // The time always advances in steps of 50 ms: `Step(20)` makes 20 of them, one simulated second,
  // rather than a single long one. A count of 0 or less does nothing.
  for (; steps > 0; steps--) Service::GetSim().GetSimTime().Step(kStep);
}

// Keeps a reference to the event manager of the simulation that is current now. The destructor
// uses it again, so a log must be destroyed before its `TestWorld`; declaring it after the world
// ensures that.
EventLog::EventLog(EventId id) : events_(Service::GetSim().GetEventManager()), id_(id) {
  events_.RegisterObserver(this, id);
}

EventLog::~EventLog() { events_.UnregisterObserver(this, id_); }

EatResponse EventLog::OnEvent(int, Object* cookie) {
  // The cast gives null for an event without a cookie and for one whose cookie is another kind of
  // object. Both are still recorded, so `GetCount` counts every event received.
  auto* entity = dynamic_cast<Entity*>(cookie);
  Entities.push_back(entity);
  // The entity is already in the list when the callback runs, so `GetCount` includes the current
  // event there. The list holds plain pointers, which don't keep a destroyed entity alive.
  if (OnSent && entity) OnSent(*entity);
  // The log only watches: it reports the event as not eaten, so as not to claim it from other
  // observers.
  return EatResponse::NotEaten;
}

}  // namespace Vantor
