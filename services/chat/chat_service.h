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

/// The chat server for alliances. It forwards and stores encrypted messages, but never decrypts
/// them. It runs on a separate thread.
class ChatService {
 public:
  /// If `port` is in use, the service listens on a free port instead.
  ChatService(const ServicesFolder& folder, const std::string& host, int port);
  ChatService(const ChatService&) = delete;
  ChatService& operator=(const ChatService&) = delete;
  ~ChatService();

  /// The port for both UDP and TCP.
  int GetPort() const { return server_.GetPort(); }

  /// Revokes a user's pass for a channel, and removes the user from this channel. Can be called on
  /// any thread.
  void EndPass(const std::string& pass);
  /// Deletes the stored messages of a user in a channel. Earlier messages of others then appear in
  /// the history again. Can be called on any thread.
  void DeleteTalk(const std::string& channel, const std::string& user);
  /// Deletes the stored messages of all channels that aren't in the list. Can be called on any
  /// thread.
  void KeepOnly(const std::vector<std::string>& channels);

 private:
  struct Member {
    /// The client can send 10 packets of any kind per second, or up to 100 at once.
    Allowance Sending{10, 100};
    /// Empty until the client has sent Hello.
    std::string UserId;
    /// The client's IP address.
    std::string Host;
    /// The order in which clients have joined their first channel; 0 until then.
    uint64_t Number = 0;
    /// Maps each joined channel to the user's pass for it.
    std::map<std::string, std::string, std::less<>> Channels;
  };
  using Connection = RealtimeConnection;

  void Run();
  void OnEvent(const RealtimeEvent& event);
  void OnPacket(Connection& connection, const ChatPacket& packet);
  bool MaySend(const RealtimeEvent& event);
  /// Counts a sent message or a joined channel toward the user's limit. Returns false if the limit
  /// is exceeded.
  bool MaySpeak(const std::string& user_id);
  /// Adds the channel to the member's channels. Returns false if the member may not join the
  /// channel, or has already joined it.
  bool TryLetIn(Connection& connection, const std::string& channel, const std::string& pass);
  /// If too many clients have joined channels, finds the IP address with the most of them, and
  /// disconnects the client there that joined first.
  void MakeRoom();
  void Subscribe(Connection& connection, const std::string& channel, int32_t history_length);
  void Publish(const std::string& sender, const std::string& channel, const std::string& text);

  const Keys keys_;
  RealtimeServer server_;
  /// The message limit of each user, by user id. Reconnecting doesn't reset it.
  std::unordered_map<std::string, Allowance> speaking_;
  /// Protects `database_` and `members_`.
  std::mutex mutex_;
  Database database_;
  std::unordered_map<Connection*, Member> members_;
  uint64_t last_number_ = 0;
  std::atomic<bool> should_end_ = false;
  std::thread thread_;
};

}  // namespace Vantor
