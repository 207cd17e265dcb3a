#pragma once

#include <memory>

#include "network/replication/client_scene.h"
#include "network/replication/network_connection.h"
#include "network/replication/network_message_handlers.h"

namespace Vantor {

class INetworkTransport;
class NetworkManager;
class NetworkServer;

/// A device's connection to the server, and the state received from it. Ignores packets of other
/// peers.
class NetworkClient {
 public:
  /// `manager` gets the callbacks, and must outlive it.
  explicit NetworkClient(NetworkManager& manager);

  // The manager is notified of the connection at the next update.

  void Connect(std::shared_ptr<INetworkTransport> transport);
  /// To a server of this process.
  void ConnectLocalServer(NetworkServer& server);
  /// Sends the queued messages, and then nothing more.
  void Disconnect();
  bool IsConnected() const { return is_connected_; }

  // Once a frame each.

  void Receive();
  /// Sends the messages queued since then.
  void Tell();
  /// For messages of the game itself.
  void RegisterHandler(MsgType type, NetworkMessageHandlers::Handler handler) {
    handlers_.RegisterHandler(type, std::move(handler));
  }
  ClientScene& GetScene() { return scene_; }
  /// To the server; null before `Connect`.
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
