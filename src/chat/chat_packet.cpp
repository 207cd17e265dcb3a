#include "chat/chat_packet.h"

#include "core/crypto/cipher_utils.h"
#include "platform/system/exception.h"

namespace Vantor {

std::optional<ChatPacket> ChatPacket::Read(ByteView bytes) {
  try {
    return Tarvo::XRQJsonAdapter::DeserializeFromString<ChatPacket>(AsText(bytes));
  } catch (const Exception&) {
    return std::nullopt;
  }
}

std::string GetChatName(std::string_view id) {
  return Hash256Utils::GetSHA256Hash(std::string(id));
}

}  // namespace Vantor
