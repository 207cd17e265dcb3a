#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Vantor {

/// A chat message as members see it. Untrusted input, unless the player has written it.
struct ChatMsg {
  std::string PlayerId;
  std::string SenderName;
  std::string Text;
  std::string Avatar;
  /// The time of writing on the backend's clock: milliseconds since 1970, rounded to seconds.
  int64_t TimeStamp = 0;
};

/// The format of messages: encrypted with their alliance's key, so that the chat service can read
/// neither the text nor the player's name.
namespace RelayChatMessage {

/// Empty, with the reason in the log, if the key is invalid.
std::string Encrypt(const ChatMsg& message, const std::string& key);

struct Decrypted {
  ChatMsg Message;
  /// Unique for each message.
  Pellix::Bytes InitialVector;
};
/// None, with the reason in the log, if the text is damaged, too large or encrypted with another
/// key. Decrypted text is never logged.
std::optional<Decrypted> Decrypt(std::string_view text, const std::string& key);

}  // namespace RelayChatMessage
}  // namespace Vantor
