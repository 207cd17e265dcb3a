#pragma once

#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "entities/component_base.h"
#include "entities/presence.h"
#include "network/replication/network_behavior.h"

namespace Vantor {

/// Makes an entity known to peers. What of it they share is up to its behaviours, which all peers
/// add in the same order: that of their state in messages.
class NetworkComponent final : public CustomComponent<NetworkComponent> {
 public:
  NetworkIdentity Identity;

  /// Null if the entity is not shared.
  static NetworkIdentity* FindIdentity(const Entity* entity);

  template <class T, class... Arguments>
  T& AddBehavior(Arguments&&... arguments) {
    auto behavior = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& added = *behavior;
    added.Initialize(*GetAttachedEntity(), Identity);
    behaviors_.push_back(std::move(behavior));
    return added;
  }
  /// The first of the class, or null.
  template <class T>
  T* GetBehavior() const {
    for (const auto& behavior : behaviors_) {
      if (auto* found = dynamic_cast<T*>(behavior.get())) return found;
    }
    return nullptr;
  }

  // To all behaviours, in their order.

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

  /// Whether a client may have a copy.
  bool OnCheckObserver(const NetworkConnection& conn) const;
  /// For a client that has no replica yet.
  void SerializeAllVars(NetworkWriter& writer) const;
  void DeserializeAllVars(NetworkReader& reader);
  /// Sends the changes since the last call; at most every `DEFAULT_SEND_INTERVAL` seconds, unless
  /// `is_urgent`. `now` is the server's time. False if there were none.
  bool NetUpdate(double now, bool is_urgent = false);
  void OnUpdateVars(NetworkReader& reader);
  /// Forwards the call to the behaviour that declares it; false if none does.
  bool Invoke(NetworkInvokeType type, uint32_t hash, NetworkReader& reader);

 private:
  static constexpr double DEFAULT_SEND_INTERVAL = 0.1;
  /// Frames that come as often do not come on the dot.
  static constexpr double TOLERANCE = 0.02;

  void OnDetached(Entity& entity) override;
  void SendState(Channels channel);

  /// Stops if the entity is destroyed, which the behaviours may cause.
  template <class... Parameters, class... Arguments>
  void Visit(void (NetworkBehavior::*call)(Parameters...), Arguments... arguments) {
    const Presence presence(*this);
    visits_++;
    for (size_t i = 0; presence && i < behaviors_.size(); i++) {
      ((*behaviors_[i]).*call)(arguments...);
    }
    if (--visits_ == 0) retired_.clear();
  }

  using Behaviors = std::vector<std::unique_ptr<NetworkBehavior>>;
  Behaviors behaviors_;
  /// Those of an entity that went while one of them ran.
  Behaviors retired_;
  int visits_ = 0;
  /// The behaviour of each call received so far.
  using Receiver = std::pair<uint32_t, NetworkBehavior*>;
  std::vector<Receiver> receivers_;
  double last_send_time_ = -DEFAULT_SEND_INTERVAL;
};

}  // namespace Vantor
