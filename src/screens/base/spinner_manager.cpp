#include "screens/base/spinner_manager.h"

#include <utility>

#include "core/logging/debug.h"

namespace Vantor {

SpinnerManager::SpinnerManager() {
  Service::GetScreenManager().PreloadAndInstantiateScreen(screen_, ScreenMode::Overlay);
  events_.OnClient(EventId::WipeOutStarted, [this] { OnWipeOutStarted(); });
  events_.OnClient(EventId::WipeInStarted, [this] { OnWipeInStarted(); });
}

int SpinnerManager::ShowSpinner() {
  // The screen is null at the end of the game, when objects destroyed after it may still call this.
  if (count_++ > 0 || !screen_) return count_;
  if (close_timer_.IsRunning()) {
    close_timer_.Stop();
    screen_->UpdateSpinners();
  } else {
    screen_->Open(ScreenMode::Overlay);
  }
  return count_;
}

int SpinnerManager::HideSpinner() {
  if (count_ == 0) {
    Debug::LogWarning("Hiding already-hidden spinner");
    return -1;
  }
  if (--count_ > 0 || !screen_) return count_;
  screen_->HideSpinners();
  close_timer_.Start(CLOSE_DELAY, [this] { screen_->Close(/*destroy=*/false); });
  return count_;
}

void SpinnerManager::UpdateSpinner(const Vector3& position, bool show_scrim) {
  screen_->Move(position);
  screen_->ToggleScrim(show_scrim);
  if (count_ > 0) screen_->UpdateSpinners();
}

void SpinnerManager::ResetSpinner() {
  screen_->Reset();
  if (count_ > 0) screen_->UpdateSpinners();
}

void SpinnerManager::OnWipeOutStarted() {
  if (std::exchange(is_transition_detected_, true)) return;
  screen_->MoveToBottom();
  if (ShowSpinner() > 1) screen_->UpdateSpinners();
}

void SpinnerManager::OnWipeInStarted() {
  if (!std::exchange(is_transition_detected_, false) || HideSpinner() == 0) return;
  // The next screen may already have moved the spinner.
  if (screen_->IsAtBottom()) ResetSpinner();
}

}  // namespace Vantor
