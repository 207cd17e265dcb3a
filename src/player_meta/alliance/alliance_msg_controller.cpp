/*
 * Merges the members' encrypted chat and the backend's notifications into one sorted list and
 * hands each new batch to the subscribers. `Enable` connects the chat and asks for its key; the
 * reply with the key starts both sources, and `Disable` stops them and empties the list. Both
 * sources end in `Add`. They also ask the manager to reload the alliance when a message shows that
 * its data may be outdated.
 */
#include "player_meta/alliance/alliance_msg_controller.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "backend/results/guild_results.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"

namespace Vantor {

/// Whether an event of this type changes the members or their ranks.
static bool ShouldUpdateAllianceData(AllianceMsgType type) {
  using enum AllianceMsgType;
  return type == NotificationJoin || type == NotificationLeave || type == NotificationEjected ||
         type == NotificationPromotion || type == NotificationDemotion;
}

// Neither source may call back during construction, since the list and the subscribers are
// initialised after them.
AllianceMsgController::AllianceMsgController(AllianceManager& manager)
    : manager_(manager),
      chat_([this](const std::vector<ChatMsg>& msgs) { OnChatMsgReceived(msgs); }),
      notifications_(manager,
                     [this](AllianceMsgs msgs) { OnNotificationReceived(std::move(msgs)); }) {}

// To change to another alliance, call `Disable` first; otherwise the new id is ignored. The
// lifetime is renewed before the handler is bound to it, as renewing it later would cancel that
// handler.
void AllianceMsgController::Enable(std::string_view alliance_id) {
  if (IsMessagingOn()) return;
  chat_channel_id_ = alliance_id;
  session_.Renew();
  chat_.Connect(PlayerCommandUtils::GetPlayerId());
  GuildCommandUtils::SendGetGuildChatKeyCommand(session_.Bind(
      [this](Corvane::Tarvo::CommandCallResult& reply) { OnChatKeyReceived(reply); }));
}

// Until a valid key arrives, neither the chat session nor the notifications start, although
// `IsMessagingOn` is already true.
void AllianceMsgController::OnChatKeyReceived(Corvane::Tarvo::CommandCallResult& reply) {
  if (reply.GetStatus() != static_cast<int32_t>(TarvoShared::GameStatus::Ok)) return;
  const auto result = reply.Consume<TarvoShared::GuildChatKeyResult>();
  if (!result || TarvoShared::View(result->ChatKey).empty()) {
    Debug::LogError("[AllianceMsgController] Invalid Encryption key");
    return;
  }
  // Set before the session starts, so that the first messages can be decrypted.
  chat_.SetMessageEncryptionKey(*result->ChatKey);
  chat_.StartSession(chat_channel_id_, std::string(TarvoShared::View(result->ChatPass)));
  notifications_.Enable();
}

void AllianceMsgController::Disable() {
  if (!IsMessagingOn()) return;
  chat_channel_id_.clear();
  // Drops a key that is still on its way, which would otherwise start a session again after this
  // end.
  session_.Renew();
  chat_.EndSession();
  notifications_.Disable();
  alliance_msgs_.clear();
  SendClientEvent(EventId::AllianceMessageSystemDisabled);
}

// The callback gets a copy, so it can go through the messages even if it causes the list to
// change.
Subscription AllianceMsgController::AddCallback(Callbacks::Callback callback) {
  callback(AllianceMsgs(alliance_msgs_), true);
  return callbacks_.Subscribe(std::move(callback));
}

bool AllianceMsgController::SendChatMsg(std::string_view message) {
  chat_.SendChatMsg(message);
  SendClientEvent(EventId::AllianceChatMessageSent);
  return chat_.CanPublishMessage();
}

void AllianceMsgController::UpdateChatTimeStamp() {
  PlayerMetaUtils::MarkAllianceMessagesAsSeen(manager_.IsInAlliance());
}

bool AllianceMsgController::NewMessageReceived() const {
  const int64_t seen = PlayerMetaUtils::LastSeenAllianceMessages();
  // The list is sorted, so its last message is the newest.
  return seen > 0 && !alliance_msgs_.empty() && alliance_msgs_.back()->TimeStamp > seen;
}

void AllianceMsgController::OnChatMsgReceived(const std::vector<ChatMsg>& msgs) {
  AllianceMsgs added;
  int64_t newest_change = -1;
  for (const ChatMsg& msg : msgs) {
    // The sender may have changed their name or picture since the alliance was fetched.
    const AllianceManager::Member sender = manager_.FindMember(msg.PlayerId);
    if (sender && (sender->Name != msg.SenderName || sender->Avatar != msg.Avatar)) {
      newest_change = std::max(newest_change, msg.TimeStamp);
    }
    added.push_back(std::make_shared<AllianceMsg>(AllianceMsg{.SenderId = msg.PlayerId,
                                                              .SenderName = msg.SenderName,
                                                              .TimeStamp = msg.TimeStamp,
                                                              .Text = msg.Text,
                                                              .Avatar = msg.Avatar}));
  }
  Add(std::move(added));
  // At most once a minute, since a modified client can send a wrong name with each message.
  constexpr int64_t kMinInterval = 60'000;
  // With a change 5 seconds ago, the minimum is a minute ago, so only data older than that are
  // reloaded. A change 3 minutes ago reloads data fetched before it, but not newer data. Without a
  // change, -1 precedes any fetch and nothing happens.
  manager_.UpdateAllianceData(std::min(newest_change, PlayerMetaUtils::GetTime() - kMinInterval));
}

void AllianceMsgController::OnNotificationReceived(AllianceMsgs msgs) {
  int64_t newest_change = -1;
  for (const auto& msg : msgs) {
    if (ShouldUpdateAllianceData(msg->MsgType)) {
      newest_change = std::max(newest_change, msg->TimeStamp);
    }
  }
  Add(std::move(msgs));
  // Times are whole seconds: the event may be later than a fetch in the same second.
  if (newest_change >= 0) manager_.UpdateAllianceData(newest_change + 1);
}

// Keeps `alliance_msgs_` sorted by `IsBefore`. With 1000 and 3000 known, a batch of 4000 and 2000
// is sorted first; 2000 is before 3000, so the flag is true, and the merge gives 1000, 2000, 3000,
// 4000.
void AllianceMsgController::Add(AllianceMsgs msgs) {
  if (msgs.empty()) return;
  std::stable_sort(msgs.begin(), msgs.end(), IsBefore);
  // Must be found before the copy, which changes the last element.
  const bool needs_sorting =
      !alliance_msgs_.empty() && IsBefore(msgs.front(), alliance_msgs_.back());
  // An index, since the copy may reallocate the list and invalidate iterators.
  const auto middle = static_cast<std::ptrdiff_t>(alliance_msgs_.size());
  std::ranges::copy(msgs, std::back_inserter(alliance_msgs_));
  std::inplace_merge(alliance_msgs_.begin(), alliance_msgs_.begin() + middle, alliance_msgs_.end(),
                     IsBefore);
  callbacks_.Send(msgs, needs_sorting);
  if (NewMessageReceived()) SendClientEvent(EventId::AllianceMessageReceived);
}

}  // namespace Vantor
