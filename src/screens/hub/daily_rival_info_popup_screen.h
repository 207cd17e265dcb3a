#pragma once

#include "core/host/tickers.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/pvp_rivals_elements.h"

namespace Vantor {

/// Explains the contest with the daily rival, and its reward.
class DailyRivalInfoPopupScreen final : public PopupScreen<PvpRivalsElements> {
 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_MEDIUM; }
  void ShowRivalry() const;
  void UpdateTimeRemaining() const;

  ViewClockTicker seconds_;
};

}  // namespace Vantor
