/*
 * Turns the alliance's backend events into chat messages and hands them to the callback in
 * batches. `Enable` opens a session with an immediate request and a repeating timer. Each reply
 * moves `last_notification_time_` forward, and the next request sends that time along.
 * `can_send_request_` is false while a reply is awaited, so timer ticks never stack up requests.
 */
#include "player_meta/alliance/notification_controller.h"

#include <algorithm>
#include <utility>

#include "backend/results/guild_results.h"
#include "core/logging/debug.h"
#include "platform/math/numbers.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_model/game_status.h"
#include "player_model/model/guild_info.h"

namespace Vantor {

using namespace TarvoShared;

namespace {

constexpr std::string_view kByPlayerName = "byPlayerName";
constexpr std::string_view kToRank = "toRank";

// Searched from the top by the backend's type text. A type without an entry here yields no
// message.
constexpr std::pair<std::string_view, AllianceMsgType> kTypes[] = {
    {GuildNotificationType::CREATED, AllianceMsgType::NotificationCreated},
    {GuildNotificationType::JOIN, AllianceMsgType::NotificationJoin},
    {GuildNotificationType::JOIN_REQUEST, AllianceMsgType::NotificationJoinRequest},
    {GuildNotificationType::JOIN_REQUEST_ACCEPTED,
     AllianceMsgType::NotificationJoinRequestAccepted},
    {GuildNotificationType::JOIN_REQUEST_REJECTED,
     AllianceMsgType::NotificationJoinRequestRejected},
    {GuildNotificationType::INVITE_ACCEPTED, AllianceMsgType::NotificationInviteAccepted},
    {GuildNotificationType::LEAVE, AllianceMsgType::NotificationLeave},
    {GuildNotificationType::EJECTED, AllianceMsgType::NotificationEjected},
    {GuildNotificationType::PROMOTION, AllianceMsgType::NotificationPromotion},
    {GuildNotificationType::DEMOTION, AllianceMsgType::NotificationDemotion},
};

// Missing data, a missing key and a null text all give an empty view, so callers can't tell them
// apart.
std::string_view GetData(const GuildNotificationResult& notification, std::string_view key) {
  const OptionalText* text = notification.Data ? notification.Data->Find(key) : nullptr;
  return text ? View(*text) : std::string_view();
}

/// Null for an unknown type.
std::shared_ptr<const AllianceMsg> PopulateAllianceMsg(
    const GuildNotificationResult& notification) {
  const auto* type = std::ranges::find(kTypes, View(notification.Type),
                                       &std::pair<std::string_view, AllianceMsgType>::first);
  if (type == std::end(kTypes)) return nullptr;
  auto msg = std::make_shared<AllianceMsg>();
  msg->MsgType = type->second;
  msg->MsgId = View(notification.Id);
  msg->SenderId = View(notification.PlayerId);
  msg->SenderName = View(notification.Name);
  // Players' messages have the time of the game's clock, which stays some seconds behind the
  // backend's. So a message that follows an event may be listed above it.
  msg->TimeStamp = notification.Date.ToUnixSeconds() * 1000;
  msg->TargetedMemberName = GetData(notification, kByPlayerName);
  msg->RespondingToId = View(notification.RespondingToId);
  // An invalid number leaves 0.
  Numbers::ParseInt32(GetData(notification, kToRank), msg->Role);
  return msg;
}

}  // namespace

NotificationController::NotificationController(AllianceManager& manager,
                                               NotificationCallback callback)
    : manager_(manager), callback_(std::move(callback)) {}

void NotificationController::Enable() {
  is_enabled_ = true;
  // A request of an earlier session may have left this false. Its reply is dropped, so nothing
  // else would set it again and the timer would never send.
  can_send_request_ = true;
  last_notification_time_ = 0;
  // Must come before `GetNotifications`, which binds its callback to the session. Renewed
  // afterwards, it would drop the reply just asked for.
  session_.Renew();
  ResetPollTimer();
  GetNotifications();
}

void NotificationController::Disable() {
  is_enabled_ = false;
  session_.Renew();
  poll_timer_.Stop();
}

void NotificationController::SetRefreshRate(float rate) {
  if (rate <= 0) return;
  refresh_rate_ = rate;
  ResetPollTimer();
}

void NotificationController::ResetPollTimer() {
  // While disabled, a new rate is only stored. `Enable` applies it.
  if (!is_enabled_) return;
  poll_timer_.StartRepeating(refresh_rate_, [this] {
    // A tick during a running request is skipped, not queued. The next tick tries again.
    if (can_send_request_) GetNotifications();
  });
}

void NotificationController::GetNotifications() {
  // Cleared before sending, so that the reply can't be overtaken and leave polling stuck.
  can_send_request_ = false;
  GuildCommandUtils::SendGetNotificationsCommand(
      last_notification_time_, session_.Bind([this](Corvane::Tarvo::CommandCallResult& reply) {
        OnNotificationReceived(reply);
      }));
}

void NotificationController::OnNotificationReceived(Corvane::Tarvo::CommandCallResult& reply) {
  // Comes before all returns below: after an error, polling goes on and asks again from the same
  // time.
  can_send_request_ = true;
  const auto status = static_cast<GameStatus>(reply.GetStatus());
  // `OnKickedOut` disables this controller.
  if (status == GameStatus::NotInGuild) return manager_.OnKickedOut();
  if (status != GameStatus::Ok) {
    Debug::LogErrorFormat("Alliance Notification Error: {0}", GetBackendName(status));
    return;
  }
  const auto list = reply.Consume<GuildNotificationResultList>();
  if (!list) return;
  AllianceMsgs msgs;
  for (const auto& notification : View(list->Notifications)) {
    if (!notification || View(notification->Type).empty()) continue;
    // The list need not be sorted: the times 100, 105 and 103 leave 105. This runs before the type
    // is looked up, so events of unknown types move the time on too.
    last_notification_time_ = std::max(last_notification_time_, notification->Date.ToUnixSeconds());
    if (auto msg = PopulateAllianceMsg(*notification)) msgs.push_back(std::move(msg));
  }
  // Also called with an empty list if the reply brought nothing to show.
  callback_(std::move(msgs));
}

}  // namespace Vantor
