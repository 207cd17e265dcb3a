#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "chat/chat_packet.h"
#include "platform/realtime/allowance.h"
#include "platform/realtime/realtime_server.h"
#include "services/command_server/database.h"
#include "services/command_server/keys.h"

namespace Vantor {

/// Carries the talk of alliances, which it cannot read, between their members. It runs on a thread
/// of its own. Each channel's last messages outlive it.
class ChatService {
 public:
  /// It listens on a free port if the given one is taken.
  ChatService(const ServicesFolder& folder, const std::string& host, int port);
  ChatService(const ChatService&) = delete;
  ChatService& operator=(const ChatService&) = delete;
  ~ChatService();

  /// For datagrams and for streams.
  int GetPort() const { return server_.GetPort(); }

  /// Unsubscribes the members that have joined by this pass. From any thread.
  void EndPass(const std::string& pass);
  /// Deletes the history of all other channels. From any thread.
  void KeepOnly(const std::vector<std::string>& channels);

 private:
  struct Member {
    /// Packets of any kind.
    Allowance Sending{10, 100};
    /// Empty until the client has said hello.
    std::string UserId;
    /// The channels, with the passes that have opened them.
    std::map<std::string, std::string, std::less<>> Channels;
  };
  using Connection = RealtimeConnection;

  void Run();
  void OnEvent(const RealtimeEvent& event);
  void OnPacket(Connection& connection, const ChatPacket& packet);
  bool MaySend(const RealtimeEvent& event);
  /// Whether the user may still have the others' attention.
  bool MaySpeak(const std::string& user_id);
  /// False if the member may not join the channel, or has joined it already.
  bool TryLetIn(Connection& connection, const std::string& channel, const std::string& pass);
  void Subscribe(Connection& connection, const std::string& channel, int32_t history_length);
  void Publish(const std::string& sender, const std::string& channel, const std::string& text);

  const Keys keys_;
  RealtimeServer server_;
  /// Messages by user, so that connecting again gives no further ones.
  std::unordered_map<std::string, Allowance> speaking_;
  /// Guards the next two.
  std::mutex mutex_;
  Database database_;
  std::unordered_map<Connection*, Member> members_;
  std::atomic<bool> should_end_ = false;
  std::thread thread_;
};

}  // namespace Vantor
