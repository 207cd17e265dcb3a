#include "chat/relay_chat_message.h"

#include "backend/json/json_value.h"
#include "backend/xrq_json_adapter.h"
#include "chat/chat_packet.h"
#include "core/crypto/cipher_utils.h"
#include "core/logging/debug.h"
#include "platform/math/numbers.h"
#include "platform/system/crypto.h"
#include "platform/text/text.h"

namespace Vantor {

namespace {

using Corvane::Tarvo::JsonObject;
using Corvane::Tarvo::JsonParser;
using Corvane::Tarvo::JsonValue;

// JSON keys of the encrypted part
constexpr std::string_view kPlayerId = "playerId";
constexpr std::string_view kUserName = "userName";
constexpr std::string_view kText = "text";
constexpr std::string_view kTimestamp = "timestamp";
constexpr std::string_view kAvatar = "avatar";

// JSON keys of the unencrypted envelope
constexpr std::string_view kMessage = "msg";
constexpr std::string_view kIv = "iv";

/// None unless the text is a JSON object.
std::optional<JsonObject> ParseObject(std::string_view text) {
  try {
    JsonValue value = JsonParser::Parse(text);
    if (auto* object = std::get_if<JsonObject>(&value)) return std::move(*object);
  } catch (const std::exception&) {
    // Untrusted input may be malformed.
  }
  return std::nullopt;
}

/// Empty for a missing key and for null.
std::string GetText(const JsonObject& object, std::string_view key) {
  const JsonValue* value = object.Find(key);
  return value && !std::holds_alternative<std::nullptr_t>(*value) ? value->ToText() : "";
}

std::optional<ChatMsg> ReadMessage(std::string_view text) {
  const std::optional<JsonObject> object = ParseObject(text);
  if (!object || !Text::IsSound(text)) return std::nullopt;
  ChatMsg message{.PlayerId = GetText(*object, kPlayerId),
                  .SenderName = GetText(*object, kUserName),
                  .Text = GetText(*object, kText),
                  .Avatar = GetText(*object, kAvatar)};
  if (Numbers::ParseInt64(GetText(*object, kTimestamp), message.TimeStamp) !=
      Numbers::ParseResult::Ok) {
    return std::nullopt;
  }
  return message;
}

}  // namespace

std::string RelayChatMessage::Encrypt(const ChatMsg& message, const std::string& key) {
  JsonObject inner;
  inner.Add(kPlayerId, message.PlayerId);
  inner.Add(kUserName, message.SenderName);
  inner.Add(kText, message.Text);
  inner.Add(kTimestamp, std::to_string(message.TimeStamp));
  inner.Add(kAvatar, message.Avatar);
  const auto [text, vector] =
      AES256Utils::GetEncryptedTextWithIV(Corvane::Tarvo::JsonGenerator::Generate(inner), key);
  if (text.empty() || vector.empty()) return "";
  JsonObject outer;
  outer.Add(kMessage, text);
  outer.Add(kIv, vector);
  return Corvane::Tarvo::JsonGenerator::Generate(outer);
}

std::optional<RelayChatMessage::Decrypted> RelayChatMessage::Decrypt(std::string_view text,
                                                                     const std::string& key) {
  std::optional<JsonObject> outer;
  if (text.size() <= ChatPacket::MAX_TEXT_BYTES) outer = ParseObject(text);
  const std::string cipher_text = outer ? GetText(*outer, kMessage) : "";
  const std::string vector = outer ? GetText(*outer, kIv) : "";
  if (cipher_text.empty() || vector.empty()) {
    Debug::LogWarningFormat("Failed to decrypt message: {0} bytes", text.size());
    return std::nullopt;
  }
  const std::string inner = AES256Utils::DecryptTextWithIV(cipher_text, vector, key);
  std::optional<ChatMsg> message = ReadMessage(inner);
  if (!message) {
    Debug::LogWarningFormat("[Relay Chat] Decrypted chat message is invalid:{0}", inner.size());
    return std::nullopt;
  }
  // Returns the bytes of the vector, since Base64 has several ways to write them.
  return Decrypted{std::move(*message), Crypto::FromBase64(vector)};
}

}  // namespace Vantor
