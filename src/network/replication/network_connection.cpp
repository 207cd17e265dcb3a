/*
 * Collects outgoing messages as bytes. `SendWriter` completes and counts a message, then hands it
 * to the `SendBytes` of the concrete connection. A remote connection gathers messages in one
 * packet per channel until `FlushChannels` or a lack of space sends it, and a local one appends
 * them to the peer's inbox. Queued packets aren't sent after `Close`, so flush first.
 */
#include "network/replication/network_connection.h"

#include "core/logging/debug.h"
#include "network/replication/network_manager.h"
#include "network/transport/network_transport.h"

namespace Vantor {

bool NetworkConnection::SendWriter(NetworkWriter& writer, Channels channel) {
  writer.FinishMessage();
  if (is_closed_) return false;
  if (auto* manager = NetworkManager::GetCurrent()) {
    manager->GetStats().IncrementStat(NetworkDirection::Outgoing, writer.GetBytes());
  }
  StatsOut.Add(1, std::ssize(writer.GetBytes()));
  return SendBytes(writer.GetBytes(), channel);
}

void NetworkConnection::LogRefusal(std::string_view text) {
  if (refusals_++ < MAX_LOGGED_REFUSALS) {
    Debug::LogWarningFormat("{0} connId:{1}", text, GetConnectionId());
  }
}

RemoteConnection::RemoteConnection(std::shared_ptr<INetworkTransport> transport, int player_id)
    : transport_(std::move(transport)), player_id_(player_id) {
  for (auto& packet : packets_) packet.reserve(MAX_MESSAGE_SIZE);
}

bool RemoteConnection::SendBytes(std::span<const uint8_t> message, Channels channel) {
  if (message.size() > MAX_MESSAGE_SIZE) {
    Debug::LogErrorFormat(
        "Failed to send big message of {0} bytes. The maximum is {1} bytes on this channel.",
        message.size(), MAX_MESSAGE_SIZE);
    return false;
  }
  auto& packet = packets_[static_cast<size_t>(channel)];
  // A message is never split across packets. With 280 bytes queued, a message of 30 bytes sends
  // the old packet and starts a new one, while one of 20 bytes still fits into the 300.
  if (packet.size() + message.size() > MAX_MESSAGE_SIZE) Flush(channel);
  packet.insert(packet.end(), message.begin(), message.end());
  return true;
}

void RemoteConnection::FlushChannels() {
  Flush(Channels::DefaultReliable);
  Flush(Channels::DefaultUnreliable);
}

void RemoteConnection::Flush(Channels channel) {
  auto& packet = packets_[static_cast<size_t>(channel)];
  if (packet.empty() || IsClosed()) return;
  transport_->SendTransport(player_id_, packet, channel == Channels::DefaultReliable);
  packet.clear();
}

bool LocalConnection::SendBytes(std::span<const uint8_t> message, Channels) {
  inbox_->insert(inbox_->end(), message.begin(), message.end());
  return true;
}

}  // namespace Vantor
