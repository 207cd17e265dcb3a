// Nodes that spawn and remove characters and objects, and those that control squads.

#include <deque>

#include "combat/entity_utils.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/tag_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/spawn_manager.h"
#include "match/running_battle.h"
#include "network/replication/network_utils.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "presentation/map/map_loader.h"
#include "script/nodes/missions/mission_nodes.h"
#include "script/nodes/node_kit.h"
#include "teams/player_manager_component.h"
#include "teams/squad_manager_component.h"

namespace Vantor {
namespace {

// Throws instead of returning null, so callers can use the result without a check.
const SpawnManager& GetSpawnManager() {
  if (!GameService::Get().SpawnManager) throw InvalidOperationException("There is no battle");
  return *GameService::Get().SpawnManager;
}

/// Continues when the entity exists: at once in the authoritative simulation, while a client waits
/// for the replica of the entity that the server has spawned.
class SpawnBaseNode : public ScriptNode {
 protected:
  /// Identifies this node, with the same text in all simulations.
  std::string GetSpawnerId() const {
    // The net id separates entities that run the same script, and the node's id separates nodes
    // within it. Script "wave" on an entity with net id 7 and a node with id 3 give "wave:7:3".
    // OnArrival compares this text with the one stored in a replica, so both sides must build it
    // alike.
    return Format("{0}:{1}:{2}", GetScript().GetName(),
                  NetworkUtils::GetNetId(GetScript().GetEntity()).Value, GetId());
  }

  /// `spawned`: null if this simulation has not created the entity itself.
  void Resolve(Entity* spawned, Flow flow) {
    // The flow is stored because it may continue only later, from OnArrival.
    flow_ = flow;
    entity_.Value = spawned;
    if (!spawned) {
      // A replica can arrive before or after the trigger. If one is already queued, the flow takes
      // the oldest and continues at once; otherwise it is counted as waiting. Two early triggers
      // make the count 2, and two arrivals then fire Out once each. In the authoritative
      // simulation nothing listens for arrivals, so a null entity there, for instance from an
      // empty id, ends the flow.
      if (arrived_.empty()) return static_cast<void>(waiting_++);
      entity_.Value = arrived_.front().Get();
      arrived_.pop_front();
    }
    GoOn();
  }

  // Continues at once, for cases in which no entity will come. It skips OnEntityReady and leaves
  // the Entity output as it was.
  void GoOnWithout(Flow flow) { out_.Call(flow); }

  /// Called with the spawned entity before the flow continues; null if it was already destroyed.
  virtual void OnEntityReady(Entity* entity) { static_cast<void>(entity); }

 private:
  virtual void Trigger(Flow flow) = 0;

  void OnGraphStarted() override {
    // A client that is itself authoritative creates its entities directly. If it listened as well,
    // they would also be queued as arrivals, and a later trigger without an entity would pick up
    // an old one.
    if (Service::GetSim().IsClient() && !NetworkUtils::IsAuthoritativeSim()) {
      arrivals_.Start(EventId::EntityReady);
    }
  }
  void OnGraphStopped() override { arrivals_.Stop(); }

  // The event reports entities of all origins, so only characters and dynamic objects whose
  // spawner id names this node are taken.
  void OnArrival(Object* cookie) {
    auto* entity = dynamic_cast<Entity*>(cookie);
    const auto* character = ComponentOf<CharacterComponent>(entity);
    const auto* object = ComponentOf<DynamicObjectComponent>(entity);
    if (!character && !object) return;
    // At least one of the two components exists at this point, so the branch that is chosen has
    // one to read.
    if ((character ? character->SpawnerUid : object->SpawnerUid) != GetSpawnerId()) return;
    // Nobody waits yet, so the entity is queued for the next trigger. Together with the check in
    // Resolve this keeps a rule: there are never waiting flows and queued entities at the same
    // time.
    if (waiting_ == 0) return static_cast<void>(arrived_.emplace_back(entity));
    waiting_--;
    entity_.Value = entity;
    GoOn();
  }

  // OnEntityReady runs before Out fires, so the changes a subclass makes to the entity, such as
  // the squad's role, are in place for the nodes that follow.
  void GoOn() {
    OnEntityReady(entity_.Value.Get());
    out_.Call(flow_);
  }

  // Trigger is virtual, so this one port calls the override of the concrete node.
  ScriptInput<&SpawnBaseNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput out_{this, "Out"};
  StoredOutput<Entity*> entity_{this, "Entity"};
  EventListener<&SpawnBaseNode::OnArrival> arrivals_{this};
  Flow flow_;
  // The number of triggered flows that still lack their entity.
  int waiting_ = 0;
  // Entities that came before their trigger, oldest first. They are kept as handles because one
  // may be destroyed before a flow takes it.
  std::deque<EntityHandle> arrived_;
};

// Fields that an initialiser leaves out stay at 1, the lowest value; the nodes rely on this when
// they set only a level or only rank and level.
struct Strength {
  int Rank = 1;
  int Level = 1;
  int Upgrades = 1;
};

class CharacterSpawnNode : public SpawnBaseNode {
 protected:
  // Returns null for an empty id without asking for the spawn manager, so this case doesn't throw
  // outside a battle. The angle turns the character around the vertical axis only.
  Entity* Spawn(std::string_view uid, const Strength& strength, std::string_view group_id) const {
    if (uid.empty()) return nullptr;
    return GetSpawnManager().SpawnCharacter(
        {.Uid = uid,
         .SpawnerUid = GetSpawnerId(),
         .Position = position_.GetValue(),
         .Rotation = Quaternion::FromAxis(angle_.GetValue(), Vector3::Up()),
         .Rank = strength.Rank,
         .Level = strength.Level,
         .Upgrades = strength.Upgrades,
         .GroupId = group_id});
  }

 private:
  ValueInput<Vector3> position_{this, "Position"};
  ValueInput<float> angle_{this, "Angle"};
};

/// Spawns the character that the input "Character Id" names.
class NamedCharacterSpawnNode : public CharacterSpawnNode {
 protected:
  static constexpr int NUM_PRELOAD = 12;

  // Throws outside a battle, so the rank and level derived from the mission are available only
  // during one.
  static const RunningBattle& GetBattle() {
    if (!GameService::Get().Battle) throw InvalidOperationException("There is no battle");
    return *GameService::Get().Battle;
  }

  /// In missions, the average rank of the player's team, so that the enemies keep up with it, but
  /// limited in hard ones. Otherwise 1.
  static int GetRankFromSelection() {
    constexpr int kHighestHardRank = 12;
    const RunningBattle& battle = GetBattle();
    if (battle.GetGameMode() != VantorGameMode::ArenaPvE) return 1;
    const PlayerSelections& selections = battle.GetSelectionInfo();
    // Only the first selection counts. This check also keeps the division below from dividing by
    // zero.
    if (selections.empty() || selections.front().Characters.empty()) return 1;
    int sum = 0;
    for (const auto& character : selections.front().Characters) sum += character->Rank;
    // The integer division rounds down: the ranks 5, 6 and 6 sum to 17 and give 5.
    const int rank = sum / static_cast<int>(selections.front().Characters.size());
    const bool is_hard =
        CampaignUtils::GetMissionDifficulty(battle.GetMissionUid()) == MissionDifficulty::Hard;
    // An average of 15 becomes 12 in a hard mission and stays 15 in others, while an average of 9
    // is the same in both.
    return is_hard ? std::min(rank, kHighestHardRank) : rank;
  }

  NameInput<SheetId::Characters> character_id_{this, "Character Id"};
  ValueInput<int32_t> level_{this, "Character Level"};

 private:
  virtual Strength GetStrength() const = 0;

  void Trigger(Flow flow) override {
    // The arguments are evaluated before Spawn looks at the id, so GetStrength runs even when the
    // id is empty.
    Resolve(Spawn(character_id_.GetValue().Get(), GetStrength(), group_id_.GetValue().Get()), flow);
  }

  // A missing id only causes a warning here; when the node is triggered, Spawn returns null for
  // it. Without a map loader nothing is registered.
  void Preload() override {
    const TextValue id = character_id_.GetValue();
    if (id.Get().empty()) {
      Debug::LogWarningFormat("[SpawnCharacterNode]: Missing character Id for {0}",
                              GetScript().GetName());
    } else if (const auto& loader = GameService::Get().MapLoader) {
      loader->RegisterCharacter(id.Get(), NUM_PRELOAD);
    }
  }

  NameInput<SheetId::GroupComponentData> group_id_{this, "Group Id"};
};

/// Without a level, the character gets the mission's level and `GetRankFromSelection`.
class SpawnCharacterNode final : public NamedCharacterSpawnNode {
  Strength GetStrength() const override {
    // A given level of 5 yields rank 1, level 5 and 1 upgrade: the team's rank is used only when
    // the level is left open.
    if (const int level = level_.GetValue(); level > 0) return {.Level = level};
    return {.Rank = GetRankFromSelection(),
            .Level = CampaignUtils::GetMissionLevel(GetBattle().GetMissionUid())};
  }
};

class SpawnCharacterFullNode final : public NamedCharacterSpawnNode {
  Strength GetStrength() const override {
    // A rank below 1 means that it is derived from the player's team, whereas a level or upgrades
    // below 1 are simply raised to 1.
    const int rank = rank_.GetValue();
    const int level = std::max(level_.GetValue(), 1);
    const int upgrades = std::max(upgrades_.GetValue(), 1);
    // Compared after both were raised to at least 1, so inputs left at 0 cause no warning. With
    // level 3 and 5 upgrades the node warns and spawns the character with 3 upgrades.
    if (upgrades > level) {
      Debug::LogWarningFormat(
          "[SpawnCharacterFullNode] Upgrades should never exceed level! uid:{0} upgrade:{1} "
          "level:{2}",
          character_id_.GetValue().Get(), upgrades, level);
    }
    return {rank < 1 ? GetRankFromSelection() : rank, level, std::min(upgrades, level)};
  }

  ValueInput<int32_t> rank_{this, "Character Rank"};
  ValueInput<int32_t> upgrades_{this, "Character Upgrades"};
};

class SpawnDynamicObjectNode final : public SpawnBaseNode {
  void Trigger(Flow flow) override {
    const TextValue id = object_id_.GetValue();
    if (id.Get().empty()) return Resolve(nullptr, flow);
    Entity* source = GetScript().GetEntity();
    const Vector3 position = position_.GetValue();
    // The script's own entity is passed as the source only if it takes part in the battle;
    // otherwise the object has no source.
    Resolve(GetSpawnManager().SpawnDynamicObject(
                id.Get(), GetSpawnerId(), position, rotation_.GetValue(),
                EntityUtils::IsBattleEntity(source) ? source : nullptr),
            flow);
  }

  void Preload() override {
    const TextValue id = object_id_.GetValue();
    if (id.Get().empty()) {
      Debug::LogWarningFormat("[SpawnDynamicObjectNode]: Missing dynamic object Id for {0}",
                              GetScript().GetName());
    } else if (const auto& loader = GameService::Get().MapLoader) {
      loader->RegisterDynamicObject(id.Get());
    }
  }

  NameInput<SheetId::DynamicObjects> object_id_{this, "Dynamic Object Id"};
  ValueInput<Vector3> position_{this, "Position"};
  ValueInput<Vector3> rotation_{this, "Rotation"};
  /// Never fires: a client waits for the server's entity instead.
  ScriptOutput fail_{this, "Fail (Client Sim)"};
};

/// Spawns the next member of a player's squad, with the squad's role, and the average rank and
/// level of the player's team.
class SpawnUsingSquadManagerNode final : public CharacterSpawnNode {
  // OnEntityReady clears exactly these tags. A role that is absent here would remain on the
  // character beside the squad's.
  static constexpr std::string_view ROLES[] = {"tagCommando", "tagGunslinger", "tagSentinel",
                                               "tagOperative", "tagEnforcer"};

  void Trigger(Flow flow) override {
    const int32_t number = player_number_.GetValue();
    SquadManagerComponent* squad = SquadManagerComponent::Find(number);
    // Resolve with a null entity would leave the flow waiting, so a player without a squad takes
    // the direct way out.
    if (!squad || !squad->HasCharacters()) return GoOnWithout(flow);
    // Relies on each player who has a squad manager having a player manager too.
    PlayerManagerComponent& player = *PlayerManagerComponent::Find(number);
    // Has to be read before the index moves on, or the first spawn would skip the first member.
    const std::string_view uid = squad->GetCharacterToSpawn();
    // Before the spawn, which may itself ask for the next member.
    squad->UpdateSpawnIndex();
    // Heroes of the levels 4 and 8 give level 6; the upgrades are not set and stay at 1. The
    // temporary group id lives until the whole call ends, so the view that Spawn receives stays
    // valid.
    Resolve(Spawn(uid, {player.GetAverageTeamRank(), player.GetAverageTeamLevel()},
                  std::string(Constants::GROUP_PREFIX) + player.GetPlayerTeam()),
            flow);
  }

  // Replaces the character's own role with the squad's. The entity is null when a replica was
  // destroyed before its flow could take it; the flow still continues after the error.
  void OnEntityReady(Entity* entity) override {
    if (!entity) {
      return Debug::LogErrorFormat(
          "[SpawnUsingSquadManagerNode] Spawned entity is null! Has mission ended: {0}",
          RunningBattle::HasMissionEnded());
    }
    auto& tags = entity->GetOrAttach<TagSimComponent>();
    // All roles go first, since adding the squad's tags alone would leave the character with two
    // roles if its own is a different one.
    for (const std::string_view role : ROLES) tags.ClearTag(role);
    // The squad is looked up again because on a client this can run long after the trigger. If it
    // is gone by then, the character is left without a role.
    if (const SquadManagerComponent* squad =
            SquadManagerComponent::Find(player_number_.GetValue())) {
      tags.AddTags(
          Service::GetContentDatabase().GetStringArray(squad->GetSquadUid(), SquadsColumnId::Tags));
    }
  }

  ValueInput<int32_t> player_number_{this, "Player Number"};
};

// An entity that is not a character is ignored without an error; the function below does the same
// for entities that are not dynamic objects.
void DespawnCharacter(Self self) {
  if (ComponentOf<CharacterComponent>(self.Entity)) {
    GetSpawnManager().DespawnCharacter(*self.Entity);
  }
}

void DespawnDynamicObject(Self self) {
  if (ComponentOf<DynamicObjectComponent>(self.Entity)) {
    GetSpawnManager().DespawnDynamicObject(*self.Entity);
  }
}

// Taking the method as a template argument yields a plain function for each one, which the node
// table can hold. A player number without a squad changes nothing.
template <void (SquadManagerComponent::*change)()>
void ChangeSquad(int32_t player_number) {
  if (SquadManagerComponent* squad = SquadManagerComponent::Find(player_number)) (squad->*change)();
}

// Both checks come before any change, so an empty id or a squad that isn't unlocked leaves the
// current selection as it is. The event follows the selection, so its receivers find the new squad
// already selected.
void SetArenaSquad(const NameOf<SheetId::Squads>& squad) {
  const std::string id(squad.Get());
  if (id.empty()) {
    return Debug::LogError(
        "[SetArenaSquadNode] - SetSquad(): Squad ID Input value cannot be null or empty.");
  }
  if (!PlayerMetaUtils::GetSquadDataIfUnlocked(id)) {
    return Debug::LogError("[SetArenaSquadNode] - SetSquad(): Player does not own squad: " + id);
  }
  PlayerMetaUtils::SelectSquad(id);
  SendClientEvent(EventId::ScriptSquadSelected, Boxed(id));
}

const NodeFunction kDespawns[] = {
    {"DespawnCharacterNode", {"Entity"}, DespawnCharacter},
    {"DespawnDynamicObjectNode", {"Entity"}, DespawnDynamicObject},
};

// UpdateSquadManagerNode calls the same method as SpawnUsingSquadManagerNode does for each spawn,
// so triggering it skips one member.
const NodeFunction kSquadActions[] = {
    {"ResetSquadManagerNode",
     {"Player Number"},
     ChangeSquad<&SquadManagerComponent::ResetSpawnIndex>},
    {"UpdateSquadManagerNode",
     {"Player Number"},
     ChangeSquad<&SquadManagerComponent::UpdateSpawnIndex>},
    NodeFunction("SetArenaSquadNode", {"Squad ID"}, SetArenaSquad).ClientOnly(),
};

}  // namespace

// Only the concrete nodes are registered; their base classes are abstract and can't be created.
// The entries of the two tables get their full names by filling {0}, the squad nodes under
// "Squads" and the others under "Spawn".
void AddSpawnNodes(NodeTypes& types) {
  types.Add<SpawnCharacterNode>("Vantor.Script.Nodes.Actions.Spawn.SpawnCharacterNode");
  types.Add<SpawnCharacterFullNode>("Vantor.Script.Nodes.Actions.Spawn.SpawnCharacterFullNode");
  types.Add<SpawnDynamicObjectNode>("Vantor.Script.Nodes.Actions.Spawn.SpawnDynamicObjectNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.Spawn.{0}", kDespawns);
  types.Add<SpawnUsingSquadManagerNode>(
      "Vantor.Script.Nodes.Actions.Squads.SpawnUsingSquadManagerNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.Squads.{0}", kSquadActions);
}

}  // namespace Vantor
