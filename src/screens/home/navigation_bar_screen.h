#pragma once

#include <deque>
#include <string_view>

#include "core/host/tickers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/dialog_nav_top_elements.h"
#include "ui/bindings/template_currency_large_elements.h"
#include "ui/widgets/counting_labels.h"

namespace Vantor {

/// The bar above most screens of the home: the back button, and the player's currencies.
class NavigationBarScreen final : public GameScreen<DialogNavTopElements> {
 public:
  NavigationBarScreen();

  void Show(bool with_back_button);
  /// Shows or hides the back button and the home button.
  void ShowBackButton(bool show);
  void HideImmediately();

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  TemplateCurrencyLargeElements& AddLargeCurrencyToBar(std::string_view currency_uid, int max,
                                                       std::string_view trigger,
                                                       EventId click_event);
  /// Ignores clicks while the bar moves off the screen.
  void SendIfShown(EventId id) const;
  void UpdateCounters();
  void UpdateCountersIfNoPopups();
  void UpdateCurrencyTimers() const;

  TemplateLoader<TemplateCurrencyLargeElements> large_currency_template_{*this};
  std::deque<CurrencyCounterDisplay> currency_counters_;
  TemplateCurrencyLargeElements* energy_item_ = nullptr;
  bool shows_back_button_ = false;
  TrueFrameTicker frames_;
  ViewClockTicker seconds_;
};

}  // namespace Vantor
