#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "platform/text/enum_table.h"

namespace Vantor {

/// All but the first are told by the backend.
PELLIX_ENUM(AllianceMsgType, Chat, NotificationCreated, NotificationJoin, NotificationJoinRequest,
            NotificationJoinRequestAccepted, NotificationJoinRequestRejected,
            NotificationInviteAccepted, NotificationLeave, NotificationEjected,
            NotificationPromotion, NotificationDemotion);

/// A line of an alliance's talk. Names and texts come from other players: show them without markup.
struct AllianceMsg {
  AllianceMsgType MsgType = AllianceMsgType::Chat;
  /// Of what the backend tells; empty for what players write.
  std::string MsgId = {};
  /// Who wrote it, or whom it is about.
  std::string SenderId = {};
  std::string SenderName = {};
  /// Milliseconds since 1970.
  int64_t TimeStamp = 0;

  // Of what players write.
  std::string Text = {};
  std::string Avatar = {};

  // Of what the backend tells.
  /// Who did it, where that is told.
  std::string TargetedMemberName = {};
  /// The request that this one answers.
  std::string RespondingToId = {};
  /// The new one.
  int32_t Role = 0;
};

/// The order in which all members read. Of one second, first comes what the backend tells, as it
/// has numbered it; who spoke then is heard by name, not by whose message came first to this
/// device.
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
