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

/// From this, clients can create a replica of an entity.
struct NetworkBlueprint {
  NetworkSheet Sheet = NetworkSheet::Invalid;
  /// Identifies it within its sheet, the same on all peers.
  uint32_t RowId = 0;
  std::string Name;

  NetworkHash GetAssetId() const { return {static_cast<uint8_t>(Sheet), RowId}; }
};

/// Runs the server or client of a battle, or both, and says which of the two simulations take part
/// and which of them decides. The battle's own manager says what entities are made of.
class NetworkManager : private IFrameStartObserver, private ITrueFrameTimeObserver {
 public:
  using Connection = std::shared_ptr<NetworkConnection>;

  /// Becomes the current manager until another one is created or it is destroyed.
  NetworkManager();
  NetworkManager(const NetworkManager&) = delete;
  NetworkManager& operator=(const NetworkManager&) = delete;
  virtual ~NetworkManager();

  /// Null outside of battles.
  static NetworkManager* GetCurrent() { return current_; }
  /// `None` outside of battles.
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

  // Over the transport that `NetworkTransport` has at the time.

  void StartServer();
  void StartClient();
  /// A server with a client in the same process.
  void StartHost();
  // Harmless if there is none. Whoever is connected gets what is waiting.
  void StopServer();
  void StopClient();

  /// Null while there is none.
  NetworkServer* GetServer() const { return server_.get(); }
  NetworkClient* GetClient() const { return client_.get(); }

  NetworkStats& GetStats() { return stats_; }

  // Where players may begin. Scenes mark such places with a `NetworkStartPosition`.

  void SetPlayerSpawnMethod(PlayerSpawnMethod method) { spawn_method_ = method; }
  void RegisterStartPosition(const Ref<SceneObject>& place) { start_positions_.push_back(place); }
  void UnRegisterStartPosition(const Ref<SceneObject>& place) {
    std::erase(start_positions_, place);
  }
  /// Null if there is none.
  Ref<SceneObject> GetStartPosition();

  // Called by the battle, never within a simulation's step.

  /// Creates an entity with its `NetworkComponent`, in the server's simulation or the client's.
  /// Null if that fails.
  virtual Entity* Instantiate(bool on_server, const NetworkBlueprint& blueprint,
                              const Vector3& position, const Quaternion& rotation);
  virtual void Destroy(bool on_server, Entity& entity);
  virtual std::optional<NetworkBlueprint> GetBlueprint(const NetworkHash& asset_id);
  /// Round trip to the server, in milliseconds; 0 within one process.
  virtual int GetPing() const { return 0; }
  /// The participants, a line each, for the log.
  virtual std::string DescribePlayers() const { return ""; }

  // Callbacks. Each peer causes `OnServerAddPlayer` at most once, and `OnServerReady` again only
  // after `SetClientNotReady`.

  virtual void OnServerConnect(const Connection& conn) { static_cast<void>(conn); }
  /// The connection is closed already.
  virtual void OnServerDisconnect(const Connection& conn) { static_cast<void>(conn); }
  /// The base sends all entities to the client.
  virtual void OnServerReady(const Connection& conn);
  virtual void OnServerAddPlayer(const Connection& conn, int player_controller_id) {
    static_cast<void>(conn), static_cast<void>(player_controller_id);
  }
  /// The base asks for the entities and a player.
  virtual void OnClientConnect(const Connection& conn);
  /// The server has taken the entities back. Whoever wants them again asks to be ready.
  virtual void OnClientNotReady(const Connection& conn) { static_cast<void>(conn); }
  /// The connection to the server has ended.
  virtual void OnClientDisconnect(const Connection& conn) { static_cast<void>(conn); }

 private:
  // Packets come before a frame's steps, which follow from them, and their outcome leaves with the
  // same frame.
  void OnFrameStart() override;
  void OnTrueFrameTime(float dt) override;

  static inline NetworkManager* current_ = nullptr;
  NetworkMode mode_ = NetworkMode::None;
  NetworkStats stats_;
  PlayerSpawnMethod spawn_method_ = PlayerSpawnMethod::Random;
  std::vector<Ref<SceneObject>> start_positions_;
  size_t next_start_position_ = 0;
  // Shared, since what they report may end them.
  std::shared_ptr<NetworkServer> server_;
  std::shared_ptr<NetworkClient> client_;
};

}  // namespace Vantor
