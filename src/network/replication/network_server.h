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

/// The end that decides: it makes entities known to the clients that are ready and may see them,
/// keeps their copies up to date, and takes commands from whoever leads an entity. Whoever sends it
/// something that cannot be read is shown the door.
class NetworkServer {
 public:
  using Connection = std::shared_ptr<NetworkConnection>;
  static constexpr int MAX_CONNECTIONS = 8;

  /// Without a transport it serves only clients of this process. `manager` gets the callbacks, and
  /// must outlive it.
  NetworkServer(NetworkManager& manager, std::shared_ptr<INetworkTransport> transport);
  ~NetworkServer() { Shutdown(); }

  /// Stops serving. May be called within the manager's callbacks.
  void Shutdown();
  /// Handles the messages that clients have sent.
  void Receive();
  /// Tells them what has changed. Once a frame, in seconds.
  void Tell(float dt);
  /// For messages of the game itself.
  void RegisterHandler(MsgType type, NetworkMessageHandlers::Handler handler) {
    handlers_.RegisterHandler(type, std::move(handler));
  }

  // Entities. They must have their behaviours before they are spawned. Net ids count up from 1, and
  // entities are handled in their order.

  void Spawn(Entity& entity);
  /// Clients destroy their replicas. Ignored for an entity that is not spawned.
  void UnSpawn(Entity& entity);
  /// The same, and the manager destroys the entity.
  void Destroy(Entity& entity);
  Entity* FindLocalObject(InstanceId net_id) const;
  /// Determines again which clients may see the entity. Others lose their replica.
  void RebuildObservers(Entity& entity);
  /// Lets only this client send commands for an entity that is no player's; with null, no client.
  void SetClientOwner(Entity& entity, const Connection& conn);
  void SpawnWithClientAuthority(Entity& entity, const Connection& conn) {
    Spawn(entity);
    SetClientOwner(entity, conn);
  }

  // Players

  /// Sends all that the client may see.
  void SetClientReady(const Connection& conn);
  /// Revokes that until the client reports again that it is ready: both then start from scratch.
  void SetClientNotReady(const Connection& conn);
  void SetAllClientsNotReady() {
    for (const Connection& conn : connections_) SetClientNotReady(conn);
  }
  /// Spawns the entity if that has not been done. From now on the client leads it.
  void AddPlayerForConnection(const Connection& conn, Entity& player);
  /// The same for a client that controls another entity, for which it may still send commands.
  void ReplacePlayerForConnection(const Connection& conn, Entity& player) {
    AddPlayerForConnection(conn, player);
  }

  // Messages

  template <class Message>
  void SendToAll(MsgType type, const Message& message) {
    for (const Connection& conn : connections_) conn->Send(type, message);
  }
  /// Sends to all clients that have a replica of the entity.
  static void SendWriterToReady(const NetworkIdentity& identity, NetworkWriter& writer,
                                Channels channel);
  /// For one message at a time.
  NetworkWriter& GetUpdateWriter() { return update_writer_; }
  /// Clients may disconnect while they are sent something.
  const std::vector<Connection>& GetConnections() const { return connections_; }
  /// Totals of all present connections, since each was opened.
  NetworkTraffic GetStatsIn() const { return SumUp(&NetworkConnection::StatsIn); }
  NetworkTraffic GetStatsOut() const { return SumUp(&NetworkConnection::StatsOut); }
  /// Closes the connection, and ignores that member from then on.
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
  /// Null if the player may not join.
  Connection FindOrAccept(int player_id);
  void Remove(const Connection& conn);
  void RebuildObservers(NetworkComponent& object);
  void SendSpawnMessage(const Connection& conn, const NetworkComponent& object);
  /// After the entity itself: that the client leads it, if so.
  static void SendOwner(const Connection& conn, const NetworkComponent& object);
  void OnCommand(const NetworkMessage& message);
  std::vector<NetworkComponent*>::const_iterator FindPlace(InstanceId net_id) const;
  /// Removes the entity without notifying the clients.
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
