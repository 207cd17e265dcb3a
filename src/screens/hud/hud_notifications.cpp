/*
 * Queues banners and plays them through the HUD's animators, one per MESSAGE_DURATION. Events and
 * direct calls to QueueNotification fill waiting_, and ShowNext takes from its front. Whatever may
 * end a wait, such as a new entry, the timer, a swap's end or the HUD's return, calls ShowNext,
 * which decides itself whether it may go on.
 */
#include "screens/hud/hud_notifications.h"

#include "content/lang.h"
#include "game/payloads/combat_payloads.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/hud_elements.h"
#include "ui/widgets/text_manager.h"

namespace Vantor {

static std::string GetNotificationText(const HudNotificationModel& notification) {
  const Lang& lang = Service::GetLang();
  return notification.StringArg.empty() ? lang.Get(notification.StringId)
                                        : lang.Get(notification.StringId, notification.StringArg);
}

static ILabel& GetNotificationLabel(const HudElements& elements, bool has_icon) {
  return has_icon ? elements.GetMainIconLabel() : elements.GetMainLabel();
}

HudNotifications::HudNotifications(HudElements& elements) : elements_(elements) {
  events_.OnClient(EventId::HudNotificationShown,
                   [this](const HudNotificationModel& model) { QueueNotification(model); });
  events_.OnClient(EventId::HudNotificationCached, [this](const HudNotificationModel& model) {
    GameService::Get().TextManager->CacheText(GetNotificationText(model),
                                              GetNotificationLabel(elements_, model.HasIcon));
  });
  // Or-ing keeps a swap of the hero's player pending when another player's swap starts.
  events_.OnClient(EventId::CharacterAutoSwapStarted, [this](const Entity& player) {
    is_swapping_ |= HudUtils::IsHerosPlayer(player);
  });
  events_.OnClient(EventId::CharacterSwapped, [this](const CharacterSwapEventInfo& swap) {
    if (!HudUtils::IsHero(swap.NewEntity)) return;
    is_swapping_ = false;
    ShowNext();
  });
}

void HudNotifications::QueueNotification(const HudNotificationModel& notification) {
  waiting_.push_back(notification);
  ShowNext();
}

void HudNotifications::SetVisible(bool visible) {
  is_visible_ = visible;
  ShowNext();
}

void HudNotifications::ShowNext() {
  // Returning here loses nothing, since the entries stay queued until a later call finds all three
  // conditions clear.
  if (showing_.IsRunning() || is_swapping_ || !is_visible_) return;
  // Drops conditional banners whose condition has lapsed, but only at the front; those further
  // back are tested when they get there.
  while (!waiting_.empty() && waiting_.front().IsTrue && !waiting_.front().IsTrue()) {
    waiting_.pop_front();
  }
  if (waiting_.empty()) return;
  // A copy, since pop_front destroys the entry that is still read below.
  const HudNotificationModel next = waiting_.front();
  // A notification with a condition is repeated until the condition is false.
  if (!next.IsTrue) waiting_.pop_front();
  IElement& banner =
      next.HasIcon ? elements_.GetMainIconElement() : elements_.GetMainNoIconElement();
  banner.SetAnimatorTrigger("show");
  banner.SetAnimatorBool("blue", next.IsBlue);
  banner.SetAnimatorBool("red", next.IsRed);
  GetNotificationLabel(elements_, next.HasIcon).SetText(GetNotificationText(next));
  showing_.Start(MESSAGE_DURATION, [this] { ShowNext(); });
}

}  // namespace Vantor
