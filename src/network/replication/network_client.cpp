/*
 * Runs the client's end of a connection, either over a transport or through an inbox in memory
 * that a server in the same process fills. After one of the two connect methods, `Receive` reports
 * the connection once and passes incoming bytes to the scene's handlers, while `SendUpdates`
 * flushes what was written.
 */
#include "network/replication/network_client.h"

#include "network/replication/network_manager.h"
#include "network/replication/network_server.h"
#include "network/transport/network_transport.h"

namespace Vantor {

NetworkClient::NetworkClient(NetworkManager& manager) : manager_(manager), scene_(manager) {
  scene_.RegisterSystemHandlers(handlers_);
}

void NetworkClient::Connect(std::shared_ptr<INetworkTransport> transport) {
  transport_ = std::move(transport);
  connection_ = std::make_shared<RemoteConnection>(transport_, transport_->GetServerPlayerId());
}

void NetworkClient::ConnectLocalServer(NetworkServer& server) {
  local_inbox_ = std::make_shared<LocalConnection::Inbox>();
  connection_ = server.AddLocalClient(local_inbox_);
}

void NetworkClient::Disconnect() {
  scene_.Shutdown();
  if (connection_) {
    // Flushed before closing, so that messages still waiting in the channels are handed over
    // first.
    connection_->FlushChannels();
    connection_->Close();
  }
  is_connected_ = false;
  transport_ = nullptr;
}

void NetworkClient::Receive() {
  if (!connection_ || connection_->IsClosed()) return;
  if (!is_connected_) {
    if (transport_ && !transport_->IsTransportReady()) return;
    is_connected_ = true;
    manager_.OnClientConnect(connection_);
  }
  ReceivePackets();
  ReceiveLocalMessages();
}

void NetworkClient::SendUpdates() {
  if (connection_) connection_->FlushChannels();
}

void NetworkClient::ReceivePackets() {
  while (transport_ && transport_->IsTransportReady()) {
    // A handler may call `Disconnect`, which clears `transport_`. This copy keeps the transport
    // alive for the current pass, and the loop condition then ends the loop.
    const auto transport = transport_;
    const auto packet = transport->ReceiveTransport();
    if (!packet) return;
    if (packet->PlayerId != connection_->GetConnectionId()) continue;
    if (packet->HasLeft) {
      manager_.OnClientDisconnect(connection_);
    } else {
      handlers_.HandleBytes(connection_, packet->Bytes);
    }
  }
}

void NetworkClient::ReceiveLocalMessages() {
  if (!local_inbox_) return;
  // Swapping first means that messages which arrive during handling wait in the inbox for the next
  // `Receive`.
  std::swap(*local_inbox_, local_messages_);
  handlers_.HandleBytes(connection_, local_messages_);
  local_messages_.clear();
}

}  // namespace Vantor
