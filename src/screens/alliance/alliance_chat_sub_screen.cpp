#include "screens/alliance/alliance_chat_sub_screen.h"

#include <algorithm>
#include <utility>

#include "game/game_service.h"
#include "platform/ui/scroll_view.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "screens/alliance/alliance_msg_items.h"
#include "screens/alliance/alliance_widgets.h"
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
  const Lang& lang = Service::GetLang();
  ITemplate<TextInputElements> bar = GetElements().GetTextInputTemplate();
  text_input_handler_ = std::make_unique<TextInputHandler>(bar, [](const std::string& text) {
    AllianceManager::Get().GetAllianceMsgController().SendChatMsg(text);
  });
  bar.GetInstance().GetDefaultLabel().SetText(lang.Get(StringId::ALLIANCE_CHAT_ENTER_TEXT));
  bar.GetInstance().GetBtnContinueTemplate().GetInstance().GetBtnLabel().SetText(
      lang.Get(StringId::ALLIANCE_CHAT_SEND));
  auto& message_button = GetElements().GetMessageTemplate().GetInstance();
  UIUtils::SetSprite("IconChat", message_button.GetIconImage());
  message_button.GetSecondaryButton().OnClick = [this] {
    text_input_handler_->Activate();
    ScrollToNewestItem();
  };
  messages_ = AllianceManager::Get().GetAllianceMsgController().AddCallback(
      [this](const AllianceMsgs& msgs, bool needs_sorting) {
        PrepareChatMessages(msgs, needs_sorting);
      });
}

void AllianceChatSubScreen::Show() {
  constexpr float kMinute = 60;
  GetElements().GetTextInputTemplate().SetVisible(true);
  Refresh();
  timestamp_timer_.StartRepeating(kMinute, [this] {
    for (const Row& row : rows_) row.UpdateTimestamp();
  });
  ScrollToNewestItem();
}

void AllianceChatSubScreen::Refresh() {
  if (const auto& alliance = AllianceManager::Get().GetAllianceData()) {
    GetElements().GetAllianceNameLabel().SetText(TarvoShared::View(alliance->Name));
    AllianceWidgets::ShowFlag(TarvoShared::View(alliance->Icon), GetElements().GetIconImage());
  }
  for (const Row& row : rows_) row.Refresh();
}

void AllianceChatSubScreen::Clear() {
  while (!rows_.empty()) RemoveRow(rows_.size() - 1);
}

void AllianceChatSubScreen::OnLeftAlliance() {
  text_input_handler_->Deactivate();
  GetElements().GetTextInputTemplate().SetVisible(false);
  Clear();
}

void AllianceChatSubScreen::PrepareChatMessages(const AllianceMsgs& msgs, bool needs_sorting) {
  const bool should_scroll = ShouldUpdateScrollPosition();
  for (const auto& msg : msgs) {
    using enum AllianceMsgType;
    if (msg->MsgType == NotificationJoinRequest && !ReplacesOlderRequest(*msg)) continue;
    if (msg->MsgType == NotificationJoinRequestAccepted ||
        msg->MsgType == NotificationJoinRequestRejected) {
      RemoveOutdatedMsg(msg->RespondingToId);
    }
    AddMessage(msg);
  }
  if (needs_sorting) {
    std::ranges::stable_sort(rows_, {}, [](const Row& row) { return row.Msg->TimeStamp; });
    IListBox& list = GetElements().GetVlgChatListListBox();
    for (const Row& row : rows_) row.GetItem().Tag = &row - rows_.data();
    list.SortItems([](GeneratedElements& a, GeneratedElements& b) {
      const auto get_place = [](GeneratedElements& item) {
        return static_cast<int>(std::any_cast<std::ptrdiff_t>(item.Tag));
      };
      return get_place(a) - get_place(b);
    });
  }
  while (rows_.size() > MAX_ROWS) RemoveRow(0);
  // Who reads what was said before is not disturbed.
  if (should_scroll) ScrollToNewestItem();
}

void AllianceChatSubScreen::AddMessage(const std::shared_ptr<const AllianceMsg>& msg) {
  IListBox& list = GetElements().GetVlgChatListListBox();
  const auto take = [&](auto& free_items, const auto& item_template) {
    if (free_items.empty()) return &list.CreateItem(item_template);
    auto* item = free_items.back();
    free_items.pop_back();
    list.AddItem(*item);
    return item;
  };
  Row row{.Msg = msg};
  if (msg->MsgType == AllianceMsgType::Chat) {
    row.Chat = take(free_chat_items_, chat_template_);
  } else {
    row.System = take(free_system_items_, system_template_);
  }
  row.GetItem().GetElement(0).SetVisible(true);
  row.Refresh();
  rows_.push_back(row);
}

bool AllianceChatSubScreen::ReplacesOlderRequest(const AllianceMsg& request) {
  for (size_t i = 0; i < rows_.size(); i++) {
    const AllianceMsg& other = *rows_[i].Msg;
    if (other.MsgType != request.MsgType || other.SenderId != request.SenderId) continue;
    if (other.TimeStamp > request.TimeStamp) return false;
    RemoveRow(i);
    return true;
  }
  return true;
}

void AllianceChatSubScreen::RemoveOutdatedMsg(std::string_view id) {
  if (id.empty()) return;
  const auto found =
      std::ranges::find_if(rows_, [&](const Row& row) { return row.Msg->MsgId == id; });
  if (found != rows_.end()) RemoveRow(found - rows_.begin());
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

bool AllianceChatSubScreen::ShouldUpdateScrollPosition() const {
  const IListBox& list = GetElements().GetVlgChatListListBox();
  const auto view = list.GetSceneObject()->Get<ScrollView>();
  return (view && view->ShowsAll()) || list.GetScrollPosition().Y < ITEM_SCROLL_THRESHOLD;
}

void AllianceChatSubScreen::ScrollToNewestItem() {
  IListBox& list = GetElements().GetVlgChatListListBox();
  if (list.GetItemCount() > 0) list.ScrollTo(0, 1);
}

}  // namespace Vantor
