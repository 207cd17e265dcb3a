#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "ui/bindings/confirm_elements.h"
#include "ui/bindings/fue_intro_text_elements.h"

namespace Vantor {

/// The one button over a scene that may be skipped.
class SkipScreen final : public GameScreen<ConfirmElements> {
 public:
  /// Called once at most.
  explicit SkipScreen(std::function<void()> on_skip) : on_skip_(std::move(on_skip)) {}

 private:
  void OnGameScreenLoaded() override;

  std::function<void()> on_skip_;
};

/// A title card; it comes from its pool.
class CinematicTitleScreen final : public GameScreen<FueIntroTextElements> {
 public:
  /// Makes it a new card.
  void SetParams(std::string_view main_text_id);
  int GetCard() const { return card_; }
  /// A second later it closes and goes back to its pool by itself.
  void Hide();

 private:
  void OnGameScreenLoaded() override;
  void OnHidden();

  std::string main_text_id_;
  int card_ = 0;
  TrueTimer hide_timer_;
};

}  // namespace Vantor
