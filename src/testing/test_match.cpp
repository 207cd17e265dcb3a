/*
 * Runs a server and a client of the same match in one process, each with its own simulation and
 * battle, joined by a simulated line. The constructor loads both sides, starts the server, fills
 * its world and then starts the client, whose connection brings its heroes into play. Stepping
 * moves messages and both simulations forward in a fixed order. Server work is wrapped in
 * `OnServer` or a `SimScope`, since the services act on whichever simulation is current. `Compare`
 * then lists where the client's copies differ from the server's characters.
 */
#include "testing/test_match.h"

#include <cmath>

#include "battle/network/entity_network_manager.h"
#include "battle/state_text.h"
#include "combat/buffs/buff_info.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/game_schema.h"
#include "core/time/sim_time_engine.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/shared_map.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "game/payloads/mission_payloads.h"
#include "loaders/character_sim_loader.h"
#include "loaders/map_database.h"
#include "loaders/mission_loader.h"
#include "loaders/spawn_manager.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "network/behaviors/behavior_sets.h"
#include "network/replication/network_client.h"
#include "network/replication/network_component.h"
#include "network/replication/network_server.h"
#include "network/replication/network_utils.h"
#include "presentation/map/map_loader_utils.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {

/// Spawns the heroes of the client's player.
class TestMatch::Manager final : public EntityNetworkManager {
 public:
  explicit Manager(TestMatch& match) : match_(match) {
    SetNetworkMode(NetworkMode::Host);
    // The observers below have to be registered with the server's simulation, so it must be
    // current here.
    const SimScope in_server(true);
    events_.OnSim(EventId::NetworkInstantiateEntity, [this](const NetworkInstantiateEntityData& e) {
      // The behaviours must be attached before the spawn, as they are what the entity replicates
      // through.
      AddNetworkBehaviors(*e.Entity, e.NetworkSheet, e.Row);
      GetServer()->Spawn(*e.Entity);
    });
    events_.OnSim(EventId::CharacterSwapped, [this](const CharacterSwapEventInfo& swap) {
      // Only a hero with a connection hands it on. The enemy team has none, so its swaps change no
      // ownership.
      const auto& old = NetworkComponent::FindIdentity(swap.OldEntity)->ClientAuthorityOwner;
      if (old) GetServer()->ReplacePlayerForConnection(old, *swap.NewEntity);
    });
  }

  void OnServerAddPlayer(const Connection& conn, int) override {
    // Further players only watch.
    if (match_.heroes_.empty()) return;
    // Takes the list and leaves it empty, which makes the check above return for each later
    // connection.
    match_.SpawnTeam(std::exchange(match_.heroes_, {}), Constants::TEAM_A, conn);
  }

 private:
  TestMatch& match_;
  EventObservers events_;
};

// The frame counter starts at the line's seed, so different seeds can shift the frames in which
// `StepInFrames` wakes the server.
TestMatch::TestMatch(const TestMatchSetup& setup)
    : room_(setup.Line),
      heroes_(setup.Heroes),
      has_rules_(setup.HasRules),
      frame_(setup.Line.Seed) {
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  TestWorld::LoadSampleContent();
  TestScript::Provide("script_idle", "n: OnAwakeEventNode");
  manager_ = std::make_unique<Manager>(*this);
  const auto map = TestWorld::ReadSampleMap(setup.Map);
  MapLoaderUtils::LoadAssetSimData(*map);
  // The map is read once and its asset data loaded once, but each side builds its own simulation
  // from it.
  for (const bool is_server : {false, true}) LoadSide(is_server, *map);
  GameService::Get().Map->OnMapLoaded();
  Service::GetTrueSystems().AddTrueSystem(frames_);

  // The transport is a global setting. The server has to start while its own is set, before the
  // client's takes its place further down.
  NetworkTransport::SetNetTransport(room_.Join());
  manager_->StartServer();
  OnServer([&] {
    SpawnManager& spawner = *GameService::Get().SpawnManager;
    spawner.SpawnGlobalEntities();
    spawner.SpawnMovementNodes();
    spawner.SpawnDynamicObjects();
    MissionComponent::GetCurrent()->BattleTime = 1;
    if (has_rules_) EndWithScript();
  });
  // No connection owns the enemies, so they exist before the client joins.
  enemies_ = &SpawnTeam(setup.Enemies, Constants::TEAM_B, nullptr);
  // Each entry appears on both teams: two entries make four troops.
  for (const std::string& uid : setup.Troops) {
    for (const char team : {Constants::TEAM_A, Constants::TEAM_B}) SpawnTroop(uid, team);
  }
  NetworkTransport::SetNetTransport(room_.Join());
  manager_->StartClient();
}

TestMatch::~TestMatch() {
  // The network stops first, so that no message arrives for entities that are being destroyed.
  manager_->StopClient();
  manager_->StopServer();
  NetworkTransport::Shutdown();
  Service::GetTrueSystems().RemoveTrueSystem(frames_);
  for (const bool is_server : {true, false}) {
    // Each side has to be current while it is taken down, since the systems are looked up through
    // the current simulation.
    const SimScope scope(is_server);
    Side& side = sides_[is_server];
    side.Battle->DestroyEntities();
    // The system list refers to the object held by this side, so it is taken out before that
    // object goes.
    Service::GetSim().GetSimSystems().RemoveSimSystem(*side.Network);
    side.Battle.reset();
  }
  manager_.reset();
}

void TestMatch::LoadSide(bool is_server, const MapDatabase& map) {
  const SimScope scope(is_server);
  // Both sides begin with the same random numbers.
  Service::GetSim().GetSimRand().SetSeed({1, 2});
  Side& side = sides_[is_server];
  side.Battle.emplace(2);
  Service::GetSim().GetSimSystems().AddSimSystem(side.Network.emplace());
  TestWorld::LoadSampleScriptsAndTrees();
  // Without rules, both sides run the one-node idle script that the constructor provides.
  MapLoaderUtils::LoadSimMap(map, has_rules_ ? "" : "script_idle");
  side.Battle->StartScripts();
}

void TestMatch::EndWithScript() {
  // Called within `OnServer`, so that only the server's script can end the match.
  script_events_.OnSim(EventId::ScriptLevelCompleted, [](MissionCompleteEventInfo& info) {
    // A script may report completion again; only the first report ends the mission.
    if (MissionComponent::GetCurrent()->HasEnded) return;
    MissionSimSystem::GetCurrent().EndMission(info);
    for (PlayerManagerComponent* player : PlayerManagerComponent::GetAll()) {
      // Stops pending automatic swaps, which would otherwise still bring in a hero after the end.
      player->KillAutoswapTimer();
    }
  });
}

Entity& TestMatch::SpawnTeam(const std::vector<std::string>& uids, char team,
                             const NetworkManager::Connection& conn) {
  std::vector<Entity*> heroes;
  for (const std::string& uid : uids) {
    // Only the first hero gets the connection: of three, the first becomes the client's own and
    // the others are spawned without an owner until a swap passes it on.
    heroes.push_back(&SpawnHero(uid, team, heroes.empty() ? conn : nullptr));
  }
  // The player entity is made after its heroes, since its setup takes pointers to them.
  return OnServer([&]() -> Entity& {
    Entity& player = Service::GetAssetManager().CreateEntity();
    const char* squad = team == Constants::TEAM_A ? "squad_dockhands" : "squad_lamplighters";
    PlayerManagerLoader::SetUpPlayerManager(player, team - Constants::TEAM_A, "", team, heroes,
                                            has_rules_ ? squad : "", true);
    AddNetworkBehaviors(player, NetworkSheet::Player, 0);
    manager_->GetServer()->Spawn(player);
    return player;
  });
}

Entity& TestMatch::SpawnHero(std::string_view uid, char team,
                             const NetworkManager::Connection& conn) {
  // Without rules, both teams start from the positions of team A, so opponents begin near each
  // other. With rules, each team uses its own. The map must have a matching position.
  const ActionPoint& start = *OnServer([&] {
    return GameService::GetSim().Map->GetActionPointManager().GetRandomStartPosition(
        std::string(Constants::TEAM_PREFIX) + (has_rules_ ? team : Constants::TEAM_A));
  });
  const int row = NetworkUtils::GetRowId(SheetId::Characters, uid);
  Entity& hero = *manager_->Instantiate(
      true, {NetworkSheet::Character, static_cast<uint32_t>(row), std::string(uid)},
      start.GetPosition(), start.GetRotation());
  // These values are set before the spawn below, so that they are there when the hero is first
  // sent. The name's 16 characters take three bytes each in UTF-8, 48 in all.
  OnServer([&] {
    auto& character = *hero.Get<CharacterComponent>();
    character.PlayerNumber = team - Constants::TEAM_A;
    // The longest possible name, whose message must still fit the connection's limit.
    for (int i = 0; i < 16; i++) character.PlayerName += "勇";
    hero.Get<GroupComponent>()->Initialize(std::string(Constants::GROUP_PREFIX) + team);
    CharacterUtils::SetCharacterRankLevelUpgrades(hero, 1, LEVEL, 1);
  });
  // With a connection, the hero becomes that client's player object; otherwise it is simply
  // spawned for everybody.
  if (conn) {
    manager_->GetServer()->AddPlayerForConnection(conn, hero);
  } else {
    manager_->GetServer()->Spawn(hero);
  }
  OnServer([&] { CharacterSimLoader::FinishSetupCharacter(hero, true); });
  return hero;
}

void TestMatch::SpawnTroop(std::string_view uid, char team) {
  OnServer([&] {
    const std::string side = std::string(Constants::TEAM_PREFIX) + team;
    const std::string group = std::string(Constants::GROUP_PREFIX) + team;
    // Unlike heroes, troops start at their own team's positions even without rules.
    const ActionPoint& start =
        *GameService::GetSim().Map->GetActionPointManager().GetRandomStartPosition(side);
    GameService::Get().SpawnManager->SpawnCharacter({.Uid = uid,
                                                     .Position = start.GetPosition(),
                                                     .Rank = 1,
                                                     .Level = LEVEL,
                                                     .Upgrades = 1,
                                                     .GroupId = group});
  });
}

void TestMatch::Step(int steps) {
  // The line advances after the server has sent and before the client receives, so the order
  // decides how early a message can arrive.
  for (; steps > 0; steps--) {
    StepServer();
    room_.Step(SECONDS);
    StepDevice();
  }
}

void TestMatch::StepServer() {
  NetworkServer* server = manager_->GetServer();
  // Receives before the step, so that it acts on the latest input, and sends after it, so that
  // clients get the new state. The server is null while it isn't running, but the simulation still
  // steps.
  if (server) server->Receive();
  OnServer([] { Service::GetSim().GetSimTime().Step(STEP); });
  if (server) server->SendUpdates(SECONDS);
}

void TestMatch::StepDevice() { StepClient(/*has_step=*/true, SECONDS); }

void TestMatch::StepClient(bool has_step, float seconds) {
  NetworkClient* client = manager_->GetClient();
  if (client) client->Receive();
  // A frame without a step still receives, runs the frame systems and sends, as on a device that
  // draws more often than it simulates.
  if (has_step) {
    // The scope ends before the frame systems run, which belong to no single simulation.
    const SimScope scope(false);
    Service::GetSim().GetSimTime().Step(STEP);
  }
  Service::GetTrueSystems().OnTrueFrameTime(seconds);
  if (client) client->SendUpdates();
}

void TestMatch::StepInFrames() {
  constexpr int kFramesPerStep = 3;
  constexpr int kFramesPerWaking = 6;
  constexpr float kFrame = SECONDS / kFramesPerStep;
  for (int i = 0; i < kFramesPerStep; i++) {
    room_.Step(kFrame);
    // The server wakes in every sixth frame and then makes two steps at once. Two calls make six
    // frames, in which the client also steps twice, so both keep the same pace. With a counter at
    // 4, the second frame wakes it. The counter stands still while there is no server.
    if (NetworkServer* server = manager_->GetServer(); server && ++frame_ % kFramesPerWaking == 0) {
      server->Receive();
      OnServer([] {
        for (int step = 0; step < 2; step++) Service::GetSim().GetSimTime().Step(STEP);
      });
      server->SendUpdates(2 * SECONDS);
    }
    // Only the first of the three frames has a simulation step.
    StepClient(i == 0, kFrame);
  }
}

void TestMatch::StartBrawl() {
  OnServer([&] {
    for (const EntityHandle& hero : GameService::GetSim().BattleContext->GetPlayerCharacters()) {
      // Set for benched heroes too, before the check below skips them, so that nobody drops out of
      // the brawl.
      hero.Find<HealthSimComponent>()->SetMinimumHealth(1);
      if (!CharacterUtils::IsCharacterActive(*hero.Get())) continue;
      CharacterSimLoader::SetUpAI(*hero.Get(), Service::GetContentDatabase().GetString(
                                                   hero.Find<CharacterComponent>()->CharacterUid,
                                                   CharactersColumnId::BehaviorUid, ""));
    }
    for (const EntityHandle& troop :
         GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
      // Troops only get the minimum health here; their behaviour is left as it was.
      troop.Find<HealthSimComponent>()->SetMinimumHealth(1);
    }
  });
}

NetworkManager& TestMatch::GetManager() const { return *manager_; }

Entity* TestMatch::FindHero(int player_number) {
  const auto* player = PlayerManagerComponent::Find(player_number);
  // Null if there is no such player.
  return player ? player->TagTeamInfo.GetActiveCharacter() : nullptr;
}

Entity* TestMatch::GetHero() const {
  // Null until the client has a player object of its own, so tests have to step until the
  // connection is made. The client itself must be running.
  const NetworkComponent* hero = manager_->GetClient()->GetScene().GetLocalPlayer();
  return hero ? hero->GetAttachedEntity() : nullptr;
}

Entity& TestMatch::GetEnemy() const {
  // This is the server's entity, as the enemy team was created there. It changes when the team
  // swaps.
  return *enemies_.Find<PlayerManagerComponent>()->TagTeamInfo.GetActiveCharacter();
}

Entity& TestMatch::GetServerCopy(const Entity& on_client) const {
  // Both copies share one network ID, by which the other side is searched. The result is
  // dereferenced unchecked, so the entity must still exist on the server.
  return *manager_->GetServer()->FindLocalObject(NetworkUtils::GetNetId(&on_client));
}

Entity& TestMatch::GetClientCopy(const Entity& on_server) const {
  // The client must already have received the spawn, and not yet the removal.
  return *manager_->GetClient()->GetScene().FindLocalObject(NetworkUtils::GetNetId(&on_server));
}

/// The directions in which the character could move now.
static std::string DescribeWays(const Entity& character) {
  std::string ways;
  for (const NodeLinkType direction :
       {NodeLinkType::Forward, NodeLinkType::Back, NodeLinkType::Left, NodeLinkType::Right}) {
    if (character.Get<NodeMovementComponent>()->IsDirectionAvailable(direction)) {
      // The leading space lets the text follow "can go" directly, and no open way gives an empty
      // text.
      ways += Format(" {0}", direction);
    }
  }
  return ways;
}

// Empty if both sides agree. It covers heroes but not troops, and starts from the server's list,
// so a hero that exists only on the client isn't reported.
std::string TestMatch::Compare() const {
  std::string differences;
  const auto characters =
      OnServer([] { return GameService::GetSim().BattleContext->GetPlayerCharacters(); });
  for (const EntityHandle& handle : characters) {
    const Entity* copy =
        manager_->GetClient()->GetScene().FindLocalObject(NetworkUtils::GetNetId(handle.Get()));
    const std::string text = DescribeState(*handle.Get());
    const std::string other = copy ? DescribeState(*copy) : "nobody";
    if (text != other) differences += Format("{0}\n  is {1}\n", text, other);
    // A missing or invalid copy has no ways or place worth comparing; a missing one is already
    // reported as "nobody".
    if (!copy || !CharacterUtils::IsCharacterValid(*copy)) continue;
    const std::string ways = DescribeWays(*handle.Get());
    const std::string other_ways = DescribeWays(*copy);
    if (ways != other_ways) {
      differences += Format("{0} can go{1}\n  can go{2}\n", text, ways, other_ways);
    }
    const Vector3 place = handle.Find<LocationSimComponent>()->GetPosition();
    const Vector3 other_place = copy->Get<LocationSimComponent>()->GetPosition();
    // Places up to 0.1 apart count as equal: a gap of 0.08 is passed over, one of 0.15 is listed.
    if (Length(place - other_place) > 0.1F) {
      differences += Format("{0} at {1:F2}, {2:F2}\n  is at {3:F2}, {4:F2}\n", text, place.X,
                            place.Z, other_place.X, other_place.Z);
    }
  }
  return differences;
}

}  // namespace Vantor
