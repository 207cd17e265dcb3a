#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "screens/base/popup_screen.h"
#include "ui/bindings/crate_info_elements.h"
#include "ui/widgets/progress_meters.h"

namespace Vantor {

/// A page for each of the crates that an alliance can win in a week.
class AllianceCrateInfoPopupScreen final : public PopupScreen<CrateInfoElements> {
 public:
  /// Shows the crate of `crate_level` first, or of the nearest level that exists.
  void Setup(bool is_in_event, int crate_level);

 private:
  void OnGameScreenLoaded() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_UPGRADE_TALL; }

  void DisplayCrate(int index);
  /// If the crate can still be won: shows its missing wins, or that the previous one is needed.
  void ShowProgress(int level, int wins_required, int wins_before);
  void RefreshItemList(std::string_view crate_uid);

  /// Sorted by level.
  std::vector<std::string_view> crate_uids_;
  int crate_index_ = 0;
  bool is_in_event_ = false;
  std::unique_ptr<SequencedProgressMeter> progress_meter_;
};

}  // namespace Vantor
