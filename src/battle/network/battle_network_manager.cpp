#include "battle/network/battle_network_manager.h"

#include "battle/flow/battle_manager.h"
#include "battle/flow/server_figures.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "loaders/spawn_manager.h"
#include "match/battle_match_info.h"
#include "match/relay/battle_transport_manager.h"
#include "network/behaviors/behavior_sets.h"
#include "network/replication/network_client.h"
#include "network/replication/network_server.h"
#include "network/transport/network_transport.h"
#include "platform/system/clock.h"

namespace Vantor {

BattleNetworkManager::BattleNetworkManager(BattleManager& battle)
    : battle_(battle), players_(*this) {}

BattleNetworkManager::~BattleNetworkManager() { EndBattle(); }

BattleNetworkManager* BattleNetworkManager::GetCurrent() {
  return dynamic_cast<BattleNetworkManager*>(NetworkManager::GetCurrent());
}

bool BattleNetworkManager::IsPvP() const {
  return battle_.GetGameMode() == VantorGameMode::ArenaPvP;
}

// Connecting

std::unique_ptr<BattleTransportManager> BattleNetworkManager::ChooseMode(
    const BattleMatchInfo& match) {
  const Settings& settings = Settings::GetInstance();
  SetNetworkMode(settings.IsHeadlessServer ? NetworkMode::Server : NetworkMode::Client);
  const std::string& wanted = settings.NetworkMode;
  if (wanted == Constants::NETWORK_MODE_CLIENT) SetNetworkMode(NetworkMode::Client);
  if (wanted == Constants::NETWORK_MODE_SERVER) SetNetworkMode(NetworkMode::Server);
  if (wanted == Constants::NETWORK_MODE_HOST) SetNetworkMode(NetworkMode::Host);
  if (!settings.AlternateTransport.empty()) {
    return BattleTransportManager::Create(settings.AlternateTransport);
  }
  // Whether the match only takes place in this process.
  const bool is_own = match.IsBotMatch && !settings.IsHeadlessServer &&
                      GameUtils::GetGameConstantAsBool("BOT_MATCH_CLIENT_HOSTED");
  if (is_own) SetNetworkMode(NetworkMode::Host);
  return BattleTransportManager::Create(is_own ? Constants::TRANSPORT_NULL
                                               : Constants::TRANSPORT_RELAY);
}

void BattleNetworkManager::StartConnect(std::string_view map_id) {
  if (!IsPvP()) return battle_.OnConnect(map_id);
  BattleMatchInfo& match = *battle_.GetMatchInfo();
  transport_ = ChooseMode(match);
  match.JoinAsServer = GetNetworkMode() != NetworkMode::Client;
  WaitForPeers();
  transport_->StartConnect(
      match, [this](const std::string& map) { OnConnect(map); },
      [this] { OnDisconnect(ExitCode::ConnectionLost); });
}

void BattleNetworkManager::OnConnect(std::string_view map_id) {
  // While the map loads, only a server needs the limit: a device's player can close the game.
  if (!Settings::GetInstance().IsHeadlessServer) patience_.Stop();
  const auto& transport = NetworkTransport::GetNetTransport();
  // Another process may be the room's server already.
  if (transport && !transport->IsServer()) SetNetworkMode(NetworkMode::Client);
  if (Settings::GetInstance().IsHeadlessServer && GetNetworkMode() != NetworkMode::Server) {
    throw InvalidOperationException("Headless server can't be a client");
  }
  if (GetNetworkMode() == NetworkMode::Server) {
    Debug::LogInfoFormat("In room {0} after {1:F2} s, cpu {2:F2} s", battle_.GetMatchInfo()->Room,
                         Clock::GetRealTime(), ServerFigures::GetCpuSeconds());
  }
  battle_.OnConnect(map_id);
}

void BattleNetworkManager::OnDisconnect(ExitCode why) {
  patience_.Stop();
  battle_.OnDisconnect(why);
}

void BattleNetworkManager::WaitForPeers() {
  patience_.Start(GameUtils::GetGameConstantAsFloat("PVP_LOAD_TIMEOUT"), [this] {
    Debug::LogWarning("Nobody has come to the battle in time");
    OnDisconnect(ExitCode::NobodyCame);
  });
}

void BattleNetworkManager::OnSimCreate() {
  if (!IsNetworkEnabled()) return;
  const bool is_server = Service::GetSim().IsServer();
  Service::GetSim().GetSimSystems().AddSimSystem(systems_[is_server].emplace());
  if (!is_server) {
    Service::GetTrueSystems().AddTrueSystem(frames_.emplace());
    events_.OnClient(EventId::CharacterLocalPlayerStarted, [this] { patience_.Stop(); });
    return;
  }
  events_.OnSim(EventId::NetworkInstantiateEntity, [this](const NetworkInstantiateEntityData& e) {
    AddNetworkBehaviors(*e.Entity, e.NetworkSheet, e.Row);
    if (GetServer()) GetServer()->Spawn(*e.Entity);
  });
  events_.OnSim(EventId::CharacterSwapped, [this](const CharacterSwapEventInfo& swap) {
    const BattlePlayerInfo* player =
        players_.GetPlayer(swap.NewEntity->Get<CharacterComponent>()->PlayerNumber);
    if (player && player->Connection && GetServer()) {
      GetServer()->ReplacePlayerForConnection(player->Connection, *swap.NewEntity);
    }
  });
}

void BattleNetworkManager::DestroySim() {
  const bool is_server = Service::GetSim().IsServer();
  auto& system = systems_[is_server];
  if (!system) return;
  Service::GetSim().GetSimSystems().RemoveSimSystem(*system);
  system.reset();
  if (is_server || !frames_) return;
  Service::GetTrueSystems().RemoveTrueSystem(*frames_);
  frames_.reset();
}

void BattleNetworkManager::OnMapLoaded() {
  if (!IsNetworkEnabled()) return battle_.OnReadyToSpawn();
  SetPlayerSpawnMethod(PlayerSpawnMethod::RoundRobin);
  WaitForPeers();
  switch (GetNetworkMode()) {
    case NetworkMode::Server:
      StartServer();
      break;
    case NetworkMode::Client:
      StartClient();
      break;
    default:
      StartHost();
  }
  if (GetServer()) players_.RegisterServerHandlers(*GetServer());
  if (GetClient()) PlayerJoinManager::RegisterClientHandlers(*GetClient());
  if (GetNetworkMode() == NetworkMode::Server) battle_.SetLocalPlayerLoaded();
}

void BattleNetworkManager::OnPlayerSpawned() {
  if (std::exchange(has_spawned_, true)) return;
  if (GetNetworkMode() == NetworkMode::Server) patience_.Stop();
  battle_.OnReadyToSpawn();
}

int BattleNetworkManager::CountPlayersInRoom() const {
  const auto& transport = NetworkTransport::GetNetTransport();
  const int is_playing_here = GetNetworkMode() == NetworkMode::Host;
  return (transport ? transport->GetPeerCount() : 0) + is_playing_here;
}

bool BattleNetworkManager::IsSomebodyGone(int32_t waited) const {
  // Players who are in the room may just be loading slowly.
  if (players_.IsFull() || CountPlayersInRoom() >= battle_.GetMatchInfo()->Players) return false;
  // Devices don't return to a room that they have left. One that hasn't entered the room within
  // `RELAY_DISCONNECT_TIMEOUT` counts as gone, too.
  return lost_players_ > 0 || waited > GameUtils::GetGameConstantAsInt("RELAY_DISCONNECT_TIMEOUT");
}

void BattleNetworkManager::EndBattle() {
  patience_.Stop();
  StopClient();
  StopServer();
  transport_.reset();
}

int BattleNetworkManager::GetPing() const { return transport_ ? transport_->GetPing() : 0; }

// Connections

void BattleNetworkManager::OnServerReady(const Connection& conn) {
  players_.SendSelections(*conn);
  NetworkManager::OnServerReady(conn);
}

void BattleNetworkManager::OnServerAddPlayer(const Connection& conn, int) {
  players_.OnServerAddPlayer(conn);
}

void BattleNetworkManager::OnServerDisconnect(const Connection& conn) {
  const BattlePlayerInfo* player = players_.Remove(conn);
  if (!player) return OnPlayerLost();
  Debug::LogInfoFormat("OnServerDisconnect playerId:{0}", player->PlayerId);
  SendClientEvent(EventId::NetworkClientDisconnected, Boxed(int32_t{player->PlayerNumber}));
}

void BattleNetworkManager::OnPlayerLost() {
  lost_players_++;
  // An empty server would wait for a minute, in which its players can't search for a new match.
  if (has_spawned_ || CountPlayersInRoom() > 0) return;
  if (lost_players_ >= battle_.GetMatchInfo()->Players) OnDisconnect(ExitCode::NobodyCame);
}

void BattleNetworkManager::OnClientConnect(const Connection& conn) {
  NetworkManager::OnClientConnect(conn);
  PlayerJoinManager::OnClientConnect(*conn);
}

void BattleNetworkManager::OnClientDisconnect(const Connection&) {
  SendClientEvent(EventId::NetworkServerDisconnected);
  // A server disconnects once it has sent the match's end, which this device's simulation must
  // process first.
  constexpr float kDelay = 0.5F;
  patience_.Start(kDelay, [this] { OnDisconnect(ExitCode::ConnectionLost); });
}

}  // namespace Vantor
