#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <set>
#include <span>
#include <string_view>
#include <vector>

#include "entities/entity.h"
#include "network/wire/network_message.h"
#include "network/wire/network_writer.h"

namespace Vantor {

class INetworkTransport;

/// The ways of sending messages. Unreliable messages may get lost.
enum class Channels : uint8_t { DefaultReliable, DefaultUnreliable };

/// The number and size of the messages in one direction.
struct NetworkTraffic {
  int64_t Messages = 0;
  int64_t Bytes = 0;

  void Add(int64_t messages, int64_t bytes) { Messages += messages, Bytes += bytes; }
};

/// A connection to a peer (another member of the battle). A closed connection may still be
/// referenced, but sends nothing.
class NetworkConnection {
 public:
  NetworkConnection() = default;
  NetworkConnection(const NetworkConnection&) = delete;
  NetworkConnection& operator=(const NetworkConnection&) = delete;
  virtual ~NetworkConnection() = default;

  /// The peer's number among the members of the battle; -1 for a peer in the same process.
  virtual int GetConnectionId() const { return -1; }

  // These functions return false if the connection is closed or the message is too long. Messages
  // that are too long are also logged as errors.

  template <class Message>
  bool Send(MsgType type, const Message& message, Channels channel = Channels::DefaultReliable) {
    writer_.StartMessage(type);
    writer_.Write(message);
    return SendWriter(writer_, channel);
  }
  /// Sends the message that was begun with `NetworkWriter::StartMessage`.
  bool SendWriter(NetworkWriter& writer, Channels channel = Channels::DefaultReliable);
  /// Sends the messages queued since the last call.
  virtual void FlushChannels() {}

  void Close() { is_closed_ = true; }
  bool IsClosed() const { return is_closed_; }

  /// Whether this is the peer's first message of this type. Used to refuse messages that a peer may
  /// send only once. After `MaySayAgain`, the peer may send one more.
  bool IsFirst(MsgType type) { return said_.insert(type).second; }
  void MaySayAgain(MsgType type) { said_.erase(type); }
  /// Logs a forbidden message of the peer. Only the first few are logged, because logging is slow.
  void LogRefusal(std::string_view text);

  /// On the server: whether entities are sent to this client.
  bool IsReady = false;
  /// The entity that the peer controls at the moment.
  EntityHandle PlayerObject;
  NetworkTraffic StatsIn;
  NetworkTraffic StatsOut;

 protected:
  virtual bool SendBytes(std::span<const uint8_t> message, Channels channel) = 0;

 private:
  static constexpr int MAX_LOGGED_REFUSALS = 3;

  NetworkWriter writer_;
  std::set<MsgType> said_;
  int refusals_ = 0;
  bool is_closed_ = false;
};

/// A connection to another process. Small messages are combined into packets.
class RemoteConnection final : public NetworkConnection {
 public:
  /// The maximum size of a message, in bytes. Longer messages aren't sent.
  static constexpr size_t MAX_MESSAGE_SIZE = 300;

  RemoteConnection(std::shared_ptr<INetworkTransport> transport, int player_id);

  int GetConnectionId() const override { return player_id_; }
  void FlushChannels() override;

 private:
  bool SendBytes(std::span<const uint8_t> message, Channels channel) override;
  void Flush(Channels channel);

  std::shared_ptr<INetworkTransport> transport_;
  int player_id_;
  std::array<std::vector<uint8_t>, 2> packets_;  // One for each channel.
};

/// A connection to a peer in this process. Messages are put into the peer's inbox, which the peer
/// reads at its next update.
class LocalConnection final : public NetworkConnection {
 public:
  using Inbox = std::vector<uint8_t>;

  explicit LocalConnection(std::shared_ptr<Inbox> inbox) : inbox_(std::move(inbox)) {}

 private:
  bool SendBytes(std::span<const uint8_t> message, Channels channel) override;

  std::shared_ptr<Inbox> inbox_;
};

}  // namespace Vantor
