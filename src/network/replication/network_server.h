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

  /// Without a transport it serves only clients of this process. `manager` is told what happens,
  /// and must outlive it.
  NetworkServer(NetworkManager& manager, std::shared_ptr<INetworkTransport> transport);
  ~NetworkServer() { Shutdown(); }

  /// Serves nobody any more. May happen while it tells the manager something.
  void Shutdown();
  /// Takes what clients have said so far.
  void Receive();
  /// Tells them what has changed. Once a frame, in seconds.
  void Tell(float dt);
  /// For messages of the game itself.
  void RegisterHandler(MsgType type, NetworkMessageHandlers::Handler handler) {
    handlers_.RegisterHandler(type, std::move(handler));
  }

  // Entities. They have their behaviours when they come here. Net ids rise from 1, and all goes in
  // their order.

  void Spawn(Entity& entity);
  /// Clients destroy their copies. Harmless for an entity that is not here.
  void UnSpawn(Entity& entity);
  /// The same, and the manager destroys the entity.
  void Destroy(Entity& entity);
  Entity* FindLocalObject(InstanceId net_id) const;
  /// Asks anew who may see the entity. Whoever no longer may loses his copy.
  void RebuildObservers(Entity& entity);
  /// Hands an entity that nobody plays over to a client, whose commands it takes from now on; to
  /// nobody with null.
  void SetClientOwner(Entity& entity, const Connection& conn);
  void SpawnWithClientAuthority(Entity& entity, const Connection& conn) {
    Spawn(entity);
    SetClientOwner(entity, conn);
  }

  // Players

  /// Sends all that the client may see.
  void SetClientReady(const Connection& conn);
  /// Takes that back until the client says again that it is ready: both begin anew.
  void SetClientNotReady(const Connection& conn);
  void SetAllClientsNotReady() {
    for (const Connection& conn : connections_) SetClientNotReady(conn);
  }
  /// Spawns the entity if that has not been done. From now on the client leads it.
  void AddPlayerForConnection(const Connection& conn, Entity& player);
  /// The same for somebody who leads another one, and may still send commands for that.
  void ReplacePlayerForConnection(const Connection& conn, Entity& player) {
    AddPlayerForConnection(conn, player);
  }

  // Messages

  template <class Message>
  void SendToAll(MsgType type, const Message& message) {
    for (const Connection& conn : connections_) conn->Send(type, message);
  }
  /// To everybody who has a copy of the entity.
  static void SendWriterToReady(const NetworkIdentity& identity, NetworkWriter& writer,
                                Channels channel);
  /// For one message at a time.
  NetworkWriter& GetUpdateWriter() { return update_writer_; }
  /// The members may leave while they are told something.
  const std::vector<Connection>& GetConnections() const { return connections_; }
  /// Of all who are connected, since they are: what they have said, and been told.
  NetworkTraffic GetStatsIn() const { return SumUp(&NetworkConnection::StatsIn); }
  NetworkTraffic GetStatsOut() const { return SumUp(&NetworkConnection::StatsOut); }
  /// Closes the connection, and takes nothing from that member again.
  void Disconnect(const Connection& conn);

 private:
  friend class NetworkComponent;
  friend class NetworkClient;

  /// For a client in this process; gives it the way to this end.
  Connection AddLocalClient(std::shared_ptr<LocalConnection::Inbox> inbox);
  NetworkTraffic SumUp(NetworkTraffic NetworkConnection::*way) const;
  void RegisterHandlers();
  void ReceivePackets();
  void ReceiveLocalMessages();
  /// Null for somebody who may not come.
  Connection FindOrAccept(int player_id);
  void Remove(const Connection& conn);
  void RebuildObservers(NetworkComponent& object);
  void SendSpawnMessage(const Connection& conn, const NetworkComponent& object);
  /// After the entity itself: that the client leads it, if so.
  static void SendOwner(const Connection& conn, const NetworkComponent& object);
  void OnCommand(const NetworkMessage& message);
  std::vector<NetworkComponent*>::const_iterator FindPlace(InstanceId net_id) const;
  /// The entity goes without a word to the clients.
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
