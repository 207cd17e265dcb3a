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

// Keys of the encrypted part
constexpr std::string_view PLAYER_ID = "playerId";
constexpr std::string_view USER_NAME = "userName";
constexpr std::string_view TEXT = "text";
constexpr std::string_view TIMESTAMP = "timestamp";
constexpr std::string_view AVATAR = "avatar";

// Keys of the envelope
constexpr std::string_view MESSAGE = "msg";
constexpr std::string_view IV = "iv";

/// None unless it is a JSON object.
std::optional<JsonObject> ParseObject(std::string_view text) {
  try {
    JsonValue value = JsonParser::Parse(text);
    if (auto* object = std::get_if<JsonObject>(&value)) return std::move(*object);
  } catch (const std::exception&) {
    // Strangers may send anything.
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
  ChatMsg message{.PlayerId = GetText(*object, PLAYER_ID),
                  .SenderName = GetText(*object, USER_NAME),
                  .Text = GetText(*object, TEXT),
                  .Avatar = GetText(*object, AVATAR)};
  if (Numbers::ParseInt64(GetText(*object, TIMESTAMP), message.TimeStamp) !=
      Numbers::ParseResult::Ok) {
    return std::nullopt;
  }
  return message;
}

}  // namespace

std::string RelayChatMessage::Encrypt(const ChatMsg& message, const std::string& key) {
  JsonObject inner;
  inner.Add(PLAYER_ID, message.PlayerId);
  inner.Add(USER_NAME, message.SenderName);
  inner.Add(TEXT, message.Text);
  inner.Add(TIMESTAMP, std::to_string(message.TimeStamp));
  inner.Add(AVATAR, message.Avatar);
  const auto [text, vector] =
      AES256Utils::GetEncryptedTextWithIV(Corvane::Tarvo::JsonGenerator::Generate(inner), key);
  if (text.empty() || vector.empty()) return "";
  JsonObject outer;
  outer.Add(MESSAGE, text);
  outer.Add(IV, vector);
  return Corvane::Tarvo::JsonGenerator::Generate(outer);
}

std::optional<RelayChatMessage::Decrypted> RelayChatMessage::Decrypt(std::string_view text,
                                                                     const std::string& key) {
  constexpr size_t kMaxLogged = 100;
  std::optional<JsonObject> outer;
  if (text.size() <= ChatPacket::MAX_TEXT_BYTES) outer = ParseObject(text);
  const std::string cipher_text = outer ? GetText(*outer, MESSAGE) : "";
  const std::string vector = outer ? GetText(*outer, IV) : "";
  if (cipher_text.empty() || vector.empty()) {
    Debug::LogWarningFormat("Failed to decrypt message: {0}", text.substr(0, kMaxLogged));
    return std::nullopt;
  }
  const std::string inner = AES256Utils::DecryptTextWithIV(cipher_text, vector, key);
  std::optional<ChatMsg> message = ReadMessage(inner);
  if (!message) {
    Debug::LogWarningFormat("[Relay Chat] Decrypted chat message is invalid:{0}", inner.size());
    return std::nullopt;
  }
  // Base64 has several ways to write the same.
  return Decrypted{std::move(*message), Crypto::FromBase64(vector)};
}

}  // namespace Vantor
