/*
 * Points at elements and scene objects for tutorials. The spotlight, highlight and pulse screens
 * subscribe to events on loading, open when asked and give their target to an `ElementFollower`,
 * which places them anew in each frame until they close. The battle's frame and finger are instead
 * told what to do by `Activate`. They store the request, since `Apply` can only carry it out once
 * the screen is instantiated, and loading calls it again.
 */
#include "screens/tutorial/tutorial_overlays.h"

#include <algorithm>
#include <utility>

#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Shrinks a frame that comes too near the screen's edge, so that all its corners are seen.
static void KeepOnScreen(IElement& frame, Vector2 screen) {
  constexpr float kMargin = 20;
  const auto fit = [](float& center, float& length, float room) {
    const float edge = room / 2 - kMargin;
    // Positions count from the screen's center. With a room of 1000 the edge is at 480, so a frame
    // at 450 with length 100 spans 400 to 500, is cut to 400 to 480, and gets center 440 and
    // length 80. A frame wholly beyond the edge shrinks to length 0.
    const float low = std::clamp(center - length / 2, -edge, edge);
    const float high = std::clamp(center + length / 2, -edge, edge);
    center = (low + high) / 2;
    length = high - low;
  };
  Vector3 place = frame.GetLocalWorldPosition();
  Vector2 size = frame.GetSize();
  fit(place.X, size.X, screen.X);
  fit(place.Y, size.Y, screen.Y);
  frame.SetLocalWorldPosition(place);
  frame.SetSize(size);
}

void ElementFollower::Follow(Ref<const IElement> target,
                             std::function<void(const IElement& target)> place) {
  // The first placement doesn't wait for the ticker, so the overlay doesn't show at its old place
  // for a frame.
  if (target) place(*target);
  frames_.Start([target, place = std::move(place)](float) {
    // The target can be destroyed between frames, so it is checked each time.
    if (target) place(*target);
  });
}

void TutorialSpotlightScreen::OnGameScreenLoaded() {
  events_.OnClient(EventId::TutorialOverlaySpotlightShown,
                   [this](const UISpotlightEventInfo& spotlight) {
                     Open(GetDisplayMode());
                     IElement& hole = GetElements().GetBgElement();
                     follower_.Follow(spotlight.Target, [&hole](const IElement& target) {
                       hole.SetWorldPosition(target.GetWorldPosition());
                     });
                     // Without a trigger the hole's animator is left as it is.
                     if (spotlight.SizeTrigger.empty()) return;
                     hole.SetAnimatorTrigger(spotlight.SizeTrigger);
                   });
  events_.OnClient(EventId::TutorialOverlaySpotlightHidden, [this] { Close(false); });
}

void TutorialHighlightScreen::OnGameScreenLoaded() {
  events_.OnClient(EventId::TutorialBracketShown, [this](const IElement& target) { Show(target); });
  events_.OnClient(EventId::TutorialBracketHidden, [this] {
    if (!IsOpen()) return;
    GetElements().GetButtonSpotlightImage().SetAnimatorTrigger("off");
    // Leaves half a second for the "off" animation before the screen closes.
    hide_timer_.Start(0.5F, [this] { Close(false); });
  });
}

void TutorialHighlightScreen::Show(const IElement& target) {
  // A close still pending from the last frame would otherwise hide the new one.
  hide_timer_.Stop();
  Open(GetDisplayMode());
  IElement& frame = GetElements().GetButtonSpotlightImage();
  frame.SetAnimatorTrigger("on");
  follower_.Follow(&target, [this, &frame](const IElement& framed) {
    // Position and size are taken from the target again in each frame, so the cuts by
    // `KeepOnScreen` don't add up.
    frame.SetWorldPosition(framed.GetWorldPosition());
    frame.SetSize(framed.GetSize());
    KeepOnScreen(frame, GetElements().GetRootElement().GetSize());
  });
}

void ButtonPulseScreen::OnGameScreenLoaded() {
  events_.OnClient(EventId::TutorialPulseShown, [this](const PulseEventInfo& pulse) {
    Open(GetDisplayMode());
    IElement& rings = GetElements().GetPulseElement();
    rings.SetAnimatorBool("show", true);
    follower_.Follow(pulse.Target, [&rings](const IElement& target) {
      rings.SetWorldPosition(target.GetWorldPosition());
    });
    rings.SetLocalScale({pulse.Scale, pulse.Scale, 0});
  });
  events_.OnClient(EventId::TutorialPulseHidden, [this] {
    if (!IsOpen()) return;
    GetElements().GetPulseElement().SetAnimatorBool("show", false);
    Close(false);
  });
}

void FueSpotlightScreen::Activate(const SpotlightEventInfo& info) {
  // A newer request replaces one that is still waiting.
  queued_info_ = info;
  Apply();
}

void FueSpotlightScreen::Apply() {
  if (!IsInstantiated() || !queued_info_ || !queued_info_->Transform) return;
  // Empties the queue, so that each request is applied once. A request made before loading stays
  // queued until `OnGameScreenLoaded` calls this again.
  const SpotlightEventInfo info = *std::exchange(queued_info_, std::nullopt);
  GetRoot()->SetParent(info.Transform, Keep::Local);
  IElement& frame = GetElements().GetButtonSpotlightImage();
  frame.SetAnimatorTrigger("on");
  // Without a loop, "off" is already triggered along with "on".
  if (!info.Loop) frame.SetAnimatorTrigger("off");
  // Zero or less leaves the animator's speed unchanged.
  if (info.Speed > 0) frame.SetAnimatorFloat("speed", info.Speed);
}

void FueFingerScreen::Activate(const Ref<SceneObject>& parent, Gesture gesture) {
  parent_ = parent;
  gesture_ = gesture;
  Apply();
}

void FueFingerScreen::Apply() {
  if (!IsInstantiated()) return;
  // The root keeps its local placement and so moves with its new parent. Without one it stays
  // where it is.
  if (parent_) GetRoot()->SetParent(parent_, Keep::Local);
  IElement& finger = GetElements().GetRootFingerImage();
  finger.SetAnimatorBool("fingerIsVisible", true);
  // A tap needs no trigger beyond the visible finger.
  if (gesture_ == Gesture::SwipeLeft) finger.SetAnimatorTrigger("swipeLeft");
  if (gesture_ == Gesture::SwipeRight) finger.SetAnimatorTrigger("swipeRight");
}

void FueThumbScreen::OnGameScreenLoaded() {
  GetElements().GetThumbImage().SetAnimatorTrigger("show");
}

void FueThumbScreen::TriggerHide() const {
  // Before loading there is no image to animate.
  if (IsInstantiated()) GetElements().GetThumbImage().SetAnimatorTrigger("hide");
}

void DeviceHoldTutorialPopupScreen::OnGameScreenLoaded() {
  const FueDeviceHoldElements& e = GetElements();
  SetUpButton(e.GetBtnContinueTemplate(), GetText(StringId::CONTINUE), [this] { ClosePopup(); });
  e.GetInstructionsCenterLabel().SetText(GetText(StringId::FUE_DEVICE_HOLD));
  e.GetInstructionsLeftLabel().SetText(GetText(StringId::FUE_DEVICE_HOLD_LEFT));
  e.GetInstructionsRightLabel().SetText(GetText(StringId::FUE_DEVICE_HOLD_RIGHT));
}

void DeviceHoldTutorialPopupScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  // Leaves the Continue button, set up on loading, as the way to close the popup.
  ToggleCloseButton(false);
  ToggleFrame(false);
}

void FueTitleScreen::OnGameScreenLoaded() {
  GetElements().GetLoadingLabel().SetText(GetText(StringId::LOADING));
  GetElements().GetFueTitleLabel().SetVisible(false);
}

}  // namespace Vantor
