/*
 * Turns tutorial events into overlays during a battle. `Show` reuses or creates a screen, and the
 * handlers then activate it or drop it with `Reset`. The thumb alone is hidden in two steps, so
 * that its animation can finish first.
 */
#include "screens/tutorial/tutorial_elements_wrapper.h"

#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "screens/tutorial/tutorial_overlays.h"

namespace Vantor {

/// Opens a new screen if there is none, or if its elements were destroyed with their parent.
template <class T>
static T& Show(OwnedScreen<T>& screen) {
  // A screen that is still loading has no root either, but is kept; only one that was instantiated
  // and then lost its root is replaced.
  if (!screen || (screen->IsInstantiated() && !screen->GetRoot())) {
    screen = CreateScreen<T>();
    screen->Open();
  }
  return *screen;
}

TutorialElementsWrapper::TutorialElementsWrapper() {
  using Gesture = FueFingerScreen::Gesture;
  events_.OnClient(EventId::TutorialUISpotlightToggled, [this](const SpotlightEventInfo& info) {
    info.Transform ? Show(spotlight_).Activate(info) : spotlight_.Reset();
  });
  for (const auto& [id, gesture] :
       {std::pair{EventId::TutorialFingerShown, Gesture::Tap},
        {EventId::TutorialFingerSwipeLeftTriggered, Gesture::SwipeLeft},
        {EventId::TutorialFingerSwipeRightTriggered, Gesture::SwipeRight}}) {
    // Without a target, a new finger has the layout's position.
    events_.OnClient(id, [this, gesture = gesture](Object* target) {
      // The cast gives null for a target that is no `SceneObject`, and the finger then keeps its
      // present parent.
      Show(finger_).Activate(dynamic_cast<SceneObject*>(target), gesture);
    });
  }
  events_.OnClient(EventId::TutorialFingerHidden, [this] { finger_.Reset(); });
  events_.OnClient(EventId::TutorialAimAreaShown, [this](const Boxed<bool>& is_shown) {
    is_shown.Value ? ShowAimArea() : HideAimArea();
  });
}

// The screens' types are complete here, while the header only declares them.
TutorialElementsWrapper::~TutorialElementsWrapper() = default;

void TutorialElementsWrapper::ShowAimArea() {
  // The thumb still exists while its hiding animation runs, so a request in that time is refused
  // too.
  if (thumb_) {
    return Debug::LogWarning(
        "[TutorialElementsWrapper] - Aim Area must be fully destroyed before showing again!");
  }
  Show(thumb_);
}

void TutorialElementsWrapper::HideAimArea() {
  if (!thumb_) return;
  thumb_->TriggerHide();
  thumb_timer_.Start(GameScreenBase::ANIMATION_TIME, [this] { thumb_.Reset(); });
}

}  // namespace Vantor
