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

  /// Null if the server has none, or has not told of it yet.
  Entity* FindLocalObject(InstanceId net_id) const;
  /// Whom this device's player leads, if anybody.
  NetworkComponent* GetLocalPlayer() const { return local_player_; }

  /// Null until `Ready`, and when the server is gone or has told this client to wait.
  NetworkConnection* GetReadyConnection() const { return ready_connection_.get(); }
  /// For one command at a time.
  NetworkWriter& GetCommandWriter() { return command_writer_; }
  /// Knows nothing any more. The copies stay, for others to look at and destroy.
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
