/*
 * Runs the skip button and the title cards over cinematics. A card's text id is stored first, then
 * shown at once or when the elements load. Hiding starts a timer, whose end closes the card,
 * returns it to its pool and sets the cinematic UI camera back to the UI depth.
 */
#include "screens/base/cinematic_screens.h"

#include <utility>

#include "camera_input/camera_layer.h"
#include "camera_input/camera_manager.h"
#include "game/game_service.h"
#include "screens/base/screen_pool_manager.h"

namespace Vantor {

void SkipScreen::OnGameScreenLoaded() {
  const auto button = GetElements().GetBtnConfirmTemplate();
  SetUpButton(button, GetText(StringId::UI_TEXT_CONFIRMATION_01), [this] {
    // Taken out before the call, so a second press finds nothing, and closing this screen from
    // within the callback doesn't clear the function that is running.
    if (const auto on_skip = std::exchange(on_skip_, nullptr)) on_skip();
  });
  SetShowHideAnimator(&button.GetElement());
}

void CinematicTitleScreen::SetParams(std::string_view main_text_id) {
  main_text_id_ = main_text_id;
  card_++;
  if (IsInstantiated()) OnGameScreenLoaded();
}

void CinematicTitleScreen::OnGameScreenLoaded() {
  if (main_text_id_.empty()) return;
  GetElements().GetTextLabel().SetText(GetText(main_text_id_));
  GetElements().GetFueIntroElement().SetAnimatorTrigger("show");
}

void CinematicTitleScreen::Hide() {
  // Two script nodes may hide the same card, but it must return to its pool only once.
  if (!IsOpen() || hide_timer_.IsRunning()) return;
  if (IsInstantiated()) GetElements().GetFueIntroElement().SetAnimatorTrigger("hide");
  hide_timer_.Start(ANIMATION_TIME, [this] { OnHidden(); });
}

void CinematicTitleScreen::OnHidden() {
  Close(/*destroy=*/false);
  GameService& game = GameService::Get();
  game.ScreenPoolManager->CinematicTitleScreenPool.ReturnToPool(this);
  game.CameraManager->CinematicUICamera.GetCam()->SetDepth(CameraDepth::UI);
}

}  // namespace Vantor
