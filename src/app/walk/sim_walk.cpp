/*
 * Runs a few heroes over a map within one simulation, with no player. The constructor builds the
 * map, its nodes and objects; `Start` adds the heroes, starts the scripts and begins to listen to
 * the clock; from then on each step lets every hero `Think`. A hero rests at a node, may look out
 * for an enemy, and walks on. All chance comes from the simulation's own random numbers, so two
 * simulations with equal seeds agree as long as they draw in the same order.
 */
#include "app/walk/sim_walk.h"

#include "battle/battle_context.h"
#include "battle/character_utils.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/time/sim_time_engine.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_system.h"
#include "entities/zones/interactables.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/dynamic_object_sim_loader.h"
#include "loaders/map_loader_utils.h"
#include "loaders/movement_node_sim_loader.h"
#include "loaders/script_sim_loader.h"
#include "loaders/sim_map.h"

namespace Vantor {
namespace {

struct Entrant {
  std::string_view Hero, Groups, Point;
};
// The order matters: heroes are created in it, and `Think` draws an index into the resulting list.
// An entrant whose point is not on the map is left out.
constexpr Entrant kEntrants[] = {{"charRook", "group_a", "team_a_1"},
                                 {"charVesper", "group_a", "team_a_2"},
                                 {"charEmber", "group_b", "team_b_1"},
                                 {"charOsric", "group_b", "team_b_2"}};

int Draw(int low, int high_exclusive) {
  return Service::GetSim().GetSimRand().Range(low, high_exclusive);
}

}  // namespace

// Its simulation has to be the current one, as for `Start` and the destructor. `MapWalk` asks the
// script loader made here whether scripts are still loading.
SimWalk::SimWalk(const MapDatabase& map, std::string_view override_script_id) {
  GameService::GetSim().ScriptLoader.Create();
  GameService::GetSim().BattleContext.Create();
  MapLoaderUtils::LoadSimMap(map, override_script_id);
  SimMap& sim_map = *GameService::GetSim().Map;
  for (NodePoint* point : sim_map.GetNodeNetworkManager().GetNodePoints()) {
    MovementNodeSimLoader::SetUpMovementNode(CreateEntity(), *point);
  }
  SpawnObjects();
}

// To be called once the scripts are loaded. The heroes come first, so that scripts find them
// there, and the clock last, so that no hero thinks before all is set up.
void SimWalk::Start() {
  SimMap& sim_map = *GameService::GetSim().Map;
  for (const Entrant& entrant : kEntrants) {
    const ActionPoint* point = sim_map.GetActionPointManager().Find(entrant.Point);
    if (point) SpawnHero(entrant.Hero, entrant.Groups, *point);
  }
  systems_.StartScripts();
  Service::GetSim().GetSimTime().RegisterSimTimeObserver(this);
}

SimWalk::~SimWalk() {
  GameSim& sim = GameService::GetSim();
  sim.GetSimTime().UnregisterSimTimeObserver(this);
  for (const EntityHandle& entity : entities_) {
    if (entity) sim.ScriptLoader->TearDownScript(*entity.Get());
    // Asked a second time, since the end of its script may have taken the entity away.
    if (!entity) continue;
    BattleSimSystems::RemoveEntity(*entity.Get());
    Service::GetAssetManager().DestroyEntity(*entity.Get());
  }
}

// The reference is to the entity, not to its place in the list, so it stays good when the list
// grows.
Entity& SimWalk::CreateEntity() {
  return *entities_.emplace_back(&Service::GetAssetManager().CreateEntity()).Get();
}

void SimWalk::SpawnObjects() {
  DynamicObjectManager& manager = GameService::GetSim().Map->GetDynamicObjectManager();
  for (const DynamicObjectSpawnData& data : manager.TakeSpawnData()) {
    Entity& entity = CreateEntity();
    DynamicObjectSimLoader::SetUpDynamicObject(entity, data);
    objects_.emplace_back(&entity);
    // Between the two halves of the set-up: the manager knows the object before it is finished.
    manager.AddEntity(entity);
    DynamicObjectSimLoader::FinishSetupDynamicObject(entity);
  }
}

void SimWalk::SpawnHero(std::string_view uid, std::string_view groups, const ActionPoint& start) {
  Entity& hero = CreateEntity();
  heroes_.push_back({&hero});
  CharacterSimLoader::SetUpCharacter(hero, uid, start.GetPosition(), start.GetRotation());
  hero.GetOrAttach<GroupComponent>().Initialize(groups);
  CharacterUtils::SetCharacterRankLevelUpgrades(hero, 1, 1, 1);
  CharacterSimLoader::FinishSetupCharacter(hero, true);
  // Each simulation decides for itself here.
  NodeMovementSystem::AttachToNetwork(hero);
}

void SimWalk::OnSimTime(uint32_t dt) {
  for (Hero& hero : heroes_) {
    // A hero that has left the world keeps its place in the list with an empty handle.
    if (hero.Body) Think(hero, static_cast<int>(dt));
  }
}

// `RestTime` drives it: at zero or below, a hero that stands still has just arrived and gets a new
// rest of 1500 to 3499. With a rest of 1700 and steps of 50 it looks out after 14 steps, at 1000,
// and walks on 20 steps later, at 0. If the order to walk leads to no move, the next step counts
// as an arrival again.
void SimWalk::Think(Hero& hero, int dt) {
  constexpr int kLookTime = 1000;
  Entity& body = *hero.Body.Get();
  auto& stance = *body.Get<StanceSimComponent>();
  if (body.Get<MovementSimComponent>()->IsMoving()) return;

  auto& interactions = *body.Get<InteractableSimComponent>();
  const bool has_arrived = hero.RestTime <= 0;
  if (has_arrived) {
    hero.RestTime = kLookTime + Draw(500, 2500);
    interactions.StartInteraction();
  }
  // The rest does not run down while an interaction is active.
  if (interactions.GetCurrent() && interactions.GetCurrent()->IsActive()) return;

  hero.RestTime -= dt;
  if (hero.RestTime <= 0) {
    stance.CommandSwitchToIdle();
    WalkOn(body);
  } else if (hero.RestTime <= kLookTime && hero.RestTime + dt > kLookTime) {
    // True in just one step of a rest, the one that reaches or passes `kLookTime`. The draw may
    // also hit the hero itself or a friend, and then nothing happens.
    const Entity* other = heroes_[Draw(0, static_cast<int>(heroes_.size()))].Body.Get();
    if (other &&
        body.Get<GroupComponent>()->HasRelationshipTo(GroupRelationship::RelationshipEnemy, *other))
      LookOut(body, *other);
  }
}

// Turns the hero's look to the enemy in any case, but makes it ready only if the ray from eye to
// eye meets that very enemy first. Anything else in between leaves the stance as it is.
void SimWalk::LookOut(Entity& hero, const Entity& enemy) {
  const auto get_eye = [](const Entity& entity) {
    return entity.Get<LocationSimComponent>()->GetPosition() +
           entity.Get<LookSimComponent>()->GetEyeOffset();
  };
  auto& look = *hero.Get<LookSimComponent>();
  look.CommandLookAt(get_eye(enemy));
  const auto target = look.RaycastForTarget(get_eye(hero), get_eye(enemy) - get_eye(hero));
  if (target && target->Entity == &enemy) hero.Get<StanceSimComponent>()->CommandSwitchToReady();
}

void SimWalk::WalkOn(Entity& hero) {
  const auto& nodes = *hero.Get<NodeMovementComponent>();
  // As a player swipes, or else as the computer chooses.
  const auto swipe = static_cast<NodeLinkType>(
      Draw(static_cast<int>(NodeLinkType::Forward), static_cast<int>(NodeLinkType::Right) + 1));
  if (nodes.IsDirectionAvailable(swipe)) {
    NodeMovementSystem::OrderNodeMoveTo(hero,
                                        {.Direction = swipe, .StartNode = nodes.GetCurrentNode()});
  } else {
    // No link leads that way from the current node, so the system searches for a node itself.
    NodeMovementSystem::OrderSearchNodeMove(hero, NodeOption::Any, false, true);
  }
}

}  // namespace Vantor
