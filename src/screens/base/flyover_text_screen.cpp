/*
 * Shows short messages in one reused banner. The manager creates the screen at the first message
 * and hands it the text; becoming visible then starts a chain of two timers, one to read and one
 * to hide, after which the screen closes but isn't destroyed.
 */
#include "screens/base/flyover_text_screen.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/notice.h"

namespace Vantor {

void FlyoverTextScreen::ShowMessage(std::string_view message) {
  if (const auto& manager = GameService::Get().FlyoverTextManager) manager->Show(message);
}

// For code in the layers below the screens.
void ShowNotice(std::string_view message) { FlyoverTextScreen::ShowMessage(message); }

void FlyoverTextScreen::SetMessage(std::string_view message) {
  message_ = message;
  if (IsInstantiated()) OnGameScreenLoaded();
}

void FlyoverTextScreen::TriggerShow() {
  if (!IsInstantiated()) {
    return Debug::LogError("FlyoverTextScreen.TriggerShow attempted while screen not loaded");
  }
  Animate(/*show=*/true);
  // 50 bytes give 3 seconds; 20 would give 1.2, so `SHOW_TIME` raises them to 2.
  const float reading_time = SHOW_TIME_PER_BYTE * static_cast<float>(message_.size());
  timer_.Start(std::max(SHOW_TIME, reading_time), [this] {
    Animate(/*show=*/false);
    timer_.Start(HIDE_TIME, [this] { Close(/*destroy=*/false); });
  });
}

void FlyoverTextScreen::Animate(bool show) const {
  IElement& banner = GetElements().GetNotificationGlobalErrorElement();
  // A trigger not yet consumed stays set, so the opposite one is cleared first.
  banner.ResetAnimatorTrigger(show ? ANIMATION_TRIGGER_HIDE : ANIMATION_TRIGGER_SHOW);
  banner.SetAnimatorTrigger(show ? ANIMATION_TRIGGER_SHOW : ANIMATION_TRIGGER_HIDE);
}

void FlyoverTextManager::Show(std::string_view message) {
  if (!screen_) screen_ = CreateScreen<FlyoverTextScreen>();
  screen_->SetMessage(message);
  // A banner that is already up gets its full time again; one that isn't starts through
  // `OnVisibilityChanged`.
  if (screen_->IsVisible() && screen_->IsInstantiated()) screen_->TriggerShow();
  screen_->Open();
}

}  // namespace Vantor
