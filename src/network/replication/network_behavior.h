#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "core/vantor.h"
#include "network/replication/network_connection.h"
#include "network/replication/network_identity.h"
#include "network/wire/network_message.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NetworkReader;
class NetworkWriter;

/// The kinds of calls between a behaviour's replicas. Each kind has its own type of message.
/// Commands are sent from a client to the server, all other kinds from the server to clients.
enum class NetworkInvokeType : uint8_t {
  Command = static_cast<uint8_t>(MsgType::Command),
  ClientRpc = static_cast<uint8_t>(MsgType::Rpc),
  /// An event about an entity, which the server sends to all clients that have a replica.
  SyncEvent = static_cast<uint8_t>(MsgType::SyncEvent),
  /// A change of a `SyncList`.
  SyncList = static_cast<uint8_t>(MsgType::SyncList)
};

/// Replicates one part of an entity's state. The server and each client have their own replica of
/// the entity. Clients send their player's actions to the server. The server sends the results to
/// all clients.
///
/// Messages are received between simulation steps. Behaviours must store received changes, and
/// apply them in `FixedUpdate`. `declared_behavior.h` shows how to write a behaviour.
class NetworkBehavior {
 public:
  NetworkBehavior() = default;
  NetworkBehavior(const NetworkBehavior&) = delete;
  NetworkBehavior& operator=(const NetworkBehavior&) = delete;
  virtual ~NetworkBehavior() = default;

  /// Called by the entity's `NetworkComponent`.
  void Initialize(Entity& entity, NetworkIdentity& identity) {
    entity_ = &entity, identity_ = &identity;
  }

  /// Called when the entity has all its behaviours.
  virtual void Awake() {}
  /// Called before the entity is sent to clients.
  virtual void OnStartServer() {}
  /// Called when the initial state from the server was read.
  virtual void OnStartClient() {}
  /// Called when the player of this device gets control of the entity.
  virtual void OnStartLocalPlayer() {}
  /// Called when the server permits or forbids this client to send commands for the entity. For the
  /// player's own entity, only `OnStartLocalPlayer` is called.
  virtual void OnStartAuthority() {}
  virtual void OnStopAuthority() {}
  virtual void OnNetworkDestroy() {}
  /// Called in each simulation step. `dt` is in seconds.
  virtual void FixedUpdate(float dt) { static_cast<void>(dt); }
  /// Called in each frame, only on clients.
  virtual void Update() {}

  // The server sends the complete state when the entity is spawned on a client, and later only
  // changes. Each behaviour must read exactly the bytes that its replica has written.

  virtual void OnSerializeInitial(NetworkWriter& writer) const { static_cast<void>(writer); }
  virtual void OnDeserializeInitial(NetworkReader& reader) { static_cast<void>(reader); }
  /// Writes the fields whose bits are set in `dirty_bits`, which may be 0.
  virtual void OnSerialize(NetworkWriter& writer, uint32_t dirty_bits) const;
  virtual void OnDeserialize(NetworkReader& reader);
  /// Runs the call that `hash` identifies, with the arguments in `reader`. Returns false if this
  /// class has no such call.
  virtual bool Invoke(NetworkInvokeType type, uint32_t hash, NetworkReader& reader);
  /// The channel, reliable or unreliable, on which the server sends changes of this behaviour's
  /// state.
  virtual Channels GetNetworkChannel() const { return Channels::DefaultReliable; }

  /// On the server: whether the client may see the entity. The entity is spawned on the client only
  /// if all its behaviours return true. When the result changes, call
  /// `NetworkServer::RebuildObservers`.
  virtual bool OnCheckObserver(const NetworkConnection& conn) const {
    static_cast<void>(conn);
    return true;
  }

  /// Called on the server after the entity's initial state was sent to a client. Send data here
  /// that doesn't fit into the initial state.
  virtual void OnObserverAdded(const std::shared_ptr<NetworkConnection>& conn) {
    static_cast<void>(conn);
  }
  /// Called on the server before the complete state is sent to a new client. Mark all unsent
  /// changes as dirty here, so that they are sent to the other clients immediately. The new client
  /// must not receive these changes, because the complete state already contains them.
  virtual void CollectChanges() {}
  uint32_t GetSyncVarDirtyBits() const { return dirty_bits_; }
  virtual void ClearAllDirtyBits() { dirty_bits_ = 0; }

 protected:
  Entity& GetEntity() const { return *entity_; }
  NetworkIdentity& GetIdentity() const { return *identity_; }
  bool IsServer() const { return identity_->IsServer(); }
  bool IsClient() const { return identity_->IsClient(); }
  bool IsLocalPlayer() const { return identity_->IsLocalPlayer(); }
  /// True on clients, unless this device's player controls the entity.
  bool IsRemote() const { return IsClient() && !IsLocalPlayer(); }

  /// On the server: logs that a player has sent a forbidden order.
  void LogRefusal(std::string_view order) const;

  void SetDirtyBit(uint32_t bit) {
    dirty_bits_ |= bit;
    identity_->HasChanged = true;
  }
  /// Sets the field to `value`. If that changes the field, it is sent with the next state update.
  template <class T>
  void SetSyncVar(T& field, const T& value, uint32_t dirty_bit) {
    if (field == value) return;
    field = value;
    SetDirtyBit(dirty_bit);
  }

 private:
  Entity* entity_ = nullptr;
  NetworkIdentity* identity_ = nullptr;
  uint32_t dirty_bits_ = 0;
};

}  // namespace Vantor
