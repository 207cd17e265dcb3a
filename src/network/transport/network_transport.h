#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Vantor {

struct ReceivedPacket {
  int PlayerId = 0;
  /// The player has left; the other fields are empty.
  bool HasLeft = false;
  /// Valid until the next call of the transport.
  std::span<const uint8_t> Bytes;
};

struct ReceivedMessage {
  int PlayerId = 0;
  std::string Text;
};

/// Sends whole packets between the members of a battle, which are identified by numbers. Only
/// called on the main thread.
class INetworkTransport {
 public:
  virtual ~INetworkTransport() = default;

  /// It has been installed.
  virtual void SetTransportReady() {}
  /// Packets can flow. Nothing is asked of it before.
  virtual bool IsTransportReady() const = 0;
  /// This process decides the battle.
  virtual bool IsServer() const = 0;
  virtual int GetServerPlayerId() const = 0;
  /// The member's id at the backend, which the relay has verified. Empty for others, and for
  /// members that have left.
  virtual std::string GetProvenId(int player_id) const = 0;

  /// Never blocks. Reliable packets arrive in the order in which they were sent. Others may be
  /// lost; none comes twice or after a newer one.
  virtual void SendTransport(int player_id, std::span<const uint8_t> bytes, bool is_reliable) = 0;
  /// Empty while nothing is waiting.
  virtual std::optional<ReceivedPacket> ReceiveTransport() = 0;

  // Texts beside the packets, always reliable. The battle itself has no use for them, and not every
  // transport has them.

  virtual void SendMessage(int player_id, std::string_view message) {
    static_cast<void>(player_id), static_cast<void>(message);
  }
  /// Empty while nothing is waiting.
  virtual std::optional<ReceivedMessage> ReceiveMessage() { return std::nullopt; }

  /// Once a frame, before packets are asked for.
  virtual void UpdateTransport() = 0;
  /// Sends all queued packets at once.
  virtual void FlushTransport() {}
  /// Leaves the battle. No other function may be called afterwards.
  virtual void DisconnectTransport() = 0;
  /// Sent and received.
  virtual int64_t GetTotalBytes() const = 0;
};

/// The transport of this process, which server and client share.
class NetworkTransport {
 public:
  /// Null outside of battles with a network.
  static const std::shared_ptr<INetworkTransport>& GetNetTransport() { return net_transport_; }
  static void SetNetTransport(std::shared_ptr<INetworkTransport> transport);

  /// Events of the transport may end the battle, and destroy the transport.
  static void Update();
  static void Flush();
  static void Shutdown();

 private:
  static inline std::shared_ptr<INetworkTransport> net_transport_;
};

}  // namespace Vantor
