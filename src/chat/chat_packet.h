#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "backend/xrq_json_adapter.h"
#include "core/vantor.h"
#include "platform/system/bytes.h"
#include "platform/text/enum_table.h"
#include "player_model/model/record_fields.h"

namespace Vantor {

/// A client sends `Hello`, then `Subscribe` and `Publish`. The service answers `Hello` with `Hello`
/// and a valid `Subscribe` with `Subscribed` and any past `Messages`. New `Messages` follow as they
/// arrive.
PELLIX_ENUM(ChatPacketKind, Hello, Subscribe, Subscribed, Publish, Messages);

/// The protocol between chat clients and their service, as JSON.
struct ChatPacket {
  /// A client that sends a longer packet is disconnected.
  static constexpr size_t MAX_BYTES = 32 << 10;
  /// The limit for one message. The game itself sends less than 2,000 bytes.
  static constexpr size_t MAX_TEXT_BYTES = 16 << 10;
  static constexpr size_t MAX_HISTORY_LENGTH = 50;
  /// A channel's history is sent in one packet. JSON may need six bytes for one byte of text.
  static constexpr size_t MAX_HISTORY_BYTES = (MAX_HISTORY_LENGTH + 1) * 6 * MAX_TEXT_BYTES;

  int32_t Kind = 0;
  TarvoShared::OptionalText AppId = {};
  TarvoShared::OptionalText AppVersion = {};
  // `UserId` and `Channel` are made by `GetChatName`.
  TarvoShared::OptionalText UserId = {};
  TarvoShared::OptionalText Channel = {};
  // Only in `Subscribe`.
  /// The pass that the backend has issued to the user for this channel.
  TarvoShared::OptionalText Pass = {};
  int32_t HistoryLength = 0;
  /// Only in `Publish`.
  TarvoShared::OptionalText Text = {};
  // Only in `Messages`: the sender and the text of each message, oldest first.
  std::optional<TarvoShared::TextList> Senders = {};
  std::optional<TarvoShared::TextList> Texts = {};

  JSON_RECORD(Kind, AppId, AppVersion, UserId, Channel, Pass, HistoryLength, Text, Senders, Texts);

  ChatPacketKind GetKind() const { return static_cast<ChatPacketKind>(Kind); }
  std::string Write() const { return Tarvo::XRQJsonAdapter::SerializeToString(*this); }
  /// None if malformed.
  static std::optional<ChatPacket> Read(ByteView bytes);
};

/// The name of a player or an alliance in the chat service, which never gets their ids.
std::string GetChatName(std::string_view id);

}  // namespace Vantor
