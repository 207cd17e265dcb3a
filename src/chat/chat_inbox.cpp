/*
 * Decrypts a channel's message, checks it and prepares its text and name for display. `Accept`
 * returns nothing if decryption or a check in `IsMsgValid` fails.
 */
#include "chat/chat_inbox.h"

#include <algorithm>
#include <utility>

#include "chat/chat_packet.h"
#include "core/vantor.h"
#include "platform/text/plain_text.h"
#include "platform/text/text.h"

namespace Vantor {

std::optional<ChatMsg> ChatInbox::Accept(std::string_view sender, std::string_view text,
                                         const std::string& key, int64_t now) {
  std::optional<RelayChatMessage::Decrypted> received = RelayChatMessage::Decrypt(text, key);
  if (!received || !IsMsgValid(*received, sender, now)) return std::nullopt;
  // Remembered only after all checks, so rejected messages can't push known vectors out of the
  // list. The 201st removes the oldest.
  known_vectors_.push_back(std::move(received->InitialVector));
  if (known_vectors_.size() > MAX_KNOWN_VECTORS) known_vectors_.pop_front();
  // The game doesn't let players write longer messages or names, nor line breaks in them.
  constexpr size_t kMaxText = 250;
  constexpr size_t kMaxName = 32;
  // Cuts first, in UTF-16 units, so the later steps only handle a short text.
  const auto tidy = [](std::string_view shown, size_t most) {
    return WithoutPiledMarks(MakePlain(Text::Utf16Substring(shown, 0, most)));
  };
  ChatMsg& msg = received->Message;
  msg.Text = tidy(msg.Text, kMaxText);
  msg.SenderName = tidy(msg.SenderName, kMaxName);
  return std::move(msg);
}

bool ChatInbox::IsMsgValid(const RelayChatMessage::Decrypted& received, std::string_view sender,
                           int64_t now) {
  const ChatMsg& msg = received.Message;
  // All members know the key, so the sender must be checked, too.
  if (sender != GetChatName(msg.PlayerId)) return false;
  // Allows for clocks that run up to a minute ahead. Old messages pass, since a channel also
  // delivers its history.
  if (msg.TimeStamp < 0 || msg.TimeStamp > now + MAX_AHEAD) return false;
  if (msg.PlayerId == player_id_ && msg.TimeStamp >= log_on_time_) return false;
  return std::ranges::count(known_vectors_, received.InitialVector) == 0;
}

}  // namespace Vantor
