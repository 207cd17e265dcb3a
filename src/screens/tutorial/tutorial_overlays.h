#pragma once

#include <functional>
#include <optional>

#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "game/payloads/tutorial_payloads.h"
#include "screens/base/game_screen.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/fue_button_spotlight_elements.h"
#include "ui/bindings/fue_device_hold_elements.h"
#include "ui/bindings/fue_finger_elements.h"
#include "ui/bindings/fue_thumb_elements.h"
#include "ui/bindings/fue_title_elements.h"
#include "ui/bindings/pulse_elements.h"
#include "ui/bindings/skrim_spotlight_elements.h"

// Overlays by which tutorials point at things. All but the popup ignore touches. The first three
// screens open and close by themselves at the tutorials' events; `TutorialElementsWrapper` shows
// the next three during battles.

namespace Vantor {

/// Places an overlay on an element in each frame, since elements move with their screen and the
/// window.
class ElementFollower {
 public:
  /// Calls `place` at once, and then in each frame, while `target` exists.
  void Follow(Ref<const IElement> target, std::function<void(const IElement& target)> place);
  void Stop() { frames_.Stop(); }

 private:
  TrueFrameTicker frames_;
};

/// Darkens the screen except for one spot.
class TutorialSpotlightScreen final : public GameScreen<SkrimSpotlightElements> {
 private:
  void OnGameScreenLoaded() override;
  void OnScreenClosed() override { follower_.Stop(); }

  ElementFollower follower_;
};

/// Shows a frame around an element.
class TutorialHighlightScreen final : public GameScreen<FueButtonSpotlightElements> {
 private:
  void OnGameScreenLoaded() override;
  void OnScreenClosed() override { follower_.Stop(); }
  void Show(const IElement& target);

  ElementFollower follower_;
  TrueTimer hide_timer_;
};

/// Rings that spread from a point.
class ButtonPulseScreen final : public GameScreen<PulseElements> {
 private:
  void OnGameScreenLoaded() override;
  void OnScreenClosed() override { follower_.Stop(); }

  ElementFollower follower_;
};

/// A frame that moves with a scene object.
class FueSpotlightScreen final : public GameScreen<FueButtonSpotlightElements> {
 public:
  /// May be called before the screen has loaded. `info` must have a `Transform`.
  void Activate(const SpotlightEventInfo& info);

 private:
  void OnGameScreenLoaded() override { Apply(); }
  void Apply();

  std::optional<SpotlightEventInfo> queued_info_;
};

/// A finger that taps or swipes at an object.
class FueFingerScreen final : public GameScreen<FueFingerElements> {
 public:
  enum class Gesture { Tap, SwipeLeft, SwipeRight };

  /// May be called before the screen has loaded.
  void Activate(const Ref<SceneObject>& parent, Gesture gesture);

 private:
  void OnGameScreenLoaded() override { Apply(); }
  void Apply();

  Ref<SceneObject> parent_;
  Gesture gesture_ = Gesture::Tap;
};

/// A thumb on the half of the screen that is for aiming.
class FueThumbScreen final : public GameScreen<FueThumbElements> {
 public:
  void TriggerHide() const;

 private:
  void OnGameScreenLoaded() override;
};

/// Shows how to hold the device; a script opens it.
class DeviceHoldTutorialPopupScreen final : public PopupScreen<FueDeviceHoldElements> {
 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
};

/// A dark screen with the word "Loading". Nothing opens it yet.
class FueTitleScreen final : public GameScreen<FueTitleElements> {
 private:
  void OnGameScreenLoaded() override;
};

}  // namespace Vantor
