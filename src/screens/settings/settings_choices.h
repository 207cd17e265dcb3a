#pragma once

#include <deque>

#include "ui/bindings/settings_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// The settings of which the player chooses one of a few: sound, graphics and the like.
class SettingsChoices {
 public:
  /// `elements` must outlive this.
  explicit SettingsChoices(const SettingsElements& elements);

  /// Shows what holds now; others may have changed it.
  void Refresh();

 private:
  std::deque<RadioGroup<int>> groups_;  // In the order of the table.
};

}  // namespace Vantor
