#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>

#include "chat/chat_packet.h"
#include "platform/realtime/realtime_host.h"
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

  int GetPort() const { return host_->GetPort(); }

  /// Whoever has come in by it hears and says no more. From any thread.
  void EndPass(const std::string& pass);

 private:
  struct Member {
    /// Empty until he has said hello.
    std::string UserId;
    /// With the passes that have opened them.
    std::map<std::string, std::string, std::less<>> Channels;
  };
  using Connection = RealtimeConnection;

  void Run();
  void OnEvent(const RealtimeEvent& event);
  void OnPacket(Connection& connection, const ChatPacket& packet);
  void Subscribe(Connection& connection, const std::string& channel, int32_t history_length);
  void Publish(const std::string& sender, const std::string& channel, const std::string& text);

  const Keys keys_;
  const std::unique_ptr<RealtimeHost> host_;
  /// Guards the next two.
  std::mutex mutex_;
  Database database_;
  std::unordered_map<Connection*, Member> members_;
  std::atomic<bool> should_end_ = false;
  std::thread thread_;
};

}  // namespace Vantor
