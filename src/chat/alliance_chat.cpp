/*
 * Carries the player's messages to the alliance's channel and the channel's messages to
 * `callback_`. `SendChatMsg` filters a message, queues it and shows it. `PublishNext` encrypts and
 * sends one queued message per timer tick. `OnMessagesReceived` removes the message from the queue
 * when its encrypted text comes back, and passes on what `ChatInbox` accepts from others.
 * `Connect` has to come first, since it sets the player's id for both directions. Key and
 * connection may then come in either order, as each starts the timer for waiting messages.
 */
#include "chat/alliance_chat.h"

#include <algorithm>
#include <utility>

#include "chat/chat_packet.h"
#include "content/lang.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "platform/scenes/resources.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

/// The lines of a text resource. The language replaces "{0}" in `file_name`. None, with a warning,
/// if there is no such file.
static std::optional<std::vector<std::string>> GetWordsFromFileForLocale(
    std::string_view file_name, std::string_view language) {
  constexpr std::string_view kLanguages[] = {"de", "en", "es", "fr", "it", "jp", "ko", "pt", "ru"};
  if (language.empty()) {
    Debug::LogWarningFormat("Failed to get words from file:{0}, langId:NULL!", file_name);
    return std::nullopt;
  }
  // The files use another code for Japanese than locales do.
  if (language == "ja") language = "jp";
  // Checked after the change of code, so "ja" passes as "jp" and loads a path such as
  // "censoredWords/bad-words-jp".
  if (std::ranges::count(kLanguages, language) == 0) {
    Debug::LogWarningFormat(
        "User's lang:'{0}' doesn't have words for file:'{1}'. Add the file in the Resources "
        "folder.",
        language, file_name);
    return std::nullopt;
  }
  const std::string path = Format(file_name, language);
  const std::optional<std::string> text = Resources::LoadText(path);
  if (!text) {
    Debug::LogWarningFormat(
        "Could not find file:{0} for words. Is it added in the Resources folder?", path);
    return std::nullopt;
  }
  return StringUtils::StringToList(*text, "\n");
}

// Both lambdas keep `this`, so the object has to stay at its address while the wrapper exists.
AllianceChat::AllianceChat(ChatMsgCallback callback)
    : callback_(std::move(callback)),
      relay_chat_wrapper_([this](const auto& senders,
                                 const auto& messages) { OnMessagesReceived(senders, messages); },
                          [this] { OnJoined(); }) {}

void AllianceChat::Connect(const std::string& player_id) {
  player_id_ = player_id;
  // A new inbox forgets the messages seen before. Own messages from now on count as shown, since
  // `SendChatMsg` shows them itself.
  inbox_ = ChatInbox(player_id, PlayerMetaUtils::GetTime());
  InitChatFilter();
  relay_chat_wrapper_.Connect(GetChatName(player_id));
}

void AllianceChat::InitChatFilter() {
  constexpr std::string_view kWordsFile = "censoredWords/bad-words-{0}";
  constexpr const char* kWordReplacement = "**** ";
  constexpr char kSymbolReplacement = '*';
  // Without a word list the filter stays empty, and texts pass unchanged in both directions.
  filter_.reset();
  if (const auto words = GetWordsFromFileForLocale(
          kWordsFile, Lang::ExtractLanguageFromLocale(Service::GetLang().GetLocale()))) {
    filter_.emplace(*words, kWordReplacement, kSymbolReplacement);
  }
}

void AllianceChat::StartSession(const std::string& alliance_id, const std::string& pass) {
  relay_chat_wrapper_.StartSession(GetChatName(alliance_id), pass);
}

void AllianceChat::SetMessageEncryptionKey(const std::string& key) {
  message_encryption_key_ = key;
  // Messages may have been written before the key came.
  StartPublishTimer();
}

void AllianceChat::EndSession() {
  // Sends the rest without intervals. This ends because each successful call marks one more
  // message as sent. It has to precede the reset and the clearing of the key, as sending needs
  // both.
  while (PublishNext()) {
  }
  // Counts only messages that were not sent. Those sent but not yet returned are dropped from the
  // queue without a warning.
  if (const auto lost = std::ranges::count(queued_messages_to_publish_, false, &Outgoing::IsSent)) {
    Debug::LogWarningFormat("[Relay Chat] {0} messages were never sent.", lost);
  }
  relay_chat_wrapper_.Reset();
  publish_timer_.Stop();
  queued_messages_to_publish_.clear();
  message_encryption_key_.clear();
}

// Sending

void AllianceChat::SendChatMsg(std::string_view text) {
  if (text.empty()) return;
  // Filtered before it is queued and shown, so the player sees the same text that the others
  // receive.
  const ChatMsg msg{.PlayerId = player_id_,
                    .SenderName = PlayerMetaUtils::GetName(),
                    .Text = filter_ ? filter_->Filter(text) : std::string(text),
                    .Avatar = PlayerMetaUtils::GetCurrentAvatar(),
                    .TimeStamp = PlayerMetaUtils::GetTime()};
  queued_messages_to_publish_.push_back({msg});
  StartPublishTimer();
  callback_({msg});
}

bool AllianceChat::CanPublishMessage() const {
  return relay_chat_wrapper_.CanPublishMessage() && !message_encryption_key_.empty();
}

void AllianceChat::OnJoined() {
  has_logged_outage_ = false;
  // Whatever is still queued was not seen to arrive, so it is due again. It keeps its encrypted
  // text, by which an inbox that already has the message recognises the repeat.
  for (Outgoing& message : queued_messages_to_publish_) message.IsSent = false;
  StartPublishTimer();
}

void AllianceChat::StartPublishTimer() {
  if (publish_timer_.IsRunning() || queued_messages_to_publish_.empty()) return;
  publish_timer_.StartRepeating(PUBLISH_TIMER_DELAY_DEFAULT, [this] {
    // Stops once all is sent. A new message or connection starts the timer again.
    if (PublishNext()) return;
    // If sending is possible but nothing was sent, no message is due. Otherwise the timer keeps
    // running, and tries again every 2 seconds until the connection and key are there.
    if (CanPublishMessage()) return publish_timer_.Stop();
    // Logged once per outage of the chat service or the backend, which provides key and pass.
    if (std::exchange(has_logged_outage_, true)) return;
    Debug::LogWarning("[Relay Chat] Chat is not connected, messages cannot be published.");
  });
}

bool AllianceChat::PublishNext() {
  // Takes the oldest unsent message, which keeps the order of writing. Messages that wait for
  // their return are skipped.
  const auto next = std::ranges::find(queued_messages_to_publish_, false, &Outgoing::IsSent);
  if (next == queued_messages_to_publish_.end() || !CanPublishMessage()) return false;
  if (next->Text.empty()) {
    next->Text = RelayChatMessage::Encrypt(next->Msg, message_encryption_key_);
  }
  // Set even if the encryption failed. Otherwise this message would be tried at each tick and hold
  // up all those behind it. The next connection tries it again.
  next->IsSent = true;
  if (next->Text.empty()) {
    Debug::LogWarning("[Relay Chat] Failed to send message, encryptedMessageWithIV is blank!");
  } else {
    relay_chat_wrapper_.PublishMessage(next->Text);
  }
  return true;
}

// Receiving

void AllianceChat::OnMessagesReceived(const std::vector<std::string>& senders,
                                      const std::vector<std::string>& messages) {
  // One time for the whole batch, so all its messages are judged alike.
  const int64_t now = PlayerMetaUtils::GetTime();
  std::vector<ChatMsg> msgs;
  for (size_t i = 0; i < messages.size(); i++) {
    // Has to happen apart from `Accept`, which gives nothing for the player's own recent messages.
    std::erase_if(queued_messages_to_publish_,
                  [&](const Outgoing& own) { return own.Text == messages[i]; });
    // Relies on both lists having the same length, which `ChatClient::OnPacket` checks.
    std::optional<ChatMsg> msg =
        inbox_.Accept(senders[i], messages[i], message_encryption_key_, now);
    if (!msg) continue;
    // Filters again with this player's words, as the sender may use another language's list or
    // none.
    if (filter_) msg->Text = filter_->Filter(msg->Text);
    msgs.push_back(std::move(*msg));
  }
  if (!msgs.empty()) callback_(msgs);
}

}  // namespace Vantor
