#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "ui/bindings/confirm_elements.h"
#include "ui/bindings/fue_intro_text_elements.h"

namespace Vantor {

/// The skip button over a cinematic.
class SkipScreen final : public GameScreen<ConfirmElements> {
 public:
  /// `on_skip` is called at most once, and not after the screen is closed.
  explicit SkipScreen(std::function<void()> on_skip) : on_skip_(std::move(on_skip)) {}

 private:
  // The cinematic may be destroyed while the button fades out.
  void OnScreenClosed() override { on_skip_ = nullptr; }
  void OnGameScreenLoaded() override;

  std::function<void()> on_skip_;
};

/// A title card from `CinematicTitleScreenPool`.
class CinematicTitleScreen final : public GameScreen<FueIntroTextElements> {
 public:
  /// Starts a new card, with a new number for `GetCard`.
  void SetParams(std::string_view main_text_id);
  int GetCard() const { return card_; }
  /// Fades the card out. After a second it closes and returns to its pool.
  void Hide();

 private:
  void OnGameScreenLoaded() override;
  void OnHidden();

  std::string main_text_id_;
  int card_ = 0;
  TrueTimer hide_timer_;
};

}  // namespace Vantor
