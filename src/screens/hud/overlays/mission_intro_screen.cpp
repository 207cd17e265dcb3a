#include "screens/hud/overlays/mission_intro_screen.h"

#include "content/records/mission_model.h"

namespace Vantor {

MissionIntroScreen::MissionIntroScreen(std::function<void()> on_close,
                                       std::shared_ptr<const MissionModel> primary_mission,
                                       bool is_multiplayer)
    : on_close_(std::move(on_close)),
      primary_mission_(std::move(primary_mission)),
      is_multiplayer_(is_multiplayer) {}

void MissionIntroScreen::OnGameScreenLoaded() {
  ILabel& description = GetElements().GetDescriptionLabel();
  description.SetText(primary_mission_ ? GetText(primary_mission_->MissionDescription) : "");
  description.SetVisible(false);
  SetUpButton(GetElements().GetBtnContinueTemplate(), GetText(StringId::CONTINUE), [this] {
    OnDonePressed();
  }).SetVisible(false);
  delay_.Start(BUTTON_DELAY, [this] { Reveal(); });
}

void MissionIntroScreen::OnVisibilityChanged() {
  if (IsVisible()) GetElements().GetMissionIntroElement().SetAnimatorTrigger("Show");
}

void MissionIntroScreen::Reveal() {
  GetElements().GetDescriptionLabel().SetVisible(true);
  if (is_multiplayer_) {
    return delay_.Start(MULTIPLAYER_DELAY - BUTTON_DELAY, [this] { OnDonePressed(); });
  }
  GetElements().GetBtnContinueTemplate().GetInstance().GetPrimaryButton().SetVisible(true);
}

void MissionIntroScreen::OnDonePressed() {
  // A script that receives the event may end the battle, and destroy this screen.
  const Ref<MissionIntroScreen> self = this;
  AnnounceClosing();
  if (self && on_close_) on_close_();
}

}  // namespace Vantor
