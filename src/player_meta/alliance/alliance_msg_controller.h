#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "backend/client/command.h"
#include "chat/alliance_chat.h"
#include "platform/system/lifetime.h"
#include "platform/ui/callback_list.h"
#include "player_meta/alliance/alliance_msg.h"
#include "player_meta/alliance/notification_controller.h"

namespace Vantor {

class AllianceManager;

/// The chat of the player's alliance: the members' and the backend's messages, in one list by time.
class AllianceMsgController {
 public:
  /// New messages, oldest first, and whether any is older than a known one.
  using Callbacks = CallbackList<const AllianceMsgs&, bool>;

  /// `manager` must outlive this.
  explicit AllianceMsgController(AllianceManager& manager);

  // Called by `AllianceManager`. Repeated calls are ignored.

  void Enable(std::string_view alliance_id);
  /// Forgets all messages.
  void Disable();
  bool IsMessagingOn() const { return !chat_channel_id_.empty(); }

  /// Calls `callback` at once with all current messages, and later with new ones. The flag is true
  /// in the first call.
  Subscription AddCallback(Callbacks::Callback callback);
  /// False while the chat can't be reached: the message then waits.
  bool SendChatMsg(std::string_view message);

  NotificationController& GetNotificationController() { return notifications_; }
  /// Marks all messages up to now as seen; without an alliance, as unseen.
  void UpdateChatTimeStamp();
  /// Whether the player has unseen messages. False before the first visit to the chat.
  bool NewMessageReceived() const;

 private:
  void OnChatKeyReceived(Corvane::Tarvo::CommandCallResult& reply);
  void OnChatMsgReceived(const std::vector<ChatMsg>& msgs);
  void OnNotificationReceived(AllianceMsgs msgs);
  void Add(AllianceMsgs msgs);

  AllianceManager& manager_;
  AllianceChat chat_;
  NotificationController notifications_;
  AllianceMsgs alliance_msgs_;
  Callbacks callbacks_;
  /// The alliance's id; empty while disabled.
  std::string chat_channel_id_;
  /// Renewed by `Enable` and `Disable`: a late chat key may belong to another alliance.
  Lifetime session_;
};

}  // namespace Vantor
