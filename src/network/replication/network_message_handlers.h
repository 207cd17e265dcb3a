#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>

#include "network/wire/network_message.h"

namespace Vantor {

/// What an end of a connection does with each type of message. It takes no other types.
class NetworkMessageHandlers {
 public:
  using Handler = std::function<void(const NetworkMessage&)>;

  /// In place of an earlier one.
  void RegisterHandler(MsgType type, Handler handler) { handlers_[type] = std::move(handler); }
  /// Takes a packet apart and hands out its messages in their order, up to the first that is
  /// refused. What a peer sends cannot do more harm than that; false if it could not be read.
  bool HandleBytes(const std::shared_ptr<NetworkConnection>& conn,
                   std::span<const uint8_t> bytes) const;

 private:
  void HandleReader(const std::shared_ptr<NetworkConnection>& conn, NetworkReader& reader) const;

  std::map<MsgType, Handler> handlers_;
};

}  // namespace Vantor
