#pragma once

#include "platform/text/enum_table.h"

namespace Pellix {

/// What this process is in a battle. A host is its server and a client at once.
PELLIX_ENUM(NetworkMode, None, Server, Client, Host);

/// Says which of the two simulations take part in a battle, and which of them decides.
class NetworkManager {
 public:
  /// Is the current one from now on, until another is made or it goes.
  NetworkManager() { current_ = this; }
  NetworkManager(const NetworkManager&) = delete;
  NetworkManager& operator=(const NetworkManager&) = delete;
  virtual ~NetworkManager() {
    if (current_ == this) current_ = nullptr;
  }

  /// Null outside of battles.
  static NetworkManager* GetCurrent() { return current_; }
  /// `None` outside of battles.
  static NetworkMode GetCurrentMode() { return current_ ? current_->mode_ : NetworkMode::None; }

  static bool NeedsSim(bool is_client_sim) {
    const NetworkMode mode = GetCurrentMode();
    return mode == NetworkMode::Host || is_client_sim == (mode != NetworkMode::Server);
  }
  static bool IsAuthoritativeSim(bool is_client_sim) {
    const NetworkMode mode = GetCurrentMode();
    return mode != NetworkMode::Client && is_client_sim == (mode == NetworkMode::None);
  }

  NetworkMode GetNetworkMode() const { return mode_; }
  void SetNetworkMode(NetworkMode mode) { mode_ = mode; }

 private:
  static inline NetworkManager* current_ = nullptr;
  NetworkMode mode_ = NetworkMode::None;
};

}  // namespace Pellix
