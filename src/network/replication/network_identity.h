#pragma once

#include <memory>
#include <vector>

#include "entities/instance_id.h"
#include "network/wire/network_hash.h"

namespace Vantor {

class ClientScene;
class NetworkConnection;
class NetworkServer;

/// Who an entity is among peers, and what its copy in this simulation may do. Never both `IsServer`
/// and `IsClient`: a host has two copies.
class NetworkIdentity {
 public:
  /// The same on all peers; empty until the server has made the entity known.
  InstanceId NetId;
  /// From what clients make their copies.
  NetworkHash AssetId;
  /// On the server: whose commands it takes. Closed when that player has left.
  std::shared_ptr<NetworkConnection> ClientAuthorityOwner;
  /// No client ever sees it. To be set before it is spawned.
  bool ServerOnly = false;

  bool IsServer() const { return server_ != nullptr; }
  bool IsClient() const { return client_ != nullptr; }
  /// The copy of a client whose player leads the entity.
  bool IsLocalPlayer() const { return is_local_player_ && IsClient(); }
  /// The copy of a client that may command the entity: its player's, or one handed over to it.
  bool HasAuthority() const { return has_authority_ && IsClient(); }

  /// One of the entity's behaviours has something to tell.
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
