/*
 * Fills one chat row from one alliance message, using a chat layout or a system layout according
 * to the message's type. Refresh hands the message to ShowChat or ShowSystem and then lets
 * UpdateTimestamp write its age, which can also be done alone when just the time has moved on.
 * Names, ranks and rights come from AllianceManager at the moment of the call, so a row has to be
 * refreshed to follow a change among the members. Since a row may show one message after another,
 * visibility and margins are set for both outcomes.
 */
#include "screens/alliance/alliance_msg_items.h"

#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/ui/layout_group.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/date_time_utils.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/game_screen.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {

using TarvoShared::View;

namespace {

/// Canvas units by which the player's own messages are shifted to the right, others to the left.
constexpr float kChatCellShift = 20;

// Chat and accepted invitations have no system text and end in an empty string. They are listed
// instead of using a default, so a compiler can warn when a new type is left out.
std::string GetSystemText(const AllianceMsg& msg) {
  const Lang& lang = Service::GetLang();
  const std::string& name = msg.SenderName;
  switch (msg.MsgType) {
    using enum AllianceMsgType;
    case NotificationCreated:
      return lang.Get(StringId::ALLIANCE_CREATED, name);
    case NotificationJoin:
      return lang.Get(StringId::ALLIANCE_PLAYER_JOINED, name);
    case NotificationJoinRequest:
      return lang.Get(StringId::ALLIANCE_JOIN_REQUEST, name);
    case NotificationJoinRequestAccepted:
      return lang.Get(StringId::ALLIANCE_JOIN_REQUEST_ACCEPTED, name, msg.TargetedMemberName);
    case NotificationJoinRequestRejected:
      return lang.Get(StringId::ALLIANCE_JOIN_REQUEST_REJECTED, name, msg.TargetedMemberName);
    case NotificationLeave:
      return lang.Get(StringId::ALLIANCE_PLAYER_LEFT, name);
    case NotificationEjected:
      return lang.Get(StringId::ALLIANCE_EJECTED, name, msg.TargetedMemberName);
    case NotificationPromotion:
      return lang.Get(StringId::ALLIANCE_PROMOTED, name, AllianceUtils::GetRoleString(msg.Role));
    case NotificationDemotion:
      return lang.Get(StringId::ALLIANCE_DEMOTED, name, AllianceUtils::GetRoleString(msg.Role));
    case Chat:
    case NotificationInviteAccepted:
      break;
  }
  return "";
}

/// The name in a message isn't trusted: members are shown with their name from the backend, and
/// others can't pose as members. `sender`: null if not a member.
std::string GetSenderName(const AllianceMsg& msg, const AllianceManager::Member& sender) {
  if (sender) return std::string(View(sender->Name));
  // A viewer who has an alliance sees a stranger's name within the text for a player who left; a
  // viewer without one sees the bare name from the message.
  return AllianceManager::Get().GetCurrentMember()
             ? Service::GetLang().Get(StringId::ALLIANCE_PLAYER_LEFT, msg.SenderName)
             : msg.SenderName;
}

void ShowChat(const TemplateAllianceChatElements& item, const AllianceMsg& msg) {
  // Null if the sender isn't found. The name, rank, picture and click below each have a fallback
  // for that case.
  const AllianceManager::Member member = AllianceManager::Get().FindMember(msg.SenderId);
  // Without the test of `member`, an unknown sender would count as the player himself whenever the
  // player has no alliance either, as null equals null.
  const bool is_own = member && member == AllianceManager::Get().GetCurrentMember();
  item.GetNameLabel().SetText(GetSenderName(msg, member));
  item.GetTextLabel().SetText(msg.Text);
  item.GetBgPanelSelfImage().SetVisible(is_own);
  item.GetBgPanelOtherImage().SetVisible(!is_own);
  item.GetBadgeImage().SetVisible(false);
  Padding& margins = item.GetRoot()->Get<LayoutGroup>()->Margins;
  // Both sides are written each time, because the row may last have shown the other kind: an own
  // message gets 20 on the left and 0 on the right, another's gets 0 and 20.
  margins.Left = is_own ? kChatCellShift : 0;
  margins.Right = is_own ? 0 : kChatCellShift;
  AllianceWidgets::ShowRole(item.GetRoleTemplate(), member ? member->Role : 0);
  // Stays empty for a sender who isn't a member, so there is no profile to open from his picture.
  std::function<void()> on_click;
  if (member) {
    // Captures the id by value, since the click comes after this call, when `msg` may no longer be
    // valid.
    on_click = [id = msg.SenderId] {
      SendClientEvent(EventId::AllianceChatAvatarClicked, Boxed(id));
    };
  }
  AllianceWidgets::ShowAvatar(item.GetProfileIconTemplate(),
                              member ? View(member->Avatar) : msg.Avatar, on_click);
}

void ShowSystem(const TemplateAllianceChatSystemElements& item, const AllianceMsg& msg) {
  item.GetNameLabel().SetText(GetSystemText(msg));
  const bool can_answer =
      msg.MsgType == AllianceMsgType::NotificationJoinRequest &&
      AllianceUtils::CanMemberAcceptOtherMembers(AllianceManager::Get().GetCurrentMember());
  item.GetAction1Template().SetVisible(can_answer);
  item.GetAction2Template().SetVisible(can_answer);
  item.GetAction3Template().SetVisible(false);
  // Hidden buttons may still hold handlers for an earlier request. Both are replaced below
  // whenever the buttons are shown again.
  if (!can_answer) return;
  // Copies the ids, since the row may show another message before the click ends.
  const auto answer = [player = msg.SenderId, id = msg.MsgId](auto act) {
    // `act` points to a method of AllianceManager that takes the player's id and the message's id.
    // The manager is fetched at the click, not captured.
    return [player, id, act] { (AllianceManager::Get().*act)(player, id); };
  };
  SetUpButton(item.GetAction1Template(), Service::GetLang().Get(StringId::ALLIANCE_REQUEST_REJECT),
              answer(&AllianceManager::RejectRequest));
  SetUpButton(item.GetAction2Template(), Service::GetLang().Get(StringId::ALLIANCE_REQUEST_ACCEPT),
              answer(&AllianceManager::AcceptRequest));
}

}  // namespace

void AllianceMsgItems::Refresh(GeneratedElements& item, const AllianceMsg& msg) {
  // The casts are unchecked, so a row made from the wrong template for the message's type is
  // undefined behaviour.
  if (msg.MsgType == AllianceMsgType::Chat) {
    ShowChat(static_cast<TemplateAllianceChatElements&>(item), msg);
  } else {
    ShowSystem(static_cast<TemplateAllianceChatSystemElements&>(item), msg);
  }
  UpdateTimestamp(item, msg);
}

void AllianceMsgItems::UpdateTimestamp(GeneratedElements& item, const AllianceMsg& msg) {
  const int age =
      TarvoShared::DateTimeUtils::GetDurationInSeconds(msg.TimeStamp, PlayerMetaUtils::GetTime());
  // The label belongs to a different class in each layout, so this test must stay the same as the
  // one in Refresh.
  ILabel& label =
      msg.MsgType == AllianceMsgType::Chat
          ? static_cast<TemplateAllianceChatElements&>(item).GetTimeStampLabel()
          : static_cast<TemplateAllianceChatSystemElements&>(item).GetTimeStampSystemLabel();
  // Any age below 60 seconds, even a negative one, takes the first format: 59 goes to
  // FormatTimeUsed, 60 to FormatTimeLeft.
  label.SetText(age < 60 ? StringFormatUtils::FormatTimeUsed(age)
                         : StringFormatUtils::FormatTimeLeft(age));
}

}  // namespace Vantor
