#include "testing/play/random_player.h"

#include <optional>
#include <string>
#include <vector>

#include "platform/input/key_code.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/play/sight.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {
namespace {

bool IsHome() {
  const Sight sight;
  std::string why_not;
  const auto button = sight.Find("ui_main_menu/campaign");
  return button && Sight::FindTouchPoint(*button, why_not);
}

}  // namespace

void RandomPlayer::Act() {
  StartAgainIfClosed();
  const int dice = Draw(100);
  if (dice < 70) {
    ClickAnyButton();
  } else if (dice < 85) {
    player_.ClickAt(DrawPlace());
  } else if (dice < 92) {
    player_.DragBetween(DrawPlace(), DrawPlace());
  } else {
    player_.Press(KeyCode::ESCAPE);
  }
  const int rest = Draw(12);
  for (int i = 0; i < rest; i++) player_.Step();
  // Nearly every action takes two frames or more.
  frames_ += rest + 2;
}

void RandomPlayer::GoHome() {
  MissionPilot pilot(player_);
  for (int i = 0; i < 400 && !IsHome(); i++) {
    StartAgainIfClosed();
    for (const char* way :
         {"ui_dialog_nav_top/HomeButton", "ui_template_popup/CloseButton", "BtnContinueTemplate",
          "BtnConfirmTemplate", "ContinueTemplate", "ui_generic_alert/BtnPrimaryTemplate",
          "ui_dialog_small/BtnPrimaryTemplate"}) {
      if (player_.TryClick(way)) break;
    }
    if (i % 10 == 9) player_.Press(KeyCode::ESCAPE);
    player_.Pass(1);
  }
  if (!IsHome()) player_.Fail("The home is out of reach");
}

void RandomPlayer::StartAgainIfClosed() {
  if (!Application::IsQuitRequested()) return;
  player_.Quit();
  player_.Launch();
  player_.WaitForStart();
}

void RandomPlayer::ClickAnyButton() {
  std::vector<Ref<VantorButton>> buttons;
  Scene::FindAll(buttons);
  // Picks an object, not a name: buttons may share a name, which would always find the first one.
  std::erase_if(buttons,
                [](const auto& button) { return !button->GetObject()->IsActiveInHierarchy(); });
  const Sight sight;
  for (int tries = 0; tries < 20 && !buttons.empty(); tries++) {
    const Ref<SceneObject> object = buttons[Draw(buttons.size())]->GetObject();
    std::string why_not;
    for (const Sight::Thing& thing : sight.FindAll(object->GetName())) {
      if (thing.Object != object) continue;
      if (const auto place = Sight::FindTouchPoint(thing, why_not)) return player_.ClickAt(*place);
    }
  }
}

}  // namespace Vantor
