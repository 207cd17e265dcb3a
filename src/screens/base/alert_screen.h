#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/host/tickers.h"
#include "game/fatal_error.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/dialog_small_elements.h"

namespace Vantor {

/// A message over everything else, with one button at most. It is destroyed when it closes.
class AlertScreen final : public PopupScreen<DialogSmallElements> {
 public:
  struct Message {
    std::string Title;
    std::string Description;
    /// Empty for the default text.
    std::string ButtonText = {};
    bool HasButton = true;
    /// The player can't close the alert, and by default its button reloads the game.
    bool IsFatal = false;
    /// The Return key doesn't press the button, since pressing it loses something.
    bool IsButtonRisky = false;
  };

  static Ref<AlertScreen> ShowModal(std::string_view title, std::string_view description,
                                    std::string_view button_text = {},
                                    std::function<void()> on_closed = {});
  static Ref<AlertScreen> ShowModalWithNoButton(std::string_view title,
                                                std::string_view description);
  /// Only for `FailFatally`; call that instead. With `on_pressed`, the button calls that once
  /// instead of reloading. If this screen can't be loaded, the device shows the text.
  static Ref<AlertScreen> ShowFatalModal(FatalErrorEnum code, std::string_view button_text = {},
                                         std::function<void()> on_pressed = {},
                                         std::string advice = {});

  explicit AlertScreen(Message message, std::function<void()> on_answered = {});

  /// Shows a countdown, and closes the alert when it ends.
  void SetCountdownTimer(int seconds);
  void Close() { CloseWithResult(false); }
  bool OnBackButton() override;

 private:
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnLoadFailed() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_SMALL; }
  void SetUpReloadButton(IButton& button);
  void OnViewClockTime(int seconds);

  Message message_;
  std::function<void()> on_reload_;
  int countdown_time_ = -1;
  ViewClockTicker countdown_;
};

}  // namespace Vantor
