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

/// The copies that a client has of the server's entities.
class ClientScene {
 public:
  /// `manager` makes and destroys the copies, and must outlive this.
  explicit ClientScene(NetworkManager& manager) : manager_(manager) {}
  ~ClientScene() { Shutdown(); }

  void RegisterSystemHandlers(NetworkMessageHandlers& handlers);
  /// Asks the server for its entities.
  void Ready(const std::shared_ptr<NetworkConnection>& conn);
  /// Asks the server to let this device's player take part.
  void AddPlayer();

  /// Null if the server has none, or it has not arrived yet.
  Entity* FindLocalObject(InstanceId net_id) const;
  /// The entity that this device's player controls, if any.
  NetworkComponent* GetLocalPlayer() const { return local_player_; }

  /// Null until `Ready`, and when the server has disconnected or has made this client wait.
  NetworkConnection* GetReadyConnection() const { return ready_connection_.get(); }
  /// For one command at a time.
  NetworkWriter& GetCommandWriter() { return command_writer_; }
  /// Forgets everything. The replicas stay, for others to use and destroy.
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
  std::vector<NetworkComponent*> objects_;  // By their net ids.
  NetworkComponent* local_player_ = nullptr;
  /// The player's entity, while the server has only announced it.
  InstanceId pending_owner_id_;
  NetworkWriter command_writer_;
};

}  // namespace Vantor
