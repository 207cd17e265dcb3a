#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "chat/chat_client.h"
#include "core/host/timers.h"
#include "core/vantor.h"

namespace Vantor {

/// Stays on one channel of the chat service: it joins as soon as there is a connection, and again
/// after one was lost.
class RelayChatWrapper final : private ChatListener {
 public:
  using OnGetMessagesCallback = std::function<void(const std::vector<std::string>& senders,
                                                   const std::vector<std::string>& messages)>;

  /// `on_joined`: from now on messages can be published.
  RelayChatWrapper(OnGetMessagesCallback on_messages, std::function<void()> on_joined);

  // Users and channels are named by `GetChatName`.

  /// Replaces any connection, and joins the same channel again.
  void Connect(const std::string& user_id);
  /// `pass` is the backend's, for this user and channel.
  void StartSession(const std::string& channel, const std::string& pass);
  /// Lets go of connection and channel. What has been published still arrives.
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
  /// Shared with its own calls, which may replace it.
  std::shared_ptr<ChatClient> client_;
  Stage stage_ = Stage::Away;
  /// Not the protocol by which battles go: that one has not come through to the chat.
  bool takes_other_way_ = false;
  /// In real time: a lost connection would not wait for a paused game.
  TrueTimer service_timer_;
  TrueTimer reconnect_timer_;
};

}  // namespace Vantor
