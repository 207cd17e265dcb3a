/*
 * Shows a text and a role picture at a world position for a limited time. `ShowTooltip` stores the
 * uid, then `ShowTooltipScreen` opens the screen and puts off filling and placing it until it is
 * ready, when the virtual `SetupElements` reads that uid. The timer, a press and the back button
 * all close it through `HideTooltipScreen`.
 */
#include "screens/base/tooltip_screen.h"

#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "game/payloads/menu_payloads.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void ITooltipScreen::ShowTooltipScreen(float seconds, const Vector3& position) {
  Open();
  // The countdown of an earlier tooltip would otherwise close this one too soon, even one without
  // a limit.
  timer_.Stop();
  if (seconds > 0) timer_.Start(seconds, [this] { HideTooltipScreen(); });
  NotifyWhenReady([this, position] {
    SetupElements();
    GetRoot()->SetPosition(position);
  });
}

void ITooltipScreen::HideTooltipScreen() {
  timer_.Stop();
  Close(/*destroy=*/false);
}

EatResponse ITooltipScreen::OnPress(const TouchInfo&) {
  HideTooltipScreen();
  return EatResponse::NotEaten;
}

bool ITooltipScreen::OnBackButton() {
  HideTooltipScreen();
  return true;
}

void ITooltipScreen::HandleVisibilityChange() {
  // Ended on each change, so that a repeated call while visible can't leave an old registration
  // behind.
  touches_.End();
  if (IsVisible()) {
    touches_ = Service::GetUserInput().RegisterObserver(static_cast<IInputObserver*>(this),
                                                        InputLayer::UIElements);
  }
  GameScreenBase::HandleVisibilityChange();
}

void ITooltipScreen::OnScreenUnloaded() {
  touches_.End();
  GameScreenBase::OnScreenUnloaded();
}

void TooltipScreen::ShowOnClick(IButton& button, std::string_view character_uid) {
  // The uid is copied, since the view may not outlive this call. The position is read at the
  // click, so a button that has moved gets its tooltip where it is then.
  button.OnClick = [&button, uid = std::string(character_uid)] {
    SendClientEvent(EventId::TooltipRequested,
                    TooltipEventInfo(uid, TOOLTIP_LENGTH, button.GetWorldPosition()));
  };
}

void TooltipScreen::ShowTooltip(std::string_view character_uid, float seconds,
                                const Vector3& position) {
  character_uid_ = character_uid;
  ShowTooltipScreen(seconds, position);
}

void TooltipScreen::SetupElements() {
  const TooltipElements& elements = GetElements();
  elements.GetTooltipLabel().SetText(GetText("name_" + character_uid_));
  const std::string_view role =
      Service::GetContentDatabase().GetString(character_uid_, CharactersColumnId::Role, "");
  elements.GetRoleImage().SetVisible(!role.empty());
  if (role.empty()) return;
  CharacterRoleUtils::Setup(role, nullptr, &elements.GetRoleImage());
}

}  // namespace Vantor
