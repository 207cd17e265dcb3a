/*
 * Keeps the clients' connections, the spawned entities and, for each entity, its observers, which
 * are the connections that have been sent a replica. Per frame, Receive passes remote packets and
 * then the local client's messages to the registered handlers, and SendUpdates lets the entities
 * write their changes before it flushes the connections. RebuildObservers compares what each
 * client may see with the observers, and sends a spawn or hide message for each difference. New
 * entities are appended with rising net ids, so the entity list stays sorted and FindPlace can use
 * a binary search.
 */
#include "network/replication/network_server.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "entities/movement/location.h"
#include "network/replication/network_component.h"
#include "network/replication/network_manager.h"
#include "network/transport/network_transport.h"
#include "network/wire/network_reader.h"

namespace Vantor {

NetworkServer::NetworkServer(NetworkManager& manager, std::shared_ptr<INetworkTransport> transport)
    : manager_(manager), transport_(std::move(transport)) {
  RegisterHandlers();
}

void NetworkServer::RegisterHandlers() {
  RegisterHandler(MsgType::Command, [this](const NetworkMessage& message) { OnCommand(message); });
  RegisterHandler(MsgType::Ready, [this](const NetworkMessage& message) {
    // SetClientNotReady calls MaySayAgain, so that a Ready sent after it counts as a first one
    // again.
    if (message.Conn->IsFirst(message.Type)) manager_.OnServerReady(message.Conn);
  });
  RegisterHandler(MsgType::AddPlayer, [this](const NetworkMessage& message) {
    const auto request = message.Reader.Read<Messages::AddPlayerMessage>();
    if (request.PlayerControllerId == 0 && message.Conn->IsFirst(message.Type)) {
      manager_.OnServerAddPlayer(message.Conn, 0);
    }
  });
}

void NetworkServer::Shutdown() {
  for (const Connection& conn : connections_) {
    conn->FlushChannels();
    conn->Close();
  }
  connections_.clear();
  for (NetworkComponent* object : std::exchange(objects_, {})) {
    object->Identity.server_ = nullptr;
    object->Identity.observers_.clear();
  }
  local_client_ = nullptr;
  // ReceivePackets tests this pointer before each packet, so its loop ends when a handler or
  // callback has stopped the server.
  transport_ = nullptr;
}

void NetworkServer::Receive() {
  ReceivePackets();
  ReceiveLocalMessages();
}

void NetworkServer::SendUpdates(float dt) {
  time_ += dt;
  for (NetworkComponent* object : objects_) object->NetUpdate(time_);
  for (const Connection& conn : connections_) conn->FlushChannels();
}

void NetworkServer::ReceivePackets() {
  while (transport_ && transport_->IsTransportReady()) {
    const auto transport = transport_;
    const auto packet = transport->ReceiveTransport();
    if (!packet) return;
    if (!packet->HasLeft && packet->Bytes.empty()) continue;
    // The lookup must come before the ban is lifted. The last packet of a banned player then finds
    // no connection; with the ban already gone, it would open a new one for a player who has just
    // left.
    const Connection conn = FindOrAccept(packet->PlayerId);
    // The ban ends when the player has left, because another player may get the same number later.
    if (packet->HasLeft) banned_players_.erase(packet->PlayerId);
    if (!conn) continue;
    if (packet->HasLeft) {
      Remove(conn);
    } else if (!handlers_.HandleBytes(conn, packet->Bytes)) {
      Disconnect(conn);
    }
  }
}

void NetworkServer::ReceiveLocalMessages() {
  if (!local_client_) return;
  // The handlers read from a separate buffer. Messages that the client queues while they run go
  // into the inbox, which the swap has just emptied, and wait for the next call.
  std::swap(*local_inbox_, local_messages_);
  const Connection client = local_client_;
  handlers_.HandleBytes(client, local_messages_);
  local_messages_.clear();
}

NetworkServer::Connection NetworkServer::FindOrAccept(int player_id) {
  if (player_id < 0 || banned_players_.contains(player_id)) return nullptr;
  for (const Connection& conn : connections_) {
    if (conn->GetConnectionId() == player_id) return conn;
  }
  // The client in this process counts too: with it, seven of the eight places are left for remote
  // players.
  if (connections_.size() >= MAX_CONNECTIONS) return nullptr;
  Connection conn = std::make_shared<RemoteConnection>(transport_, player_id);
  connections_.push_back(conn);
  manager_.OnServerConnect(conn);
  return conn;
}

NetworkServer::Connection NetworkServer::AddLocalClient(
    std::shared_ptr<LocalConnection::Inbox> inbox) {
  // Each direction has its own inbox. The server's connection writes into the inbox that the
  // client passed in. The returned connection writes into local_inbox_, which ReceiveLocalMessages
  // empties.
  local_client_ = std::make_shared<LocalConnection>(std::move(inbox));
  local_inbox_ = std::make_shared<LocalConnection::Inbox>();
  connections_.push_back(local_client_);
  manager_.OnServerConnect(local_client_);
  return std::make_shared<LocalConnection>(local_inbox_);
}

void NetworkServer::Disconnect(const Connection& conn) {
  banned_players_.insert(conn->GetConnectionId());
  Remove(conn);
}

void NetworkServer::Remove(const Connection& conn) {
  const auto place = std::find(connections_.begin(), connections_.end(), conn);
  if (place == connections_.end()) return;
  // The parameter may refer to this very element, as when a caller passes GetConnections()[0].
  // After the erase it would no longer name the leaving client, so the code below uses its own
  // pointer.
  const Connection leaving = std::move(*place);
  connections_.erase(place);
  leaving->Close();
  for (NetworkComponent* object : objects_) std::erase(object->Identity.observers_, leaving);
  manager_.OnServerDisconnect(leaving);
}

void NetworkServer::Spawn(Entity& entity) {
  auto* object = entity.Get<NetworkComponent>();
  if (!object) {
    return Debug::LogErrorFormat(
        "SpawnObject {0} has no NetworkIdentity. Please add a NetworkIdentity to {0}", entity);
  }
  if (object->Identity.IsServer()) return;
  object->Identity.server_ = this;
  object->Identity.NetId = {next_network_id_++};
  objects_.push_back(object);
  // Runs before the observers are determined, so that changes made here are part of the first
  // spawn message.
  object->OnStartServer();
  RebuildObservers(*object);
}

void NetworkServer::RebuildObservers(Entity& entity) {
  auto* object = entity.Get<NetworkComponent>();
  if (object && object->Identity.GetServer() == this) RebuildObservers(*object);
}

void NetworkServer::RebuildObservers(NetworkComponent& object) {
  auto& observers = object.Identity.observers_;
  std::vector<Connection> added;
  for (const Connection& conn : connections_) {
    const bool may_see = conn->IsReady && object.OnCheckObserver(*conn);
    const auto place = std::ranges::find(observers, conn);
    // Nothing is sent if the client may see the entity and is listed, or neither. Calling this
    // again without a change therefore costs no messages.
    if (may_see == (place != observers.end())) continue;
    if (may_see) {
      added.push_back(conn);
    } else {
      observers.erase(place);
      conn->Send(MsgType::ObjectHide, Messages::ObjectDestroyMessage{object.Identity.NetId});
    }
  }
  if (added.empty()) return;
  // Send pending changes before adding the new clients. The complete state that the new clients
  // receive below already contains these changes.
  while (object.NetUpdate(time_, true)) {
  }
  for (const Connection& conn : added) {
    observers.push_back(conn);
    SendSpawnMessage(conn, object);
    SendOwner(conn, object);
    object.OnObserverAdded(conn);
  }
}

void NetworkServer::SendSpawnMessage(const Connection& conn, const NetworkComponent& object) {
  payload_writer_.Clear();
  object.SerializeAllVars(payload_writer_);
  Messages::ObjectSpawnMessage message;
  message.NetId = object.Identity.NetId;
  message.AssetId = object.Identity.AssetId;
  message.Payload = payload_writer_.GetBytes();
  if (const auto* location = object.GetAttachedEntity()->Get<LocationSimComponent>()) {
    message.Position = location->GetGroundPosition();
    message.Rotation = location->GetSimObject()->GetRotation();
  }
  conn->Send(MsgType::ObjectSpawn, message);
}

void NetworkServer::SendOwner(const Connection& conn, const NetworkComponent& object) {
  const NetworkIdentity& identity = object.Identity;
  if (identity.ClientAuthorityOwner != conn) return;
  if (conn->PlayerObject.Get() == object.GetAttachedEntity()) {
    conn->Send(MsgType::Owner, Messages::OwnerMessage{identity.NetId, 0});
  } else {
    conn->Send(MsgType::LocalClientAuthority,
               Messages::ClientAuthorityMessage{identity.NetId, true});
  }
}

void NetworkServer::SetClientOwner(Entity& entity, const Connection& conn) {
  auto* object = entity.Get<NetworkComponent>();
  if (!object || object->Identity.ClientAuthorityOwner == conn) return;
  NetworkIdentity& identity = object->Identity;
  // The exchange installs the new owner and yields the former one, who is told of the loss. A null
  // connection is not among the observers, so the grant at the end is then skipped.
  if (const Connection former = std::exchange(identity.ClientAuthorityOwner, conn)) {
    former->Send(MsgType::LocalClientAuthority,
                 Messages::ClientAuthorityMessage{identity.NetId, false});
  }
  // Informs the client that it may send commands for the entity. A client without a replica is
  // informed when the entity is spawned there.
  if (std::ranges::count(identity.observers_, conn) > 0) SendOwner(conn, *object);
}

void NetworkServer::UnSpawn(Entity& entity) {
  auto* object = entity.Get<NetworkComponent>();
  if (!object || object->Identity.GetServer() != this) return;
  object->OnNetworkDestroy();
  for (const Connection& conn : std::exchange(object->Identity.observers_, {})) {
    conn->Send(MsgType::ObjectDestroy, Messages::ObjectDestroyMessage{object->Identity.NetId});
  }
  // Forget searches by net id, so the id may be cleared only afterwards.
  Forget(*object);
  object->Identity.server_ = nullptr;
  object->Identity.NetId = {};
}

void NetworkServer::Destroy(Entity& entity) {
  UnSpawn(entity);
  manager_.Destroy(true, entity);
}

void NetworkServer::Forget(const NetworkComponent& object) {
  const auto place = FindPlace(object.Identity.NetId);
  // For an id that is not in the list, FindPlace gives the next higher one: with the ids 1, 2 and
  // 5, a search for 3 gives 5. Comparing the addresses keeps that other entity in the list.
  if (place != objects_.end() && *place == &object) objects_.erase(place);
}

std::vector<NetworkComponent*>::const_iterator NetworkServer::FindPlace(InstanceId net_id) const {
  return std::lower_bound(objects_.begin(), objects_.end(), net_id.Value,
                          [](const NetworkComponent* object, uint32_t id) {
                            return object->Identity.NetId.Value < id;
                          });
}

Entity* NetworkServer::FindLocalObject(InstanceId net_id) const {
  const auto place = FindPlace(net_id);
  return place != objects_.end() && (*place)->Identity.NetId == net_id
             ? (*place)->GetAttachedEntity()
             : nullptr;
}

void NetworkServer::SetClientReady(const Connection& conn) {
  if (conn->IsReady || conn->IsClosed()) return;
  conn->IsReady = true;
  for (NetworkComponent* object : objects_) RebuildObservers(*object);
}

void NetworkServer::SetClientNotReady(const Connection& conn) {
  if (!conn->IsReady) return;
  conn->IsReady = false;
  // Without this, the handler would ignore the client's next Ready, and the client would stay
  // without entities.
  conn->MaySayAgain(MsgType::Ready);
  for (NetworkComponent* object : objects_) RebuildObservers(*object);
  conn->Send(MsgType::NotReady, Messages::EmptyMessage());
}

void NetworkServer::AddPlayerForConnection(const Connection& conn, Entity& player) {
  // Readiness comes first, so that Spawn already sends the player's entity to this client.
  SetClientReady(conn);
  Spawn(player);
  auto* object = player.Get<NetworkComponent>();
  if (!object) return;
  // Must be set before SendOwner, which compares it with the entity to choose between the Owner
  // message and a plain grant of authority.
  conn->PlayerObject = &player;
  object->Identity.ClientAuthorityOwner = conn;
  SendOwner(conn, *object);
}

void NetworkServer::SendWriterToReady(const NetworkIdentity& identity, NetworkWriter& writer,
                                      Channels channel) {
  for (const Connection& conn : identity.GetObservers()) conn->SendWriter(writer, channel);
}

NetworkTraffic NetworkServer::SumUp(NetworkTraffic NetworkConnection::*way) const {
  NetworkTraffic sum;
  for (const Connection& conn : connections_) {
    // The member pointer selects StatsIn or StatsOut. A client's numbers drop out when it is
    // removed from the list, so the total can fall.
    sum.Add(((*conn).*way).Messages, ((*conn).*way).Bytes);
  }
  return sum;
}

void NetworkServer::OnCommand(const NetworkMessage& message) {
  // The hash and the net id come first. What is left in the reader holds the arguments, so it is
  // handed on to Invoke.
  const uint32_t hash = message.Reader.ReadPackedUInt32();
  const auto net_id = message.Reader.Read<InstanceId>();
  const Entity* entity = FindLocalObject(net_id);
  if (!entity) {
    return message.Conn->LogRefusal(
        Format("Instance not found when handling Command message [netId={0}]", net_id.Value));
  }
  auto& object = *entity->Get<NetworkComponent>();
  // Seeing an entity does not give the right to command it. A refusal is logged and the connection
  // stays open, since a command may still be under way when the server changes the owner.
  if (object.Identity.ClientAuthorityOwner != message.Conn) {
    return message.Conn->LogRefusal(
        Format("Command for object without authority [netId={0}]", net_id.Value));
  }
  if (!object.Invoke(NetworkInvokeType::Command, hash, message.Reader)) {
    message.Conn->LogRefusal(
        Format("Found no receiver for incoming [Command:{0}] [netId={1}]", hash, net_id.Value));
  }
}

}  // namespace Vantor
