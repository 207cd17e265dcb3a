#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/time/true_time_engine.h"
#include "core/vantor.h"
#include "network/replication/network_sheet.h"
#include "network/replication/network_stats.h"
#include "network/wire/network_hash.h"
#include "platform/math/quaternion.h"
#include "platform/math/vector.h"
#include "platform/scenes/ref.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
inline namespace Platform {
class SceneObject;
}
}  // namespace Pellix

namespace Vantor {

class NetworkClient;
class NetworkConnection;
class NetworkServer;

/// This process's role in a battle. A host is server and client at once.
PELLIX_ENUM(NetworkMode, None, Server, Client, Host);

/// How spawn points are assigned to players, if a scene has several.
PELLIX_ENUM(PlayerSpawnMethod, Random, RoundRobin);

/// The data from which clients create their replica of an entity.
struct NetworkBlueprint {
  NetworkSheet Sheet = NetworkSheet::Invalid;
  /// Identifies the character, object or node within its kind. The same on all peers.
  uint32_t RowId = 0;
  std::string Name;

  NetworkHash GetAssetId() const { return {static_cast<uint8_t>(Sheet), RowId}; }
};

/// Runs the server of a battle, the client, or both in one process. Knows which of their
/// simulations are running, and which one is authoritative. A derived class creates the battle's
/// entities.
class NetworkManager : private IFrameStartObserver, private ITrueFrameTimeObserver {
 public:
  using Connection = std::shared_ptr<NetworkConnection>;

  /// Makes the new manager the current one, until another manager is created or this one is
  /// destroyed.
  NetworkManager();
  NetworkManager(const NetworkManager&) = delete;
  NetworkManager& operator=(const NetworkManager&) = delete;
  virtual ~NetworkManager();

  /// Null outside of battles.
  static NetworkManager* GetCurrent() { return current_; }
  /// `None` outside of battles, and in battles without a network.
  static NetworkMode GetCurrentMode() { return current_ ? current_->mode_ : NetworkMode::None; }

  static bool NeedsSim(bool is_client_sim) {
    const NetworkMode mode = GetCurrentMode();
    return mode == NetworkMode::Host || is_client_sim == (mode != NetworkMode::Server);
  }
  static bool IsAuthoritativeSim(bool is_client_sim) {
    const NetworkMode mode = GetCurrentMode();
    return mode != NetworkMode::Client && is_client_sim == (mode == NetworkMode::None);
  }

  NetworkMode GetNetworkMode() const { return mode_; }
  void SetNetworkMode(NetworkMode mode) { mode_ = mode; }

  // The following three functions start the server, the client, or both. Packets are sent through
  // the process's current `NetworkTransport`.

  void StartServer();
  void StartClient();
  /// Starts a server, and a client in the same process.
  void StartHost();
  // These functions send all queued messages before stopping. They do nothing if there is no server
  // or client.
  void StopServer();
  void StopClient();

  /// The server and the client in this process; null if there is none.
  NetworkServer* GetServer() const { return server_.get(); }
  NetworkClient* GetClient() const { return client_.get(); }

  NetworkStats& GetStats() { return stats_; }

  // Start positions of players, which scenes mark with a `NetworkStartPosition`.

  void SetPlayerSpawnMethod(PlayerSpawnMethod method) { spawn_method_ = method; }
  void RegisterStartPosition(const Ref<SceneObject>& place) { start_positions_.push_back(place); }
  void UnRegisterStartPosition(const Ref<SceneObject>& place) {
    std::erase(start_positions_, place);
  }
  /// Returns the start position for the next player; null if the scene has none.
  Ref<SceneObject> GetStartPosition();

  // The derived class implements these functions. `Instantiate` and `Destroy` are never called
  // during a simulation step.

  /// Creates an entity with its `NetworkComponent`, in the server's simulation or the client's.
  /// Null if that fails.
  virtual Entity* Instantiate(bool on_server, const NetworkBlueprint& blueprint,
                              const Vector3& position, const Quaternion& rotation);
  virtual void Destroy(bool on_server, Entity& entity);
  virtual std::optional<NetworkBlueprint> GetBlueprint(const NetworkHash& asset_id);
  /// The round-trip time to the relay server in milliseconds; 0 without a relay server.
  virtual int GetPing() const { return 0; }
  /// Describes the participants for the log, with one line for each of them.
  virtual std::string DescribePlayers() const { return ""; }

  // Callbacks. `OnServerAddPlayer` is called at most once for each client. `OnServerReady` is
  // called again only after `NetworkServer::SetClientNotReady`.

  virtual void OnServerConnect(const Connection& conn) { static_cast<void>(conn); }
  /// Called when a client has left, or was disconnected by the server. `conn` is already closed.
  virtual void OnServerDisconnect(const Connection& conn) { static_cast<void>(conn); }
  /// Called when a client has reported that it is ready. The base implementation sends all entities
  /// to the client.
  virtual void OnServerReady(const Connection& conn);
  virtual void OnServerAddPlayer(const Connection& conn, int player_controller_id) {
    static_cast<void>(conn), static_cast<void>(player_controller_id);
  }
  /// Called when the connection to the server is ready. The base implementation asks the server to
  /// send its entities, and to let this device's player join.
  virtual void OnClientConnect(const Connection& conn);
  /// Called when the server has removed all entities from this client. To receive them again, the
  /// client must call `ClientScene::Ready`.
  virtual void OnClientNotReady(const Connection& conn) { static_cast<void>(conn); }
  /// Called when the server has left the battle.
  virtual void OnClientDisconnect(const Connection& conn) { static_cast<void>(conn); }

 private:
  // Packets are received before the simulation steps of a frame. The results are sent at the end of
  // the frame.
  void OnFrameStart() override;
  void OnTrueFrameTime(float dt) override;

  static inline NetworkManager* current_ = nullptr;
  NetworkMode mode_ = NetworkMode::None;
  NetworkStats stats_;
  PlayerSpawnMethod spawn_method_ = PlayerSpawnMethod::Random;
  std::vector<Ref<SceneObject>> start_positions_;
  size_t next_start_position_ = 0;
  // These are shared pointers, because a callback may stop the server or client that has called it.
  std::shared_ptr<NetworkServer> server_;
  std::shared_ptr<NetworkClient> client_;
};

}  // namespace Vantor
