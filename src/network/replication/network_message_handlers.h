#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>

#include "network/wire/network_message.h"

namespace Vantor {

/// The functions that handle received messages, one for each type of message. Messages without a
/// handler are refused.
class NetworkMessageHandlers {
 public:
  using Handler = std::function<void(const NetworkMessage&)>;

  /// Replaces an earlier handler for the same type.
  void RegisterHandler(MsgType type, Handler handler) { handlers_[type] = std::move(handler); }
  /// Passes a packet's messages to their handlers in order. After a malformed message, or one
  /// without a handler, the rest of the packet is ignored. Returns false if the packet is
  /// malformed.
  bool HandleBytes(const std::shared_ptr<NetworkConnection>& conn,
                   std::span<const uint8_t> bytes) const;

 private:
  void HandleReader(const std::shared_ptr<NetworkConnection>& conn, NetworkReader& reader) const;

  std::map<MsgType, Handler> handlers_;
};

}  // namespace Vantor
