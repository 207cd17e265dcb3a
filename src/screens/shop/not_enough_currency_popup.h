#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "screens/base/choice_popups.h"

namespace Vantor {

/// Something that costs the game's own money. The callbacks may outlast whoever wants to pay, so
/// they hold screens as `Ref`.
struct Payment {
  std::string Currency;
  int32_t Amount = 0;
  /// Buys it: its rule takes the money.
  std::function<void()> Act;
  /// When the player prefers to go to the shop: closes what would lie in front of it.
  std::function<void()> OnGoToStore = {};
  /// When the player cannot pay, and does not go to the shop either.
  std::function<void()> OnCancelled = {};
  // The purpose of the money, for statistics.
  std::string ReferenceUid = {};
  std::string ReferenceData = {};
};

/// Tells the player that he cannot pay. What lacks of some currencies he can have for amethyst, and
/// then pays at once; for others he is shown the way to them.
class NotEnoughCurrencyPopupScreen final : public AlertSingleButtonPopupScreen {
 public:
  /// How to pay whatever the player can do: acts within this call if he has the money, and opens
  /// the popup otherwise.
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
