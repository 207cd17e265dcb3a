#pragma once

#include <memory>
#include <string>
#include <vector>

#include "chat/chat_packet.h"
#include "platform/realtime/realtime_host.h"

namespace Vantor {

/// Receives the events of a `ChatClient`, only during calls of `ChatClient::Service`.
class ChatListener {
 public:
  virtual void OnConnected() = 0;
  /// Also called if connecting has failed, but not after `Disconnect`. No callback follows.
  virtual void OnDisconnected() = 0;
  virtual void OnSubscribed(const std::string& channel) = 0;
  /// Each message has its sender at the same index. The oldest is first. Untrusted input.
  virtual void OnMessages(const std::string& channel, const std::vector<std::string>& senders,
                          const std::vector<std::string>& messages) = 0;

 protected:
  ~ChatListener() = default;
};

/// A connection to the chat service. It transmits texts without reading them.
class ChatClient {
 public:
  /// `server` is "host:port"; the listener must outlive this.
  ChatClient(ChatListener& listener, RealtimeProtocol protocol, const std::string& server,
             const std::string& app_id, const std::string& app_version, const std::string& user_id);
  ChatClient(const ChatClient&) = delete;
  ChatClient& operator=(const ChatClient&) = delete;
  /// After `Disconnect`, waits up to a second until sent messages have arrived.
  ~ChatClient();

  /// Sends, receives, and calls the listener. Callbacks may disconnect this, but not destroy it.
  void Service();
  /// Joins a channel, and requests up to `history_length` of its past messages. If the pass isn't
  /// valid for the channel, the service does not answer.
  void Subscribe(const std::string& channel, const std::string& pass, int history_length);
  /// Sends a text to a joined channel. The service also returns it to the sender.
  void Publish(const std::string& channel, const std::string& text);
  /// Ends the callbacks. Call `Service` until `IsOver`, so that sent messages still arrive.
  void Disconnect();
  bool IsOver() const { return !host_; }

 private:
  void Send(const ChatPacket& packet);
  void OnPacket(const ChatPacket& packet);

  ChatListener& listener_;
  ChatPacket hello_;
  std::unique_ptr<RealtimeHost> host_;
  /// Null unless connected.
  RealtimeConnection* connection_ = nullptr;
  bool is_leaving_ = false;
};

}  // namespace Vantor
