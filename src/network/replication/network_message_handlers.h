#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>

#include "network/wire/network_message.h"

namespace Vantor {

/// One peer's handlers, by type of message. Messages of other types are refused.
class NetworkMessageHandlers {
 public:
  using Handler = std::function<void(const NetworkMessage&)>;

  /// Replaces an earlier one.
  void RegisterHandler(MsgType type, Handler handler) { handlers_[type] = std::move(handler); }
  /// Passes a packet's messages to their handlers in order, up to the first that is refused, and
  /// drops the rest. False if the packet is malformed.
  bool HandleBytes(const std::shared_ptr<NetworkConnection>& conn,
                   std::span<const uint8_t> bytes) const;

 private:
  void HandleReader(const std::shared_ptr<NetworkConnection>& conn, NetworkReader& reader) const;

  std::map<MsgType, Handler> handlers_;
};

}  // namespace Vantor
