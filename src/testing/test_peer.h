#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

#include "network/replication/network_utils.h"
#include "network/transport/network_transport.h"
#include "network/wire/network_message.h"
#include "network/wire/network_writer.h"

namespace Vantor {

/// Bytes that are written to a message unchanged.
struct RawBytes {
  std::span<const uint8_t> Bytes;

  void WriteTo(NetworkWriter& writer) const { writer.WriteRaw(Bytes); }
};

/// A member of a battle that can send any messages. Each message is a packet of its own.
class TestPeer {
 public:
  explicit TestPeer(std::shared_ptr<INetworkTransport> transport)
      : transport_(std::move(transport)) {}

  template <class... Values>
  void Say(int receiver, MsgType type, const Values&... values) {
    writer_.StartMessage(type);
    (writer_.Write(values), ...);
    writer_.FinishMessage();
    SayBytes(receiver, writer_.GetBytes());
  }
  /// Sends a command or a remote call by its name.
  template <class... Values>
  void Call(int receiver, MsgType type, std::string_view name, InstanceId net_id,
            const Values&... values) {
    Say(receiver, type, PackedUInt32(static_cast<uint32_t>(NetworkUtils::GetStringHash(name))),
        net_id, values...);
  }
  void SayBytes(int receiver, std::span<const uint8_t> packet) {
    transport_->SendTransport(receiver, packet, IsReliable);
  }

  bool IsReliable = true;

 private:
  std::shared_ptr<INetworkTransport> transport_;
  NetworkWriter writer_;
};

}  // namespace Vantor
