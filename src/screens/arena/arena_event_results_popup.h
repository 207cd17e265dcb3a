#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/host/tickers.h"
#include "screens/base/popup_screen.h"
#include "screens/base/ui_sequence.h"
#include "ui/bindings/arena_rewards_elements.h"
#include "ui/widgets/reward_card_wrapper.h"

namespace Vantor {

/// The rewards of the finished season. `SetupForPreviousEvent` claims them.
class ArenaEventResultsPopup final : public PopupScreen<ArenaRewardsElements> {
 public:
  /// Called before each opening, and again if another season ends while the popup is open.
  void SetupForPreviousEvent();

 private:
  void OnScreenOpened() override {}
  void OnScreenClosed() override;
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { cards_.reset(); }
  void OnVisibilityChanged() override;
  void ShowCards();

  int32_t rank_ = 0;
  /// The rewards for the rank, followed by those for wins.
  std::vector<std::shared_ptr<const TarvoShared::Loot>> rewards_;
  size_t rank_reward_count_ = 0;
  std::optional<RewardCardList> cards_;
  UiSequence sequence_;
  TrueFrameTicker frames_;
};

}  // namespace Vantor
