#pragma once

#include <deque>

#include "ui/bindings/settings_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// The settings with a few options each, such as sound and graphics.
class SettingsChoices {
 public:
  /// `elements` must outlive this.
  explicit SettingsChoices(const SettingsElements& elements);

  /// Shows the current values, which may have changed elsewhere.
  void Refresh();

 private:
  std::deque<RadioGroup<int>> groups_;  // In the order of `kChoices`.
};

}  // namespace Vantor
