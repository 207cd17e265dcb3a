#pragma once

#include <memory>
#include <vector>

#include "entities/instance_id.h"
#include "network/wire/network_hash.h"

namespace Vantor {

class ClientScene;
class NetworkConnection;
class NetworkServer;

/// An entity's identity among peers, and the role of its replica in this simulation. Never both
/// `IsServer` and `IsClient`, since a host has two replicas.
class NetworkIdentity {
 public:
  /// The same on all peers; empty until the server has spawned the entity for them.
  InstanceId NetId;
  /// Identifies the blueprint from which clients create their replicas.
  NetworkHash AssetId;
  /// On the server: the client whose commands it accepts. Closed when that player has left.
  std::shared_ptr<NetworkConnection> ClientAuthorityOwner;
  /// No client ever sees it. To be set before it is spawned.
  bool ServerOnly = false;

  bool IsServer() const { return server_ != nullptr; }
  bool IsClient() const { return client_ != nullptr; }
  /// The copy of a client whose player leads the entity.
  bool IsLocalPlayer() const { return is_local_player_ && IsClient(); }
  /// The copy of a client that may command the entity: its player's, or one handed over to it.
  bool HasAuthority() const { return has_authority_ && IsClient(); }

  /// One of the entity's behaviours has changes to send.
  bool HasChanged = false;

  /// Null on clients.
  NetworkServer* GetServer() const { return server_; }
  /// On the server: the clients that have a copy.
  const std::vector<std::shared_ptr<NetworkConnection>>& GetObservers() const { return observers_; }
  /// Null on the server.
  ClientScene* GetClient() const { return client_; }

 private:
  friend class NetworkServer;
  friend class ClientScene;

  NetworkServer* server_ = nullptr;
  ClientScene* client_ = nullptr;
  bool is_local_player_ = false;
  bool has_authority_ = false;
  std::vector<std::shared_ptr<NetworkConnection>> observers_;
};

}  // namespace Vantor
