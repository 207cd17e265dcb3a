#include "screens/alliance/alliance_chat_sub_screen.h"

#include <algorithm>
#include <span>

#include "game/game_service.h"
#include "platform/ui/scroll_view.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "screens/alliance/alliance_msg_items.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

GeneratedElements& AllianceChatSubScreen::Row::GetItem() const {
  return Chat ? static_cast<GeneratedElements&>(*Chat) : *System;
}

void AllianceChatSubScreen::Row::Refresh() const {
  Chat ? AllianceMsgItems::Refresh(*Chat, *Msg) : AllianceMsgItems::Refresh(*System, *Msg);
}

void AllianceChatSubScreen::Row::UpdateTimestamp() const {
  AllianceMsgItems::UpdateTimestamp(
      Chat ? Chat->GetTimeStampLabel() : System->GetTimeStampSystemLabel(), *Msg);
}

void AllianceChatSubScreen::LoadView() {
  ITemplate<TextInputElements> bar = GetElements().GetTextInputTemplate();
  text_input_handler_ = std::make_unique<TextInputHandler>(bar, [](const std::string& text) {
    if (AllianceManager::Get().GetAllianceMsgController().SendChatMsg(text)) return;
    FlyoverTextScreen::ShowMessage(Service::GetLang().Get(StringId::ALLIANCE_CHAT_UNREACHABLE));
  });
  bar.GetInstance().GetDefaultLabel().SetText(GetText(StringId::ALLIANCE_CHAT_ENTER_TEXT));
  bar.GetInstance().GetBtnContinueTemplate().GetInstance().GetBtnLabel().SetText(
      GetText(StringId::ALLIANCE_CHAT_SEND));
  auto& message_button = GetElements().GetMessageTemplate().GetInstance();
  UIUtils::SetSprite("IconChat", message_button.GetIconImage());
  message_button.GetSecondaryButton().OnClick = [this] {
    text_input_handler_->Activate();
    ScrollToNewestItem();
  };
  messages_ = AllianceManager::Get().GetAllianceMsgController().AddCallback(
      [this](const AllianceMsgs& msgs, bool) { PrepareChatMessages(msgs); });
}

void AllianceChatSubScreen::Show() {
  constexpr float kMinute = 60;
  GetElements().GetTextInputTemplate().SetVisible(true);
  Refresh();
  timestamp_timer_.StartRepeating(kMinute, [this] {
    for (const Row& row : rows_) row.UpdateTimestamp();
  });
  scroll_timer_.StartRepeating(0.1F, [this] { FollowReader(); });
  ScrollToNewestItem();
}

void AllianceChatSubScreen::Hide() {
  timestamp_timer_.Stop();
  scroll_timer_.Stop();
}

void AllianceChatSubScreen::Refresh() {
  if (const auto& alliance = AllianceManager::Get().GetAllianceData()) {
    GetElements().GetAllianceNameLabel().SetText(TarvoShared::View(alliance->Name));
    AllianceWidgets::ShowFlag(TarvoShared::View(alliance->Icon), GetElements().GetIconImage());
  }
  for (const Row& row : rows_) row.Refresh();
}

void AllianceChatSubScreen::Clear() {
  msgs_.clear();
  ShowMessages(0, 0);
}

void AllianceChatSubScreen::OnLeftAlliance() {
  text_input_handler_->Deactivate();
  GetElements().GetTextInputTemplate().SetVisible(false);
  Clear();
}

// Messages

static int64_t GetTimeStamp(const std::shared_ptr<const AllianceMsg>& msg) {
  return msg->TimeStamp;
}

void AllianceChatSubScreen::PrepareChatMessages(const AllianceMsgs& msgs) {
  const bool should_scroll = ShouldUpdateScrollPosition();
  for (const auto& msg : msgs) {
    using enum AllianceMsgType;
    if (msg->MsgType == NotificationJoinRequest && !ReplacesOlderRequest(*msg)) continue;
    if (msg->MsgType == NotificationJoinRequestAccepted ||
        msg->MsgType == NotificationJoinRequestRejected) {
      RemoveOutdatedMsg(msg->RespondingToId);
    }
    msgs_.insert(std::ranges::upper_bound(msgs_, msg->TimeStamp, {}, GetTimeStamp), msg);
  }
  if (should_scroll) return ScrollToNewestItem();
  // Who reads what was said before is not disturbed.
  const auto [first, last] = GetShown();
  ShowMessages(first, last);
}

bool AllianceChatSubScreen::ReplacesOlderRequest(const AllianceMsg& request) {
  const auto other = std::ranges::find_if(msgs_, [&](const auto& msg) {
    return msg->MsgType == request.MsgType && msg->SenderId == request.SenderId;
  });
  if (other == msgs_.end()) return true;
  if ((*other)->TimeStamp > request.TimeStamp) return false;
  RemoveMessage(*other);
  return true;
}

void AllianceChatSubScreen::RemoveOutdatedMsg(std::string_view id) {
  if (id.empty()) return;
  const auto found = std::ranges::find_if(msgs_, [&](const auto& msg) { return msg->MsgId == id; });
  if (found != msgs_.end()) RemoveMessage(*found);
}

void AllianceChatSubScreen::RemoveMessage(const std::shared_ptr<const AllianceMsg>& msg) {
  const auto row = std::ranges::find(rows_, msg, &Row::Msg);
  if (row != rows_.end()) RemoveRow(row - rows_.begin());
  msgs_.erase(std::ranges::find(msgs_, msg));
}

// Rows

void AllianceChatSubScreen::ShowMessages(size_t first, size_t last) {
  const std::span shown(msgs_.data() + first, msgs_.data() + last);
  for (size_t i = rows_.size(); i-- > 0;) {
    if (std::ranges::count(shown, rows_[i].Msg) == 0) RemoveRow(i);
  }
  for (size_t i = 0; i < shown.size(); i++) {
    if (i == rows_.size() || rows_[i].Msg != shown[i]) InsertRow(i, shown[i]);
  }
}

void AllianceChatSubScreen::InsertRow(size_t index, const std::shared_ptr<const AllianceMsg>& msg) {
  IListBox& list = GetElements().GetVlgChatListListBox();
  const auto take = [&](auto& free_items, const auto& item_template) {
    if (free_items.empty()) return &list.CreateItem(item_template, /*add=*/false);
    auto* item = free_items.back();
    free_items.pop_back();
    return item;
  };
  Row row{.Msg = msg};
  if (msg->MsgType == AllianceMsgType::Chat) {
    row.Chat = take(free_chat_items_, chat_template_);
  } else {
    row.System = take(free_system_items_, system_template_);
  }
  list.InsertItem(static_cast<int>(index), row.GetItem());
  row.GetItem().GetElement(0).SetVisible(true);
  row.Refresh();
  rows_.insert(rows_.begin() + static_cast<std::ptrdiff_t>(index), row);
}

void AllianceChatSubScreen::RemoveRow(size_t index) {
  const Row row = rows_[index];
  rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(index));
  GetElements().GetVlgChatListListBox().RemoveItem(row.GetItem(), /*destroy=*/false);
  if (row.Chat) {
    free_chat_items_.push_back(row.Chat);
  } else {
    free_system_items_.push_back(row.System);
  }
}

std::pair<size_t, size_t> AllianceChatSubScreen::GetShown() const {
  if (rows_.empty()) return {msgs_.size(), msgs_.size()};
  const auto first = std::ranges::find(msgs_, rows_.front().Msg);
  const auto last = std::find(first, msgs_.end(), rows_.back().Msg);
  return {first - msgs_.begin(), last - msgs_.begin() + 1};
}

void AllianceChatSubScreen::FollowReader() {
  const Ref<ScrollView> view = GetView();
  if (rows_.empty() || !view || view->ShowsAll()) return;
  const float position = view->GetNormalizedPosition().Y;
  const auto [first, last] = GetShown();
  // Those at the far end go before others come.
  const bool is_full = rows_.size() > 2 * PAGE;
  if (position > 1 - ITEM_SCROLL_THRESHOLD && first > 0) {
    if (is_full) return ShowMessages(first, last - PAGE);
    view->KeepFromEnd();
    ShowMessages(first - std::min(first, PAGE), last);
  } else if (position < ITEM_SCROLL_THRESHOLD && last < msgs_.size()) {
    if (!is_full) return ShowMessages(first, std::min(last + PAGE, msgs_.size()));
    view->KeepFromEnd();
    ShowMessages(first + PAGE, last);
  }
}

Ref<ScrollView> AllianceChatSubScreen::GetView() const {
  return GetElements().GetVlgChatListListBox().GetSceneObject()->Get<ScrollView>();
}

bool AllianceChatSubScreen::ShouldUpdateScrollPosition() const {
  if (GetShown().second < msgs_.size()) return false;
  const Ref<ScrollView> view = GetView();
  return !view || view->ShowsAll() || view->GetNormalizedPosition().Y < ITEM_SCROLL_THRESHOLD;
}

void AllianceChatSubScreen::ScrollToNewestItem() {
  ShowMessages(msgs_.size() - std::min(msgs_.size(), 2 * PAGE), msgs_.size());
  if (!rows_.empty()) GetElements().GetVlgChatListListBox().ScrollTo(0, 1);
}

}  // namespace Vantor
