#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <vector>

#include "network/replication/network_connection.h"
#include "network/replication/network_message_handlers.h"
#include "network/wire/network_writer.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class INetworkTransport;
class NetworkComponent;
class NetworkIdentity;
class NetworkManager;

/// The authoritative peer. It sends entities and their changes to the clients that may see them.
/// For each entity, it accepts commands from at most one client. Remote clients that send malformed
/// packets are disconnected.
class NetworkServer {
 public:
  using Connection = std::shared_ptr<NetworkConnection>;
  static constexpr int MAX_CONNECTIONS = 8;

  /// Without a transport, the server only accepts a client in this process. `manager` receives the
  /// callbacks, and must outlive this object.
  NetworkServer(NetworkManager& manager, std::shared_ptr<INetworkTransport> transport);
  NetworkServer(const NetworkServer&) = delete;
  NetworkServer& operator=(const NetworkServer&) = delete;
  ~NetworkServer() { Shutdown(); }

  /// Stops the server. May be called within the manager's callbacks.
  void Shutdown();
  /// Handles the messages that clients have sent.
  void Receive();
  /// Sends the queued messages, and the changes that are due. Call this once per frame. `dt` is in
  /// seconds.
  void SendUpdates(float dt);
  /// Registers a handler for a type of message that isn't about replicated entities.
  void RegisterHandler(MsgType type, NetworkMessageHandlers::Handler handler) {
    handlers_.RegisterHandler(type, std::move(handler));
  }

  // Entities must have all their network behaviours before they are spawned. The first spawned
  // entity gets the net id 1, the next one 2, and so on. The entities' changes are sent in the
  // order of these ids.

  void Spawn(Entity& entity);
  /// Ends the replication of the entity: clients destroy their replicas. Ignored for an entity that
  /// is not spawned.
  void UnSpawn(Entity& entity);
  /// Like `UnSpawn`, and the manager also destroys the entity.
  void Destroy(Entity& entity);
  Entity* FindLocalObject(InstanceId net_id) const;
  /// Determines again which clients may see the entity, and spawns or removes their replicas
  /// accordingly.
  void RebuildObservers(Entity& entity);
  /// Lets only this client send commands for the entity, which must not be a player's character. If
  /// `conn` is null, no client may send commands for the entity.
  void SetClientOwner(Entity& entity, const Connection& conn);
  void SpawnWithClientAuthority(Entity& entity, const Connection& conn) {
    Spawn(entity);
    SetClientOwner(entity, conn);
  }

  // The following functions manage the clients and their players.

  /// Sends the client all entities that it may see.
  void SetClientReady(const Connection& conn);
  /// Removes all entities from the client, until it reports again that it is ready.
  void SetClientNotReady(const Connection& conn);
  void SetAllClientsNotReady() {
    for (const Connection& conn : connections_) SetClientNotReady(conn);
  }
  /// Gives the client control of the entity. Spawns it if necessary.
  void AddPlayerForConnection(const Connection& conn, Entity& player);
  /// Like `AddPlayerForConnection`, for a client that already controls another entity. The server
  /// still accepts the client's commands for the earlier entity.
  void ReplacePlayerForConnection(const Connection& conn, Entity& player) {
    AddPlayerForConnection(conn, player);
  }

  // The following functions manage messages and connections to clients.

  template <class Message>
  void SendToAll(MsgType type, const Message& message) {
    for (const Connection& conn : connections_) conn->Send(type, message);
  }
  /// Sends the message in `writer` to all clients that have a replica of the entity.
  static void SendWriterToReady(const NetworkIdentity& identity, NetworkWriter& writer,
                                Channels channel);
  /// The buffer for messages about entities. All entities share the buffer, so send each message
  /// before you write the next one.
  NetworkWriter& GetUpdateWriter() { return update_writer_; }
  /// The connections of all present clients. The list changes when a client connects or
  /// disconnects.
  const std::vector<Connection>& GetConnections() const { return connections_; }
  /// The total traffic of all open connections.
  NetworkTraffic GetStatsIn() const { return SumUp(&NetworkConnection::StatsIn); }
  NetworkTraffic GetStatsOut() const { return SumUp(&NetworkConnection::StatsOut); }
  /// Closes the connection, and ignores further packets from the client until it has left.
  void Disconnect(const Connection& conn);

 private:
  friend class NetworkComponent;
  friend class NetworkClient;

  /// Connects a client in this process, and returns its connection to this server.
  Connection AddLocalClient(std::shared_ptr<LocalConnection::Inbox> inbox);
  NetworkTraffic SumUp(NetworkTraffic NetworkConnection::*way) const;
  void RegisterHandlers();
  void ReceivePackets();
  void ReceiveLocalMessages();
  /// Returns the player's connection, and opens it if necessary. Null if the player may not join.
  Connection FindOrAccept(int player_id);
  void Remove(const Connection& conn);
  void RebuildObservers(NetworkComponent& object);
  void SendSpawnMessage(const Connection& conn, const NetworkComponent& object);
  /// If the client may send commands for the entity, informs the client of this permission. The
  /// entity must already be spawned on the client.
  static void SendOwner(const Connection& conn, const NetworkComponent& object);
  void OnCommand(const NetworkMessage& message);
  std::vector<NetworkComponent*>::const_iterator FindPlace(InstanceId net_id) const;
  /// Removes the entity from `objects_` without notifying the clients.
  void Forget(const NetworkComponent& object);

  NetworkManager& manager_;
  std::shared_ptr<INetworkTransport> transport_;
  NetworkMessageHandlers handlers_;
  std::vector<Connection> connections_;
  std::set<int> banned_players_;
  Connection local_client_;
  std::shared_ptr<LocalConnection::Inbox> local_inbox_;
  LocalConnection::Inbox local_messages_;

  std::vector<NetworkComponent*> objects_;
  uint32_t next_network_id_ = 1;
  NetworkWriter update_writer_;
  NetworkWriter payload_writer_;
  double time_ = 0;
};

}  // namespace Vantor
