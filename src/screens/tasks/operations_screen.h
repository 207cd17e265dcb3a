/*
 * Lists the player's tasks under a daily and a persistent tab and lets them claim rewards. A tab
 * choice reaches `SetupTab` through the callback of `tabs_`, with `tab_` starting at the daily
 * one. Rows are set up from `Operation` values, which pair a task's progress with the figures for
 * its display.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "player_model/model/operation_progress.h"
#include "screens/base/game_screen.h"
#include "screens/tasks/squad_unlocked_popup_screen.h"
#include "ui/bindings/operations_elements.h"
#include "ui/bindings/template_item_elements.h"
#include "ui/bindings/template_ops_list_item_elements.h"
#include "ui/bindings/template_tab_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// The player's tasks and their rewards: daily ones, and lasting ones with several tiers.
class OperationsScreen final : public GameScreen<OperationsElements> {
  using OperationProgress = TarvoShared::OperationProgress;

  // These are also the radio group's values, so the same type passes from `AddButton` to
  // `SetupTab`.
  enum class Tab { Daily, Persistent };
  /// A task as its row shows it.
  struct Operation {
    // Shared ownership keeps the progress alive as long as the row's description. The numbers
    // below are plain copies and don't follow its later changes.
    std::shared_ptr<OperationProgress> Progress;
    int Goal = 0;
    int Percent = 0;
    int Sort = 0;
    /// Whether all tiers have been claimed.
    bool IsMaxed = false;
  };

  static constexpr float CLAIM_FX_DELAY_SEC = 1;

  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }

  TemplateTabElements& AddButton(std::string_view text_id, std::string_view uid, Tab tab);
  void SetupTab(Tab tab);
  void UpdateBadges() const;
  Operation Describe(std::shared_ptr<OperationProgress> progress) const;
  std::vector<Operation> GetOperations() const;
  void FillList();
  void SetupOperationItem(TemplateOpsListItemElements& row, const Operation& operation);
  void AddItemRewardForOperation(const TemplateOpsListItemElements& row,
                                 const Operation& operation);
  std::string GetDescription(std::string_view uid) const;
  void OnOperationClaimClicked(TemplateOpsListItemElements& row,
                               const std::shared_ptr<OperationProgress>& progress);
  void RefreshDailyTimer();

  TemplateLoader<TemplateTabElements> tab_template_{*this};
  TemplateLoader<TemplateOpsListItemElements> row_template_{*this};
  TemplateLoader<TemplateItemElements> reward_template_{*this};
  // One popup serves all squads, so its `Setup` must be given the squad's uid before each opening.
  Ref<SquadUnlockedPopupScreen> squad_popup_ =
      AddChildScreen(CreateScreen<SquadUnlockedPopupScreen>());
  RadioGroup<Tab> tabs_{[this](Tab tab) { SetupTab(tab); }, /*use_pressed_state=*/true};
  // These two pointers don't own their buttons and are null until assigned.
  TemplateTabElements* daily_button_ = nullptr;
  TemplateTabElements* persistent_button_ = nullptr;
  Tab tab_ = Tab::Daily;
  /// Keeps a claimed task in its position for a moment.
  ViewTimer claim_delay_;
  ViewClockTicker seconds_;
};

}  // namespace Vantor
