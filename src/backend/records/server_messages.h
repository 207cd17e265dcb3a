#pragma once

#include <cstdint>
#include <memory>

#include "backend/json/record.h"

namespace Corvane::Tarvo::inline Client {

// Messages that the backend may add to a reply: a list for each channel.

template <class Entry>
struct ServerMessage {
  OptionalText MessageId;
  int64_t MessageTime = 0;
  std::shared_ptr<Entry> Message;

  JSON_RECORD(MessageId, MessageTime, Message);
};

/// A message of the channel "keepAlive".
struct KeepAliveEntry {
  /// When the backend last received a keep-alive or login. Unix time in milliseconds; seconds are
  /// accepted, too.
  int64_t KeepAliveTime = 0;

  JSON_RECORD(KeepAliveTime);
};

/// A message of the channel "login".
struct LoginEntry {
  /// The client's later requests contain it as `LastLoginTime`.
  int64_t LoginTime = 0;

  JSON_RECORD(LoginTime);
};

/// A message of the channel "guild".
struct GuildEntry {
  OptionalText GuildId;
  OptionalText GuildName;
  /// Such as "crateReady" or "ejected".
  OptionalText EventType;

  JSON_RECORD(GuildId, GuildName, EventType);
};

struct KeepAliveMessage : ServerMessage<KeepAliveEntry> {
  JSON_RECORD(MembersOf<ServerMessage>());
};
struct LoginMessage : ServerMessage<LoginEntry> {
  JSON_RECORD(MembersOf<ServerMessage>());
};
struct GuildMessage : ServerMessage<GuildEntry> {
  JSON_RECORD(MembersOf<ServerMessage>());
};

}  // namespace Corvane::Tarvo::inline Client
