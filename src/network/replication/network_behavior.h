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

/// The kind of a call between a behaviour's replicas, by the message that carries it. Only commands
/// are sent to the server.
enum class NetworkInvokeType : uint8_t {
  Command = static_cast<uint8_t>(MsgType::Command),
  ClientRpc = static_cast<uint8_t>(MsgType::Rpc),
  /// Something has happened to the entity.
  SyncEvent = static_cast<uint8_t>(MsgType::SyncEvent),
  /// A change of a `SyncList`.
  SyncList = static_cast<uint8_t>(MsgType::SyncList)
};

/// Keeps one part of an entity's state the same in all simulations. The entity has a replica of it
/// in each of them: the player's actions are sent from his replica to the server's, and their
/// results from there to those of all clients.
///
/// Messages arrive between steps, with the client's simulation current. They are queued, and take
/// effect in `FixedUpdate`. To write one, see `declared_behavior.h`.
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

  /// When the entity has all its behaviours.
  virtual void Awake() {}
  /// Called before the entity is sent to clients.
  virtual void OnStartServer() {}
  /// Called when the initial state from the server was read.
  virtual void OnStartClient() {}
  /// From now on the player of this device controls the entity.
  virtual void OnStartLocalPlayer() {}
  /// This client may now send commands for an entity that is not its player's, or no longer may.
  virtual void OnStartAuthority() {}
  virtual void OnStopAuthority() {}
  virtual void OnNetworkDestroy() {}
  /// In each step of its simulation, in seconds.
  virtual void FixedUpdate(float dt) { static_cast<void>(dt); }
  /// In each frame.
  virtual void Update() {}

  // State is sent from the server to the clients: completely when the entity is spawned there,
  // later only changes. Each behaviour must read exactly the bytes that its replica has written,
  // since others follow.

  virtual void OnSerializeInitial(NetworkWriter& writer) const { static_cast<void>(writer); }
  virtual void OnDeserializeInitial(NetworkReader& reader) { static_cast<void>(reader); }
  /// `dirty_bits` may be 0.
  virtual void OnSerialize(NetworkWriter& writer, uint32_t dirty_bits) const;
  virtual void OnDeserialize(NetworkReader& reader);
  /// Whether this class has a call of that name and took it.
  virtual bool Invoke(NetworkInvokeType type, uint32_t hash, NetworkReader& reader);
  /// For state.
  virtual Channels GetNetworkChannel() const { return Channels::DefaultReliable; }

  /// On the server: whether the client may have a replica of the entity. All behaviours have to
  /// agree. When the answer changes, call `NetworkServer::RebuildObservers`.
  virtual bool OnCheckObserver(const NetworkConnection& conn) const {
    static_cast<void>(conn);
    return true;
  }

  /// On the server, when a client has got the first state of the entity: for what did not fit into
  /// that.
  virtual void OnObserverAdded(const std::shared_ptr<NetworkConnection>& conn) {
    static_cast<void>(conn);
  }
  /// On the server, before somebody new gets the whole state: what is not in the dirty bits yet
  /// would reach him twice.
  virtual void CollectChanges() {}
  uint32_t GetSyncVarDirtyBits() const { return dirty_bits_; }
  virtual void ClearAllDirtyBits() { dirty_bits_ = 0; }

 protected:
  Entity& GetEntity() const { return *entity_; }
  NetworkIdentity& GetIdentity() const { return *identity_; }
  bool IsServer() const { return identity_->IsServer(); }
  bool IsClient() const { return identity_->IsClient(); }
  bool IsLocalPlayer() const { return identity_->IsLocalPlayer(); }
  /// On a client, but led by somebody else.
  bool IsRemote() const { return IsClient() && !IsLocalPlayer(); }

  /// On the server, when a player has ordered what may not be.
  void LogRefusal(std::string_view order) const;

  void SetDirtyBit(uint32_t bit) {
    dirty_bits_ |= bit;
    identity_->HasChanged = true;
  }
  /// Sends the field with the next state if it has changed.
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
