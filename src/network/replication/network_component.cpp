/*
 * Replicates an entity by running its behaviours in a fixed order, so that the position in a
 * message tells whose state comes next. On the server, `NetUpdate` decides when and on which
 * channels to send, and `SendState` writes one message for each channel with changes. The
 * receiving peer reads it with `OnUpdateVars`, while `Invoke` routes remote calls. `OnDetached`
 * resets everything for the next entity.
 */
#include "network/replication/network_component.h"

#include <algorithm>

#include "network/replication/client_scene.h"
#include "network/replication/network_server.h"
#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

void NetworkBehavior::LogRefusal(std::string_view order) const {
  if (const auto& owner = identity_->ClientAuthorityOwner) {
    owner->LogRefusal(Format("[Server] Refused {0} netId:{1}", order, identity_->NetId.Value));
  }
}

// Default implementations, for behaviours without replicated state or calls.

void NetworkBehavior::OnSerialize(NetworkWriter& writer, uint32_t) const {
  // An empty set of changes still has to be written, because the default `OnDeserialize` reads one
  // number. Otherwise, the states of later behaviours would be read from the wrong place.
  writer.WritePackedUInt32(0);
}

void NetworkBehavior::OnDeserialize(NetworkReader& reader) { reader.ReadPackedUInt32(); }

bool NetworkBehavior::Invoke(NetworkInvokeType, uint32_t, NetworkReader&) { return false; }

NetworkIdentity* NetworkComponent::FindIdentity(const Entity* entity) {
  auto* component = entity ? entity->Get<NetworkComponent>() : nullptr;
  return component ? &component->Identity : nullptr;
}

// Each behaviour can veto. An entity without behaviours is visible to the client unless it is
// `ServerOnly`.
bool NetworkComponent::OnCheckObserver(const NetworkConnection& conn) const {
  return !Identity.ServerOnly && std::ranges::all_of(behaviors_, [&](const auto& behavior) {
    return behavior->OnCheckObserver(conn);
  });
}

void NetworkComponent::SerializeAllVars(NetworkWriter& writer) const {
  for (const auto& behavior : behaviors_) behavior->OnSerializeInitial(writer);
}

void NetworkComponent::DeserializeAllVars(NetworkReader& reader) {
  for (const auto& behavior : behaviors_) behavior->OnDeserializeInitial(reader);
}

bool NetworkComponent::NetUpdate(double now, bool is_urgent) {
  // At 33 ms per frame, the third frame comes 0.099 s after the last update. It passes the limit
  // of 0.1 - 0.02 = 0.08 s, whereas a strict 0.1 s would delay the update until 0.132 s.
  const bool is_due =
      Identity.HasChanged && now - last_send_time_ >= DEFAULT_SEND_INTERVAL - TOLERANCE;
  if (!is_urgent && !is_due) return false;
  Identity.HasChanged = false;
  std::array<bool, 2> is_dirty{};  // One for each channel.
  for (const auto& behavior : behaviors_) {
    if (is_urgent) behavior->CollectChanges();
    if (behavior->GetSyncVarDirtyBits() != 0) {
      is_dirty[static_cast<size_t>(behavior->GetNetworkChannel())] = true;
    }
  }
  for (const Channels channel : {Channels::DefaultReliable, Channels::DefaultUnreliable}) {
    if (!is_dirty[static_cast<size_t>(channel)]) continue;
    SendState(channel);
    last_send_time_ = now;
  }
  return is_dirty[0] || is_dirty[1];
}

void NetworkComponent::SendState(Channels channel) {
  NetworkWriter& writer = Identity.GetServer()->GetUpdateWriter();
  writer.StartMessage(MsgType::UpdateVars);
  writer.Write(Identity.NetId);
  for (const auto& behavior : behaviors_) {
    // Behaviours that send their changes on a different channel write no changes into this message.
    const bool is_due = behavior->GetNetworkChannel() == channel;
    behavior->OnSerialize(writer, is_due ? behavior->GetSyncVarDirtyBits() : 0);
    // Behaviours on the other channel keep their dirty bits, since their changes aren't in this
    // message and would be lost.
    if (is_due) behavior->ClearAllDirtyBits();
  }
  NetworkServer::SendWriterToReady(Identity, writer, channel);
}

void NetworkComponent::OnUpdateVars(NetworkReader& reader) {
  for (const auto& behavior : behaviors_) behavior->OnDeserialize(reader);
}

bool NetworkComponent::Invoke(NetworkInvokeType type, uint32_t hash, NetworkReader& reader) {
  // The cached pointers don't own the behaviours, so this list must be cleared whenever
  // `behaviors_` is.
  const auto known = std::ranges::find(receivers_, hash, &Receiver::first);
  if (known != receivers_.end()) return known->second->Invoke(type, hash, reader);
  for (const auto& behavior : behaviors_) {
    if (!behavior->Invoke(type, hash, reader)) continue;
    receivers_.emplace_back(hash, behavior.get());
    return true;
  }
  return false;
}

void NetworkComponent::OnDetached(Entity&) {
  // The server and the client must forget the component before `Identity` is reset below, which
  // drops the pointers to them.
  if (NetworkServer* server = Identity.GetServer()) server->Forget(*this);
  if (ClientScene* client = Identity.GetClient()) client->Forget(*this);
  if (visits_ > 0) {
    // A behaviour may destroy its entity from within a call made by `Visit`. Deleting it now would
    // free the object whose function is still running.
    for (auto& behavior : behaviors_) retired_.push_back(std::move(behavior));
  }
  behaviors_.clear();
  receivers_.clear();
  Identity = {};
  last_send_time_ = -DEFAULT_SEND_INTERVAL;
}

}  // namespace Vantor
