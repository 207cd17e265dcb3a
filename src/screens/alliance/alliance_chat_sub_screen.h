#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "core/host/timers.h"
#include "platform/system/subscription.h"
#include "player_meta/alliance/alliance_msg.h"
#include "screens/alliance/text_input_handler.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliance_elements.h"
#include "ui/bindings/template_alliance_chat_elements.h"
#include "ui/bindings/template_alliance_chat_system_elements.h"
#include "ui/framework/long_list.h"

namespace Vantor {

/// The chat of the player's alliance, with the newest message at the bottom, and its input line.
class AllianceChatSubScreen final : public ScreenSubView<AllianceElements> {
 public:
  AllianceChatSubScreen(AllianceElements& elements,
                        const TemplateLoader<TemplateAllianceChatElements>& chat_template,
                        const TemplateLoader<TemplateAllianceChatSystemElements>& system_template)
      : ScreenSubView(elements), chat_template_(chat_template), system_template_(system_template) {}

  void LoadView() override;
  void Show();
  void Hide();
  /// Call this when the alliance or one of its members has changed.
  void Refresh();
  void Clear();
  void OnLeftAlliance();
  /// Does nothing if no message has this id.
  void RemoveOutdatedMsg(std::string_view id);

 private:
  /// Adds new messages, sorted by time, and removes requests to join that were answered.
  void PrepareChatMessages(const AllianceMsgs& msgs);
  /// Removes an older request of the same player. False if `request` itself is the older one.
  bool ReplacesOlderRequest(const AllianceMsg& request);
  void RemoveMessage(size_t index);
  GeneratedElements& MakeItem(size_t index);

  const TemplateLoader<TemplateAllianceChatElements>& chat_template_;
  const TemplateLoader<TemplateAllianceChatSystemElements>& system_template_;
  /// Oldest first.
  AllianceMsgs msgs_;
  /// Has a row for each of `msgs_`.
  LongList list_{GetElements().GetVlgChatListListBox(),
                 [this](size_t row) -> GeneratedElements& { return MakeItem(row); }};
  std::unique_ptr<TextInputHandler> text_input_handler_;
  Subscription messages_;
  TrueTimer timestamp_timer_;
};

}  // namespace Vantor
