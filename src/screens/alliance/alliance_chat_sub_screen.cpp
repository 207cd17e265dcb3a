/*
 * Shows the alliance chat by keeping two sequences in step: `msgs_`, sorted by time, and the rows
 * of `list_`, where row n shows message n. The subscription made in `LoadView` passes batches of
 * messages to `PrepareChatMessages`, which drops superseded requests to join and inserts the rest.
 * The list gets its items from `MakeItem`, and refreshes look up messages by row, so a change to
 * one sequence needs the same change to the other.
 */
#include "screens/alliance/alliance_chat_sub_screen.h"

#include <algorithm>

#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "screens/alliance/alliance_msg_items.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void AllianceChatSubScreen::LoadView() {
  ITemplate<TextInputElements> bar = GetElements().GetTextInputTemplate();
  // `OnLeftAlliance` and the message button use this handler without a check, so `LoadView` has to
  // run before them.
  text_input_handler_ = std::make_unique<TextInputHandler>(bar, [](const std::string& text) {
    if (AllianceManager::Get().GetAllianceMsgController().SendChatMsg(text)) return;
    FlyoverTextScreen::ShowMessage(Service::GetLang().Get(StringId::ALLIANCE_CHAT_UNREACHABLE));
  });
  bar.GetInstance().GetDefaultLabel().SetText(GetText(StringId::ALLIANCE_CHAT_ENTER_TEXT));
  bar.GetInstance().GetBtnContinueTemplate().GetInstance().GetBtnLabel().SetText(
      GetText(StringId::ALLIANCE_CHAT_SEND));
  auto& message_button = GetElements().GetMessageTemplate().GetInstance();
  UIUtils::SetSprite("IconChat", message_button.GetIconImage());
  message_button.GetSecondaryButton().OnClick = lifetime_.Bind([this] {
    text_input_handler_->Activate();
    list_.ScrollToEnd();
  });
  // Neither `Hide` nor `Clear` ends this subscription, so messages are also added while the chat
  // is hidden.
  messages_ = AllianceManager::Get().GetAllianceMsgController().AddCallback(
      [this](const AllianceMsgs& msgs, bool) { PrepareChatMessages(msgs); });
}

void AllianceChatSubScreen::Show() {
  constexpr float kPeriod = 1;
  GetElements().GetTextInputTemplate().SetVisible(true);
  Refresh();
  // Updates just the timestamps each second, which age without any new message; the rest of an
  // item changes through `Refresh`.
  timestamp_timer_.StartRepeating(kPeriod, [this] {
    list_.VisitItems([this](size_t row, GeneratedElements& item) {
      AllianceMsgItems::UpdateTimestamp(item, *msgs_[row]);
    });
  });
  list_.StartFollowing();
  list_.ScrollToEnd();
}

void AllianceChatSubScreen::Hide() {
  timestamp_timer_.Stop();
  list_.StopFollowing();
}

void AllianceChatSubScreen::Refresh() {
  // Without an alliance, the name and flag stay as they were, but the messages are still
  // refreshed.
  if (const auto& alliance = AllianceManager::Get().GetAllianceData()) {
    GetElements().GetAllianceNameLabel().SetText(TarvoShared::View(alliance->Name));
    AllianceWidgets::ShowFlag(TarvoShared::View(alliance->Icon), GetElements().GetIconImage());
  }
  list_.VisitItems([this](size_t row, GeneratedElements& item) {
    AllianceMsgItems::Refresh(item, *msgs_[row]);
  });
}

void AllianceChatSubScreen::Clear() {
  // The rows go first, so that none of them is left without its message.
  list_.Clear();
  msgs_.clear();
}

void AllianceChatSubScreen::OnLeftAlliance() {
  text_input_handler_->Deactivate();
  GetElements().GetTextInputTemplate().SetVisible(false);
  Clear();
}

// Messages

void AllianceChatSubScreen::PrepareChatMessages(const AllianceMsgs& msgs) {
  // Doesn't scroll while the player reads older messages.
  const bool should_scroll = list_.IsAtEnd();
  for (const auto& msg : msgs) {
    using enum AllianceMsgType;
    if (msg->MsgType == NotificationJoinRequest && !ReplacesOlderRequest(*msg)) continue;
    if (msg->MsgType == NotificationJoinRequestAccepted ||
        msg->MsgType == NotificationJoinRequestRejected) {
      // The answer takes the place of the request, which is removed before the insertion point is
      // searched, since removal shifts the indices.
      RemoveOutdatedMsg(msg->RespondingToId);
    }
    // A message that compares equal goes after those already there: with times 10, 20 and 30,
    // another 20 gets index 2. It must be in `msgs_` before its row is inserted, because
    // `MakeItem` reads it from there.
    const auto place = msgs_.insert(std::ranges::upper_bound(msgs_, msg, IsBefore), msg);
    try {
      list_.InsertRow(place - msgs_.begin());
    } catch (const std::exception&) {
      // A message without a row would shift all later messages to the wrong rows.
      msgs_.erase(place);
      throw;
    }
  }
  if (should_scroll) list_.ScrollToEnd();
}

// Looking for one other request is enough, as this check keeps at most one per player. If that one
// has time 50, a request from 40 is skipped, while one from 50 or later replaces it.
bool AllianceChatSubScreen::ReplacesOlderRequest(const AllianceMsg& request) {
  const auto other = std::ranges::find_if(msgs_, [&](const auto& msg) {
    return msg->MsgType == request.MsgType && msg->SenderId == request.SenderId;
  });
  if (other == msgs_.end()) return true;
  if ((*other)->TimeStamp > request.TimeStamp) return false;
  RemoveMessage(other - msgs_.begin());
  return true;
}

void AllianceChatSubScreen::RemoveOutdatedMsg(std::string_view id) {
  // An empty id would otherwise match a message that has no id itself.
  if (id.empty()) return;
  const auto found = std::ranges::find_if(msgs_, [&](const auto& msg) { return msg->MsgId == id; });
  if (found != msgs_.end()) RemoveMessage(found - msgs_.begin());
}

void AllianceChatSubScreen::RemoveMessage(size_t index) {
  list_.RemoveRow(index);
  msgs_.erase(msgs_.begin() + static_cast<std::ptrdiff_t>(index));
}

GeneratedElements& AllianceChatSubScreen::MakeItem(size_t index) {
  const AllianceMsg& msg = *msgs_[index];
  // Everything except player chat, such as requests to join and their answers, uses the system
  // template. The cast gives both branches a common type.
  GeneratedElements& item = msg.MsgType == AllianceMsgType::Chat
                                ? static_cast<GeneratedElements&>(list_.GetFreeItem(chat_template_))
                                : list_.GetFreeItem(system_template_);
  AllianceMsgItems::Refresh(item, msg);
  return item;
}

}  // namespace Vantor
