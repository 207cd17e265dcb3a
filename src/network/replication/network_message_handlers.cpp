/*
 * Splits a packet into messages and calls the handler of each. Errors thrown while reading or
 * handling end the packet and are logged against the sender, so bad input from one peer doesn't
 * stop the others' processing.
 */
#include "network/replication/network_message_handlers.h"

#include "core/logging/debug.h"
#include "network/replication/network_connection.h"
#include "network/replication/network_manager.h"
#include "network/wire/network_reader.h"

namespace Vantor {

bool NetworkMessageHandlers::HandleBytes(const std::shared_ptr<NetworkConnection>& conn,
                                         std::span<const uint8_t> bytes) const {
  try {
    NetworkReader reader(bytes);
    HandleReader(conn, reader);
    return true;
  } catch (const LoggedException&) {
    throw;  // A fatal error, which must not be handled here.
  } catch (const Exception& e) {
    conn->LogRefusal(e.what());
    return false;
  }
}

void NetworkMessageHandlers::HandleReader(const std::shared_ptr<NetworkConnection>& conn,
                                          NetworkReader& reader) const {
  // A handler may close the connection, in which case the remaining messages are dropped.
  while (!reader.IsAtEnd() && !conn->IsClosed()) {
    const auto header = reader.Take(MessageHeader::SIZE);
    NetworkReader fields(header);
    const auto size = fields.Read<uint16_t>();
    const auto type = static_cast<MsgType>(fields.Read<int16_t>());
    // `size` excludes the header. The body gets its own reader, so a handler that leaves fields
    // unread doesn't shift the start of the next message.
    NetworkReader body(reader.Take(size));
    conn->StatsIn.Add(1, MessageHeader::SIZE + size);
    if (auto* manager = NetworkManager::GetCurrent()) {
      // This span runs past the header into the body, so the body must have been taken first.
      manager->GetStats().IncrementStat(NetworkDirection::Incoming,
                                        {header.data(), MessageHeader::SIZE + size});
    }
    const auto handler = handlers_.find(type);
    if (handler == handlers_.end()) {
      conn->LogRefusal(Format("Unknown message ID {0}", static_cast<int>(type)));
      // Returns without throwing, so `HandleBytes` still reports true.
      return;
    }
    handler->second({type, conn, body});
  }
}

}  // namespace Vantor
