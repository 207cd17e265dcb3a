#pragma once

#include <memory>

#include "network/replication/client_scene.h"
#include "network/replication/network_connection.h"
#include "network/replication/network_message_handlers.h"

namespace Vantor {

class INetworkTransport;
class NetworkManager;
class NetworkServer;

/// A device's connection to the server, and the state received from it. Ignores packets that don't
/// come from the server.
class NetworkClient {
 public:
  /// `manager` receives the callbacks, and must outlive this object.
  explicit NetworkClient(NetworkManager& manager);

  // `Connect` and `ConnectLocalServer` begin to connect to the server. When the connection is
  // ready, `Receive` calls `NetworkManager::OnClientConnect`.

  void Connect(std::shared_ptr<INetworkTransport> transport);
  /// Connects to a server in this process.
  void ConnectLocalServer(NetworkServer& server);
  /// Sends the queued messages, and closes the connection.
  void Disconnect();
  bool IsConnected() const { return is_connected_; }

  // Call both of the following functions once per frame.

  void Receive();
  /// Sends all queued messages to the server.
  void SendUpdates();
  /// Registers a handler for a type of message that isn't about replicated entities.
  void RegisterHandler(MsgType type, NetworkMessageHandlers::Handler handler) {
    handlers_.RegisterHandler(type, std::move(handler));
  }
  ClientScene& GetScene() { return scene_; }
  /// The connection to the server; null before `Connect` or `ConnectLocalServer`.
  const std::shared_ptr<NetworkConnection>& GetConnection() const { return connection_; }

 private:
  void ReceivePackets();
  void ReceiveLocalMessages();

  NetworkManager& manager_;
  NetworkMessageHandlers handlers_;
  ClientScene scene_;
  std::shared_ptr<INetworkTransport> transport_;
  std::shared_ptr<NetworkConnection> connection_;
  bool is_connected_ = false;
  /// Null unless the server is in this process.
  std::shared_ptr<LocalConnection::Inbox> local_inbox_;
  LocalConnection::Inbox local_messages_;
};

}  // namespace Vantor
