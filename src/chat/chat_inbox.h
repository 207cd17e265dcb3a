#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <string_view>

#include "chat/relay_chat_message.h"

namespace Vantor {

/// Decides which messages of a channel are shown, since they are untrusted input. Times are
/// milliseconds since 1970.
class ChatInbox {
 public:
  ChatInbox() = default;
  /// `log_on_time`: the player's own messages since then are already shown.
  ChatInbox(std::string player_id, int64_t log_on_time)
      : player_id_(std::move(player_id)), log_on_time_(log_on_time) {}

  /// None if the message must not be shown. `sender`: the `GetChatName` of the sender, which the
  /// chat service has verified. `key`: the alliance's encryption key.
  std::optional<ChatMsg> Accept(std::string_view sender, std::string_view text,
                                const std::string& key, int64_t now);

 private:
  static constexpr int64_t MAX_AHEAD = 60'000;
  static constexpr size_t MAX_KNOWN_VECTORS = 200;

  bool IsMsgValid(const RelayChatMessage::Decrypted& received, std::string_view sender,
                  int64_t now);

  std::string player_id_;
  int64_t log_on_time_ = 0;
  /// Initialisation vectors of shown messages, to recognise repeats: a new connection delivers old
  /// messages again, and an attacker might replay some.
  std::deque<Pellix::Bytes> known_vectors_;
};

}  // namespace Vantor
