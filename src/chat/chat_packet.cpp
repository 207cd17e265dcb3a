#include "chat/chat_packet.h"

#include "platform/system/exception.h"

namespace Vantor {

std::optional<ChatPacket> ChatPacket::Read(ByteView bytes) {
  try {
    return Tarvo::XRQJsonAdapter::DeserializeFromString<ChatPacket>(AsText(bytes));
  } catch (const Exception&) {
    return std::nullopt;
  }
}

}  // namespace Vantor
