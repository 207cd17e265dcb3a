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

namespace Pellix::inline Platform {
class ScrollView;
}

namespace Vantor {

/// The talk of the player's alliance, the newest message at the bottom, and a line to take part.
class AllianceChatSubScreen final : public ScreenSubView<AllianceElements> {
 public:
  AllianceChatSubScreen(AllianceElements& elements,
                        const TemplateLoader<TemplateAllianceChatElements>& chat_template,
                        const TemplateLoader<TemplateAllianceChatSystemElements>& system_template)
      : ScreenSubView(elements), chat_template_(chat_template), system_template_(system_template) {}

  void LoadView() override;
  void Show();
  void Hide();
  /// Names, ranks and what the player may answer have changed.
  void Refresh();
  void Clear();
  void OnLeftAlliance();
  /// Nothing happens if no message has that id.
  void RemoveOutdatedMsg(std::string_view id);

 private:
  /// A message with its item, which is of one of two kinds.
  struct Row {
    std::shared_ptr<const AllianceMsg> Msg;
    TemplateAllianceChatElements* Chat = nullptr;
    TemplateAllianceChatSystemElements* System = nullptr;

    GeneratedElements& GetItem() const;
    void Refresh() const;
    void UpdateTimestamp() const;
  };

  /// The layout looks at each row in every frame, so only the messages around the reader have one.
  /// Near an end the rows go on by so many.
  static constexpr size_t PAGE = 30;
  /// So near is near, as a share of the list.
  static constexpr float ITEM_SCROLL_THRESHOLD = 0.1F;

  void PrepareChatMessages(const AllianceMsgs& msgs);
  /// Leaves the newest request of each player.
  bool ReplacesOlderRequest(const AllianceMsg& request);
  void RemoveMessage(const std::shared_ptr<const AllianceMsg>& msg);

  /// Gives rows to the messages from `first` to before `last`, and to no others.
  void ShowMessages(size_t first, size_t last);
  void InsertRow(size_t index, const std::shared_ptr<const AllianceMsg>& msg);
  void RemoveRow(size_t index);
  /// The messages that have rows: the place of the first, and that behind the last.
  std::pair<size_t, size_t> GetShown() const;
  void FollowReader();
  /// Whether the newest message is in sight.
  bool ShouldUpdateScrollPosition() const;
  void ScrollToNewestItem();
  Ref<ScrollView> GetView() const;

  const TemplateLoader<TemplateAllianceChatElements>& chat_template_;
  const TemplateLoader<TemplateAllianceChatSystemElements>& system_template_;
  /// Oldest first.
  AllianceMsgs msgs_;
  /// Of some that follow one another, as in the list.
  std::vector<Row> rows_;
  // Items that show nothing now.
  std::vector<TemplateAllianceChatElements*> free_chat_items_;
  std::vector<TemplateAllianceChatSystemElements*> free_system_items_;
  std::unique_ptr<TextInputHandler> text_input_handler_;
  Subscription messages_;
  TrueTimer timestamp_timer_;
  TrueTimer scroll_timer_;
};

}  // namespace Vantor
