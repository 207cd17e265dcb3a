#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "chat/chat_inbox.h"
#include "chat/relay_chat_message.h"
#include "chat/relay_chat_wrapper.h"
#include "core/host/timers.h"
#include "player_model/rules/swear_filter.h"

namespace Vantor {

/// The chat of one alliance at a time. The player's messages are shown at once, but queued and sent
/// at intervals, when there are a connection and an encryption key. If the connection breaks before
/// a message has arrived, the message is sent again.
class AllianceChat {
 public:
  using ChatMsgCallback = std::function<void(const std::vector<ChatMsg>& msgs)>;

  /// `callback` gets the messages to show, including the player's own.
  explicit AllianceChat(ChatMsgCallback callback);
  AllianceChat(const AllianceChat&) = delete;
  AllianceChat& operator=(const AllianceChat&) = delete;
  ~AllianceChat() { EndSession(); }

  void Connect(const std::string& player_id);
  /// Joins the channel of an alliance, with the pass that the backend has given for it.
  void StartSession(const std::string& alliance_id, const std::string& pass);
  /// Base64 of an AES key. It is kept in memory only.
  void SetMessageEncryptionKey(const std::string& key);
  /// Sends queued messages if possible, and closes the connection.
  void EndSession();

  void SendChatMsg(std::string_view text);
  /// Whether messages can be sent now. Otherwise they wait, and are lost if the session ends first.
  bool CanPublishMessage() const;

 private:
  /// Seconds.
  static constexpr float PUBLISH_TIMER_DELAY_DEFAULT = 2;

  struct Outgoing {
    ChatMsg Msg;
    /// Encrypted only once, so that others recognise a repeated message.
    std::string Text = {};
    /// Sent on the current connection.
    bool IsSent = false;
  };

  void InitChatFilter();
  void OnJoined();
  void StartPublishTimer();
  /// False if nothing can be sent now.
  bool PublishNext();
  void OnMessagesReceived(const std::vector<std::string>& senders,
                          const std::vector<std::string>& messages);

  const ChatMsgCallback callback_;
  RelayChatWrapper relay_chat_wrapper_;
  std::string player_id_;
  std::string message_encryption_key_;
  std::optional<SwearFilter> filter_;
  ChatInbox inbox_;
  /// A message stays here until the chat service returns it to this client, or the session ends.
  std::deque<Outgoing> queued_messages_to_publish_;
  ViewTimer publish_timer_;
  bool has_logged_outage_ = false;
};

}  // namespace Vantor
