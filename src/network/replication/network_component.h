#pragma once

#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "entities/component_base.h"
#include "entities/presence.h"
#include "network/replication/network_behavior.h"

namespace Vantor {

/// Replicates an entity by means of its network behaviours. All peers must add the behaviours in
/// the same order, since messages contain their states in this order.
class NetworkComponent final : public CustomComponent<NetworkComponent> {
 public:
  NetworkIdentity Identity;

  /// Null if the entity has no `NetworkComponent`.
  static NetworkIdentity* FindIdentity(const Entity* entity);

  template <class T, class... Arguments>
  T& AddBehavior(Arguments&&... arguments) {
    auto behavior = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& added = *behavior;
    added.Initialize(*GetAttachedEntity(), Identity);
    behaviors_.push_back(std::move(behavior));
    return added;
  }
  /// The first behaviour of this class, or null.
  template <class T>
  T* GetBehavior() const {
    for (const auto& behavior : behaviors_) {
      if (auto* found = dynamic_cast<T*>(behavior.get())) return found;
    }
    return nullptr;
  }

  // Each of these calls the function with the same name on all behaviours, in the order in which
  // the behaviours were added.

  void Awake() { Visit(&NetworkBehavior::Awake); }
  void FixedUpdate(float dt) { Visit(&NetworkBehavior::FixedUpdate, dt); }
  void Update() { Visit(&NetworkBehavior::Update); }
  void OnStartServer() { Visit(&NetworkBehavior::OnStartServer); }
  void OnStartClient() { Visit(&NetworkBehavior::OnStartClient); }
  void OnStartLocalPlayer() { Visit(&NetworkBehavior::OnStartLocalPlayer); }
  void OnStartAuthority() { Visit(&NetworkBehavior::OnStartAuthority); }
  void OnStopAuthority() { Visit(&NetworkBehavior::OnStopAuthority); }
  void OnNetworkDestroy() { Visit(&NetworkBehavior::OnNetworkDestroy); }
  void OnObserverAdded(const std::shared_ptr<NetworkConnection>& conn) {
    for (const auto& behavior : behaviors_) behavior->OnObserverAdded(conn);
  }

  /// Whether the client may have a replica of the entity.
  bool OnCheckObserver(const NetworkConnection& conn) const;
  /// Writes the complete state, for a client that has no replica yet.
  void SerializeAllVars(NetworkWriter& writer) const;
  void DeserializeAllVars(NetworkReader& reader);
  /// Sends unsent changes, but only about every `DEFAULT_SEND_INTERVAL` seconds. `is_urgent` lifts
  /// this limit. `now` is the server's time in seconds. Returns false if nothing was sent.
  bool NetUpdate(double now, bool is_urgent = false);
  void OnUpdateVars(NetworkReader& reader);
  /// Forwards a received remote call to the behaviour that declares the call. Returns false if no
  /// behaviour does.
  bool Invoke(NetworkInvokeType type, uint32_t hash, NetworkReader& reader);

 private:
  static constexpr double DEFAULT_SEND_INTERVAL = 0.1;
  /// An update may be sent up to this many seconds early, because the duration of frames varies.
  static constexpr double TOLERANCE = 0.02;

  void OnDetached(Entity& entity) override;
  void SendState(Channels channel);

  /// Calls a function of all behaviours. Stops if a behaviour destroys the entity.
  template <class... Parameters, class... Arguments>
  void Visit(void (NetworkBehavior::*call)(Parameters...), Arguments... arguments) {
    const Presence presence(*this);
    const Running running(*this);
    for (size_t i = 0; presence && i < behaviors_.size(); i++) {
      ((*behaviors_[i]).*call)(arguments...);
    }
  }

  /// Counts the running calls, and clears `retired_` when the last one ends, even by an exception.
  class Running {
   public:
    explicit Running(NetworkComponent& owner) : owner_(owner) { owner_.visits_++; }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;
    ~Running() {
      if (--owner_.visits_ == 0) owner_.retired_.clear();
    }

   private:
    NetworkComponent& owner_;
  };

  using Behaviors = std::vector<std::unique_ptr<NetworkBehavior>>;
  Behaviors behaviors_;
  /// The behaviours of a destroyed entity, kept until their running calls have ended.
  Behaviors retired_;
  int visits_ = 0;
  /// A cache for received remote calls: the hash of a call, and the behaviour that declares the
  /// call.
  using Receiver = std::pair<uint32_t, NetworkBehavior*>;
  std::vector<Receiver> receivers_;
  double last_send_time_ = -DEFAULT_SEND_INTERVAL;
};

}  // namespace Vantor
