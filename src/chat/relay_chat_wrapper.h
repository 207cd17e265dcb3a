#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "chat/chat_client.h"
#include "core/host/timers.h"
#include "core/vantor.h"

namespace Vantor {

/// Stays on one channel of the chat service: joins it when connected, and again after the
/// connection was lost.
class RelayChatWrapper final : private ChatListener {
 public:
  using OnGetMessagesCallback = std::function<void(const std::vector<std::string>& senders,
                                                   const std::vector<std::string>& messages)>;

  /// `on_joined` is called when messages can be published.
  RelayChatWrapper(OnGetMessagesCallback on_messages, std::function<void()> on_joined);

  // Users and channels are named by `GetChatName`.

  /// Replaces any connection, and joins the same channel again.
  void Connect(const std::string& user_id);
  /// `pass`: issued by the backend for this user and channel.
  void StartSession(const std::string& channel, const std::string& pass);
  /// Disconnects and leaves the channel. Messages already published still arrive.
  void Reset();

  bool CanPublishMessage() const { return stage_ == Stage::Joined; }
  void PublishMessage(const std::string& text);

 private:
  enum class Stage { Away, Connected, Joined };

  static constexpr float DEFAULT_KEEP_ALIVE_TICK = 0.1F;
  static constexpr int DEFAULT_HISTORY_LENGTH = 50;
  /// Seconds.
  static constexpr float RECONNECT_DELAY = 3;

  void OnConnected() override;
  void OnDisconnected() override;
  void OnSubscribed(const std::string& channel) override;
  void OnMessages(const std::string& channel, const std::vector<std::string>& senders,
                  const std::vector<std::string>& messages) override;
  void Subscribe();
  /// Services the client at this interval until it has disconnected.
  void ServiceIn(float seconds);

  const OnGetMessagesCallback on_messages_;
  const std::function<void()> on_joined_;
  std::string user_id_;
  std::string channel_;
  std::string pass_;
  /// Shared, since a callback within `ChatClient::Service` may replace the client.
  std::shared_ptr<ChatClient> client_;
  Stage stage_ = Stage::Away;
  /// Whether to use the protocol that battles don't use; toggled if the chat can't be reached.
  bool uses_other_protocol_ = false;
  /// In real time, since the connection must also be serviced while the game is paused.
  TrueTimer service_timer_;
  TrueTimer reconnect_timer_;
};

}  // namespace Vantor
