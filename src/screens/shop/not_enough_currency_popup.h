#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "screens/base/choice_popups.h"

namespace Vantor {

/// A payment in a currency of the game. The callbacks may run after the screen that requested the
/// payment is destroyed, so they must hold screens as `Ref`.
struct Payment {
  std::string Currency;
  int32_t Amount = 0;
  /// Makes the purchase, including the deduction of the money.
  std::function<void()> Act;
  /// Called if the player goes to the shop instead; must close whatever would cover the shop.
  std::function<void()> OnGoToStore = {};
  /// Called if nothing was paid and the player doesn't go to the shop either.
  std::function<void()> OnCancelled = {};
  // The purpose of the money, for statistics.
  std::string ReferenceUid = {};
  std::string ReferenceData = {};
};

/// Tells the player that he can't pay. Offers the missing amount for amethyst; buying it also makes
/// the payment. For a currency that isn't sold for amethyst, says where to get it.
class NotEnoughCurrencyPopupScreen final : public AlertSingleButtonPopupScreen {
 public:
  /// Use this for every payment: calls `Act` at once if the player has the money, and opens the
  /// popup otherwise. If the currency has no popup, calls `OnCancelled`.
  static void PayOrConvert(Payment payment);

  struct Currency;
  NotEnoughCurrencyPopupScreen(const Currency& currency, Payment payment);

 private:
  void OnScreenInitialized() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_SMALL_WIDE; }

  void OnConfirmed();

  const Currency& currency_;
  Payment payment_;
  const int32_t missing_;
};

}  // namespace Vantor
