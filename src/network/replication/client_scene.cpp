/*
 * Keeps a client's replicas in step with the server. The handlers registered here read a net id,
 * look up the replica in the sorted `objects_` and let it process the rest of the message. A spawn
 * fills that list, and until then other messages for the id find no target. Only ownership is
 * remembered, in `pending_owner_id_`, until the spawn arrives. Commands need `ready_connection_`,
 * so `Ready` must come before `AddPlayer`.
 */
#include "network/replication/client_scene.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "entities/movement/location.h"
#include "network/replication/network_component.h"
#include "network/replication/network_manager.h"
#include "network/wire/network_reader.h"

namespace Vantor {

// Compares a replica with a bare id, as `std::lower_bound` needs. `objects_` stays sorted only
// while the ids of its entries don't change.
static bool IsBefore(const NetworkComponent* object, InstanceId net_id) {
  return object->Identity.NetId.Value < net_id.Value;
}

void ClientScene::RegisterSystemHandlers(NetworkMessageHandlers& handlers) {
  const auto handle = [&](MsgType type, void (ClientScene::*handler)(const NetworkMessage&)) {
    handlers.RegisterHandler(
        type, [this, handler](const NetworkMessage& message) { (this->*handler)(message); });
  };
  handle(MsgType::ObjectSpawn, &ClientScene::OnObjectSpawn);
  handle(MsgType::ObjectDestroy, &ClientScene::OnObjectDestroy);
  // For this client, a hidden entity is the same as a destroyed one. It gets a new replica if it
  // is spawned again.
  handle(MsgType::ObjectHide, &ClientScene::OnObjectDestroy);
  handle(MsgType::UpdateVars, &ClientScene::OnUpdateVars);
  handle(MsgType::Rpc, &ClientScene::OnCall);
  handle(MsgType::SyncEvent, &ClientScene::OnCall);
  handle(MsgType::SyncList, &ClientScene::OnCall);
  handle(MsgType::Owner, &ClientScene::OnOwner);
  handle(MsgType::LocalClientAuthority, &ClientScene::OnClientAuthority);
  handle(MsgType::NotReady, &ClientScene::OnNotReady);
}

void ClientScene::Ready(const std::shared_ptr<NetworkConnection>& conn) {
  if (ready_connection_) {
    return Debug::LogError("A connection has already been set as ready. There can only be one.");
  }
  ready_connection_ = conn;
  conn->Send(MsgType::Ready, Messages::EmptyMessage());
}

void ClientScene::AddPlayer() {
  if (ready_connection_) ready_connection_->Send(MsgType::AddPlayer, Messages::AddPlayerMessage());
}

void ClientScene::Shutdown() {
  ready_connection_ = nullptr;
  // The replicas live on, so their pointers back to this scene must be cleared, or they would
  // dangle once the destructor has run.
  for (NetworkComponent* object : std::exchange(objects_, {})) object->Identity.client_ = nullptr;
  local_player_ = nullptr;
  pending_owner_id_ = {};
}

NetworkComponent* ClientScene::Find(InstanceId net_id) const {
  const auto place = std::lower_bound(objects_.begin(), objects_.end(), net_id, IsBefore);
  // The search finds the first id that isn't smaller, so the match must be checked: with ids 3, 7
  // and 9, a search for 5 lands on 7 and gives null.
  return place != objects_.end() && (*place)->Identity.NetId == net_id ? *place : nullptr;
}

Entity* ClientScene::FindLocalObject(InstanceId net_id) const {
  const NetworkComponent* object = Find(net_id);
  return object ? object->GetAttachedEntity() : nullptr;
}

void ClientScene::OnObjectSpawn(const NetworkMessage& message) {
  const auto spawn = message.Reader.Read<Messages::ObjectSpawnMessage>();
  NetworkReader payload(spawn.Payload);
  // A repeated spawn of a known id updates the existing replica with the full state, without a
  // second `OnStartClient`.
  if (NetworkComponent* known = Find(spawn.NetId)) {
    if (auto* location = known->GetAttachedEntity()->Get<LocationSimComponent>()) {
      location->MoveTo(spawn.Position);
      location->GetSimObject()->SetRotation(spawn.Rotation);
    }
    return known->DeserializeAllVars(payload);
  }

  const std::optional<NetworkBlueprint> blueprint = manager_.GetBlueprint(spawn.AssetId);
  if (!blueprint) {
    return Debug::LogErrorFormat("Failed to spawn server object assetId:{0}, netId:{1}",
                                 spawn.AssetId.ToText(), spawn.NetId.Value);
  }
  Entity* entity = manager_.Instantiate(false, *blueprint, spawn.Position, spawn.Rotation);
  auto* object = entity ? entity->Get<NetworkComponent>() : nullptr;
  if (!object) {
    return Debug::LogErrorFormat("Client object spawned for {0} does not have a NetworkIdentity",
                                 spawn.AssetId.ToText());
  }
  object->Identity.NetId = spawn.NetId;
  object->Identity.client_ = this;
  objects_.insert(std::lower_bound(objects_.begin(), objects_.end(), spawn.NetId, IsBefore),
                  object);
  // The state must be read before `OnStartClient`, which may rely on it. `SetLocalPlayer` comes
  // last, so that `OnStartLocalPlayer` finds a replica that has already started.
  object->DeserializeAllVars(payload);
  object->OnStartClient();
  if (spawn.NetId == pending_owner_id_) SetLocalPlayer(*object);
}

void ClientScene::OnObjectDestroy(const NetworkMessage& message) {
  const auto net_id = message.Reader.Read<InstanceId>();
  NetworkComponent* object = Find(net_id);
  if (!object) {
    return Debug::LogWarningFormat("Did not find target for destroy message for {0}", net_id.Value);
  }
  object->OnNetworkDestroy();
  manager_.Destroy(false, *object->GetAttachedEntity());
}

void ClientScene::OnUpdateVars(const NetworkMessage& message) {
  const auto net_id = message.Reader.Read<InstanceId>();
  if (NetworkComponent* object = Find(net_id)) return object->OnUpdateVars(message.Reader);
  Debug::LogWarningFormat("Did not find target for sync message netId:{0}", net_id.Value);
}

void ClientScene::OnCall(const NetworkMessage& message) {
  const uint32_t hash = message.Reader.ReadPackedUInt32();
  const auto net_id = message.Reader.Read<InstanceId>();
  // A remote call on the unreliable channel may arrive before its entity was spawned, or after the
  // entity's destruction. Such a call is ignored.
  NetworkComponent* object = Find(net_id);
  // The cast works because `NetworkInvokeType` takes its values from `MsgType`, and `OnCall` is
  // registered only for types that have a counterpart there.
  const auto type = static_cast<NetworkInvokeType>(message.Type);
  if (object && !object->Invoke(type, hash, message.Reader)) {
    message.Conn->LogRefusal(Format("Found no receiver for incoming [{0}:{1}] [netId={2}]",
                                    EnumTable<MsgType>::GetName(message.Type), hash, net_id.Value));
  }
}

void ClientScene::OnClientAuthority(const NetworkMessage& message) {
  const auto change = message.Reader.Read<Messages::ClientAuthorityMessage>();
  NetworkComponent* object = Find(change.NetId);
  if (!object) return;
  // The flag changes before the callback runs, so the behaviours already see the new authority
  // there.
  object->Identity.has_authority_ = change.Authority;
  change.Authority ? object->OnStartAuthority() : object->OnStopAuthority();
}

void ClientScene::OnNotReady(const NetworkMessage& message) {
  // From now on `DeclaredBehavior::CallOn` drops commands, as there is no ready connection. The
  // replicas stay, and `Ready` may be called again.
  ready_connection_ = nullptr;
  manager_.OnClientNotReady(message.Conn);
}

void ClientScene::OnOwner(const NetworkMessage& message) {
  const auto owner = message.Reader.Read<Messages::OwnerMessage>();
  if (local_player_) {
    NetworkIdentity& former = local_player_->Identity;
    former.is_local_player_ = former.has_authority_ = false;
  }
  local_player_ = nullptr;
  // If owner id 12 arrives before entity 12 was spawned, `Find` gives null and the id stays
  // pending until `OnObjectSpawn` picks it up.
  pending_owner_id_ = owner.NetId;
  if (NetworkComponent* object = Find(owner.NetId)) SetLocalPlayer(*object);
}

void ClientScene::SetLocalPlayer(NetworkComponent& player) {
  pending_owner_id_ = {};
  local_player_ = &player;
  player.Identity.is_local_player_ = player.Identity.has_authority_ = true;
  player.OnStartLocalPlayer();
}

// Must run before the component's memory is freed, because `objects_` and `local_player_` are
// plain pointers that don't keep it alive.
void ClientScene::Forget(const NetworkComponent& object) {
  std::erase(objects_, &object);
  if (local_player_ == &object) local_player_ = nullptr;
}

}  // namespace Vantor
