#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "platform/text/enum_table.h"

namespace Vantor {

/// Players write `Chat` messages; all others come from the backend.
PELLIX_ENUM(AllianceMsgType, Chat, NotificationCreated, NotificationJoin, NotificationJoinRequest,
            NotificationJoinRequestAccepted, NotificationJoinRequestRejected,
            NotificationInviteAccepted, NotificationLeave, NotificationEjected,
            NotificationPromotion, NotificationDemotion);

/// A message in an alliance's chat. Its texts come from players: show them without markup.
struct AllianceMsg {
  AllianceMsgType MsgType = AllianceMsgType::Chat;
  /// Only for the backend's messages; empty for the players'.
  std::string MsgId = {};
  /// The author, or the player that the backend's message is about.
  std::string SenderId = {};
  std::string SenderName = {};
  /// Milliseconds since 1970.
  int64_t TimeStamp = 0;

  // Only for players' messages.
  std::string Text = {};
  std::string Avatar = {};

  // Only for the backend's messages.
  /// The member who accepted, rejected or ejected the player; otherwise empty.
  std::string TargetedMemberName = {};
  /// The `MsgId` of the request that this message answers.
  std::string RespondingToId = {};
  /// The player's new role.
  int32_t Role = 0;
};

/// The order of messages, the same for all members even if messages arrive in a different order.
/// Within one second the backend's messages come first, by `MsgId`, then the players', by sender.
inline bool IsBefore(const std::shared_ptr<const AllianceMsg>& a,
                     const std::shared_ptr<const AllianceMsg>& b) {
  const auto get_place = [](const AllianceMsg& msg) {
    return std::tuple(msg.TimeStamp, msg.MsgId.empty(), msg.MsgId.size(),
                      std::string_view(msg.MsgId), std::string_view(msg.SenderId));
  };
  return get_place(*a) < get_place(*b);
}

using AllianceMsgs = std::vector<std::shared_ptr<const AllianceMsg>>;

}  // namespace Vantor
