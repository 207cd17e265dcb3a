#pragma once

#include <memory>
#include <vector>

#include "entities/instance_id.h"
#include "network/wire/network_hash.h"

namespace Vantor {

class ClientScene;
class NetworkConnection;
class NetworkServer;

/// An entity's identity among peers, and the role of its replica in this simulation. `IsServer` and
/// `IsClient` are never both true. A host has separate replicas for the two roles.
class NetworkIdentity {
 public:
  /// The id of the entity, which is the same on all peers. Empty until the server has spawned the
  /// entity.
  InstanceId NetId;
  /// Identifies the blueprint from which clients create their replicas.
  NetworkHash AssetId;
  /// On the server: the connection to the client that may send commands for the entity. The
  /// connection may already be closed.
  std::shared_ptr<NetworkConnection> ClientAuthorityOwner;
  /// If true, the entity isn't replicated to clients. Must be set before the entity is spawned.
  bool ServerOnly = false;

  bool IsServer() const { return server_ != nullptr; }
  bool IsClient() const { return client_ != nullptr; }
  /// Whether this is a client's replica, and the client's player controls the entity.
  bool IsLocalPlayer() const { return is_local_player_ && IsClient(); }
  /// Whether this is a client's replica, and the client may send commands for the entity.
  bool HasAuthority() const { return has_authority_ && IsClient(); }

  /// Whether any of the entity's behaviours has changes to send.
  bool HasChanged = false;

  /// The server that replicates the entity; null on clients.
  NetworkServer* GetServer() const { return server_; }
  /// On the server: the clients that have a replica of the entity.
  const std::vector<std::shared_ptr<NetworkConnection>>& GetObservers() const { return observers_; }
  /// The client's set of replicas, to which this entity belongs; null on the server.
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
