#pragma once

#include <memory>
#include <vector>

#include "network/replication/network_connection.h"
#include "network/replication/network_message_handlers.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NetworkComponent;
class NetworkManager;

/// A client's replicas (local copies) of the server's entities.
class ClientScene {
 public:
  /// `manager` creates and destroys the replicas, and must outlive this object.
  explicit ClientScene(NetworkManager& manager) : manager_(manager) {}
  ClientScene(const ClientScene&) = delete;
  ClientScene& operator=(const ClientScene&) = delete;
  ~ClientScene() { Shutdown(); }

  void RegisterSystemHandlers(NetworkMessageHandlers& handlers);
  /// Reports to the server that this client is ready. The server then sends its entities.
  void Ready(const std::shared_ptr<NetworkConnection>& conn);
  /// Asks the server to let this device's player join the battle.
  void AddPlayer();

  /// The replica with this id; null if this client has none.
  Entity* FindLocalObject(InstanceId net_id) const;
  /// The entity that this device's player controls, if any.
  NetworkComponent* GetLocalPlayer() const { return local_player_; }

  /// The connection to the server; null while this client doesn't receive entities.
  NetworkConnection* GetReadyConnection() const { return ready_connection_.get(); }
  /// The buffer for commands to the server. All network behaviours share the buffer, so send each
  /// command before you write the next one.
  NetworkWriter& GetCommandWriter() { return command_writer_; }
  /// Forgets all replicas and the connection. The replicas continue to exist, but are no longer
  /// updated.
  void Shutdown();

 private:
  friend class NetworkComponent;

  NetworkComponent* Find(InstanceId net_id) const;
  void OnObjectSpawn(const NetworkMessage& message);
  void OnObjectDestroy(const NetworkMessage& message);
  void OnUpdateVars(const NetworkMessage& message);
  void OnCall(const NetworkMessage& message);
  void OnClientAuthority(const NetworkMessage& message);
  void OnNotReady(const NetworkMessage& message);
  void OnOwner(const NetworkMessage& message);
  void SetLocalPlayer(NetworkComponent& player);
  void Forget(const NetworkComponent& object);

  NetworkManager& manager_;
  std::shared_ptr<NetworkConnection> ready_connection_;
  std::vector<NetworkComponent*> objects_;  // Sorted by net id.
  NetworkComponent* local_player_ = nullptr;
  /// The id of the player's entity, if that entity wasn't spawned on this client yet.
  InstanceId pending_owner_id_;
  NetworkWriter command_writer_;
};

}  // namespace Vantor
