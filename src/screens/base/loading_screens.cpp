/*
 * Drives three screens that bridge waiting times: a title with a progress bar, a plain transition,
 * and a spinner. The title screen turns start-up events into a target and moves the bar towards it
 * frame by frame; the spinner keeps its settings in members, so they can be chosen before it is
 * shown and take effect in `UpdateSpinners`.
 */
#include "screens/base/loading_screens.h"

#include <algorithm>
#include <utility>

#include "core/startup/startup_task.h"
#include "core/web/iweb_manager.h"
#include "platform/math/numbers.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void TitleScreen::OnGameScreenLoaded() {
  UIUtils::ChooseLocalizedLogo(GetRoot(), "img_title_{0}", GetElements().GetTitleEnUSImage());
  events_.OnClient(EventId::StartupTaskProgressChanged, [this](const StartupTask& task) {
    SetProgressBarTargetSize(task.GetPercentage());
  });
  events_.OnClient(EventId::StartupTaskCompleted, [this](const StartupTask& task) {
    SetProgressBarTargetSize(task.GetEndPercentage());
  });
  frames_.Start([this](float dt) {
    // The inner limit keeps one long frame from making the bar jump; the outer one stops the clock
    // at `MAX_LERP_TIME`.
    lerp_time_ = std::min(lerp_time_ + std::min(dt, MAX_DELTA_TIME), MAX_LERP_TIME);
    UpdateProgressBar();
  });
  UpdateProgressBar();
  Service::GetWebManager()->SetPlayerWaiting(true);
}

void TitleScreen::OnGameScreenUnloaded() {
  frames_.Stop();
  Service::GetWebManager()->SetPlayerWaiting(false);
}

void TitleScreen::SetProgressBarTargetSize(float percentage) {
  // Taken before the target changes, so the bar goes on from where it stands. With 40 percent,
  // `target_` becomes 0.4.
  start_ = GetShownShare();
  target_ = percentage / 100;
  lerp_time_ = 0;
}

void TitleScreen::UpdateProgressBar() {
  const TitleElements& elements = GetElements();
  const float share = GetShownShare();
  elements.GetProgressFillElement().SetPixelWidth(share *
                                                  elements.GetProgressBgImage().GetPixelWidth());
  // Halves go to the even number: 12.5 gives 12, 13.5 gives 14.
  const auto percent = static_cast<int>(Numbers::RoundHalfEven(share * 100));
  // The text is built only when the whole percentage has changed, not in each frame.
  if (std::exchange(last_percent_, percent) != percent) {
    elements.GetLoadingLabel().SetText(Format("{0}%", percent));
  }
}

void TransitionScreen::OnGameScreenLoaded() {
  GetElements().GetLoadingLabel().SetText(GetText(StringId::LOADING));
  UIUtils::ChooseLocalizedLogo(GetRoot(), "img_logo_{0}", GetElements().GetLogoEnUSImage());
}

void SpinnerScreen::Reset() {
  position_.reset();
  is_at_bottom_ = false;
  should_show_scrim_ = true;
}

void SpinnerScreen::MoveToBottom() {
  // A fixed position would take precedence over the bottom.
  position_.reset();
  is_at_bottom_ = true;
}

void SpinnerScreen::ToggleScrim(bool show) {
  should_show_scrim_ = show;
  if (IsShown()) GetElements().GetBgImage().SetVisible(show);
}

void SpinnerScreen::UpdateSpinners() {
  is_turning_ = true;
  if (!IsShown()) return;
  const SpinnerElements& elements = GetElements();
  const IElement& place = is_at_bottom_ ? elements.GetBotElement() : elements.GetCenterElement();
  elements.GetBgImage().SetVisible(should_show_scrim_);
  IElement& spinner = elements.GetSpinnerElement();
  spinner.SetLocalWorldPosition(position_.value_or(place.GetLocalWorldPosition()));
  spinner.ResetAnimatorTrigger("hide");
  spinner.SetAnimatorTrigger("show");
}

void SpinnerScreen::HideSpinners() {
  is_turning_ = false;
  if (IsShown()) {
    GetElements().GetSpinnerElement().ResetAnimatorTrigger("show");
    GetElements().GetSpinnerElement().SetAnimatorTrigger("hide");
  }
  // The next use starts from the defaults: centre, no fixed position, scrim on.
  Reset();
}

}  // namespace Vantor
