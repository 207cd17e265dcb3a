#pragma once

#include <functional>

#include "core/host/tickers.h"
#include "core/vantor.h"
#include "platform/system/lifetime.h"
#include "ui/framework/elements.h"

namespace Vantor {

class CharacterUpgradeElements;

/// The number of an item that the player uses, chosen by two buttons: a tap is one step, and a held
/// button repeats, faster and faster.
class UpgradeQuantityHelper {
 public:
  /// Uses the layout's buttons `AddTemplate` and `RemoveTemplate`.
  UpgradeQuantityHelper(const CharacterUpgradeElements& elements, std::function<void()> on_changed);
  UpgradeQuantityHelper(const UpgradeQuantityHelper&) = delete;
  UpgradeQuantityHelper& operator=(const UpgradeQuantityHelper&) = delete;

  /// Also resets the quantity to 0.
  void SetMaximum(int maximum);
  int GetQuantity() const { return quantity_; }
  /// Stops the repeats. Call this when the buttons are hidden, since they report no release then.
  void ResetButtonPressAndHold() { frames_.Stop(); }

 private:
  void Connect(IButton& button, int step);
  void Step(int step);
  void OnButtonPressed(IButton& button, int step);
  void OnViewFrameTime(float dt, const IButton& button, int step);
  void RefreshButtons() const;

  IButton& add_button_;
  IButton& remove_button_;
  const std::function<void()> on_changed_;
  int maximum_ = 0;
  int quantity_ = 0;

  /// Runs while a button is held.
  ViewFrameTicker frames_;
  // Seconds.
  float button_press_timer_ = 0;
  float button_press_interval_ = 0;
  float button_interval_decay_ = 0;
  /// Whether a held button has repeated. If so, the click at its release adds no further step.
  bool has_repeated_ = false;
  Lifetime lifetime_;
};

}  // namespace Vantor
