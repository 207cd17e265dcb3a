#pragma once

#include <optional>

#include "core/host/tickers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/spinner_elements.h"
#include "ui/bindings/title_elements.h"
#include "ui/bindings/transition_elements.h"

// Screens for waiting times.

namespace Vantor {

/// Shown from the start-up until the home or the first battle has loaded, with a progress bar for
/// the start-up's tasks.
class TitleScreen final : public GameScreen<TitleElements> {
 private:
  /// Seconds in which the bar reaches its target.
  static constexpr float MAX_LERP_TIME = 1;
  /// Longer frames count as this many seconds, so that the bar doesn't jump.
  static constexpr float MAX_DELTA_TIME = 0.1F;

  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;

  void SetProgressBarTargetSize(float percentage);
  void UpdateProgressBar();
  float GetShownShare() const { return start_ + (target_ - start_) * (lerp_time_ / MAX_LERP_TIME); }

  // `start_` and `target_` are shares of the whole bar.
  float start_ = 0;
  float target_ = 0;
  float lerp_time_ = 0;
  int last_percent_ = -1;
  TrueFrameTicker frames_;
};

/// A screen behind which the application changes its state.
class ITransitionScreen {
 public:
  virtual ~ITransitionScreen() = default;
  /// `show`: true before the change, false when the new state can be seen.
  virtual void ShowTransitionScreen(bool show) = 0;
};

/// Covers the change from the home to a mission, or from a battle to the home.
class TransitionScreen final : public GameScreen<TransitionElements>, public ITransitionScreen {
 public:
  void ShowTransitionScreen(bool show) override { show ? Open() : Close(/*destroy=*/false); }

 private:
  void OnGameScreenLoaded() override;
};

/// Shows that the game is busy. `SpinnerManager` drives it.
class SpinnerScreen final : public GameScreen<SpinnerElements> {
 public:
  /// The back button does nothing while the scrim is shown.
  bool OnBackButton() override { return is_turning_ && should_show_scrim_; }

  // `Reset`, `MoveToBottom` and `Move` take effect at the next `UpdateSpinners`.
  /// Moves the spinner to the middle, with the scrim.
  void Reset();
  void MoveToBottom();
  void Move(const Vector3& position) {
    position_ = position;
    is_at_bottom_ = false;
  }
  bool IsAtBottom() const { return is_at_bottom_; }

  void ToggleScrim(bool show);
  void UpdateSpinners();
  /// Hides the spinner, and calls `Reset`.
  void HideSpinners();

 private:
  void OnVisibilityChanged() override { UpdateSpinners(); }
  bool IsShown() const { return IsInstantiated() && IsVisible(); }

  std::optional<Vector3> position_;  // Empty if in the middle or at the bottom.
  bool is_at_bottom_ = false;
  bool should_show_scrim_ = true;
  /// False as soon as the spinner begins to fade out.
  bool is_turning_ = false;
};

}  // namespace Vantor
