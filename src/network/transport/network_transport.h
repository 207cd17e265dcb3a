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
  /// Whether this packet reports that the player has left. Then `Bytes` is empty.
  bool HasLeft = false;
  /// Valid until the next call of `ReceiveTransport`.
  std::span<const uint8_t> Bytes;
};

struct ReceivedMessage {
  int PlayerId = 0;
  std::string Text;
};

/// Sends whole packets between the members of a battle, which are identified by numbers. All
/// functions must be called on the main thread.
class INetworkTransport {
 public:
  virtual ~INetworkTransport() = default;

  /// Only called for the transport that was given to `BattleTransportManager::SetServerTransport`,
  /// when it becomes the transport of the process.
  virtual void SetTransportReady() {}
  /// Whether packets can be sent and received.
  virtual bool IsTransportReady() const = 0;
  /// Whether this process is the server.
  virtual bool IsServer() const = 0;
  virtual int GetServerPlayerId() const = 0;
  /// The id of the member's player account at the backend. Empty if the relay server hasn't
  /// verified the id, or if the member has left.
  virtual std::string GetProvenId(int player_id) const = 0;
  /// The number of other members, including those that haven't sent anything yet.
  virtual int GetPeerCount() const = 0;

  /// Never blocks. Reliable packets arrive in the order in which they were sent. Unreliable packets
  /// may be lost, but none arrives twice or after a newer one.
  virtual void SendTransport(int player_id, std::span<const uint8_t> bytes, bool is_reliable) = 0;
  /// Returns the next received packet; empty if there is none.
  virtual std::optional<ReceivedPacket> ReceiveTransport() = 0;

  // Text messages are always reliable. Some transports don't support them.

  virtual void SendMessage(int player_id, std::string_view message) {
    static_cast<void>(player_id), static_cast<void>(message);
  }
  /// Returns the next received message; empty if there is none.
  virtual std::optional<ReceivedMessage> ReceiveMessage() { return std::nullopt; }

  /// Updates the connection. Call this once per frame, before receiving packets.
  virtual void UpdateTransport() = 0;
  /// Sends all queued packets immediately.
  virtual void FlushTransport() {}
  /// Leaves the battle. No other function may be called afterwards.
  virtual void DisconnectTransport() = 0;
  /// The total number of sent and received bytes.
  virtual int64_t GetTotalBytes() const = 0;
};

/// Holds the transport of this process.
class NetworkTransport {
 public:
  /// Null outside of battles, and in battles that only run in this process.
  static const std::shared_ptr<INetworkTransport>& GetNetTransport() { return net_transport_; }
  static void SetNetTransport(std::shared_ptr<INetworkTransport> transport);

  /// Updates the connection of the current transport. This can end the battle, and destroy the
  /// transport.
  static void Update();
  static void Flush();
  static void Shutdown();

 private:
  static inline std::shared_ptr<INetworkTransport> net_transport_;
};

}  // namespace Vantor
