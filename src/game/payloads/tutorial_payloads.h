#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "core/vantor.h"
#include "platform/scenes/ref.h"

namespace Pellix {
inline namespace Platform {
class SceneObject;
}
inline namespace UI {
inline namespace Elements {
class IElement;
}
}
}  // namespace Pellix

namespace Vantor {

/// The payload of `TutorialStepCompleted`.
struct BITutorialLoggingEventInfo final : Object {
  std::string EventName;
  /// The analytics funnel to which the step belongs.
  std::string Type;
  int32_t StepNumber = 0;
  std::string StepName;
  std::string Message;
};

/// The payload of `TutorialButtonIsolated`.
struct ButtonIsolationEventInfo final : Object {
  ButtonIsolationEventInfo(std::string parent_script_id, Ref<IElement> button)
      : ParentScriptId(std::move(parent_script_id)), Button(button) {}

  /// The script that isolates the button; empty when the tutorial cleans up.
  std::string ParentScriptId;
  /// The button that stays enabled while others are disabled. Null ends the isolation.
  Ref<IElement> Button;
};

/// The payload of `TutorialButtonsDisabled`.
struct ButtonsDisabledEventInfo final : Object {
  ButtonsDisabledEventInfo(std::string parent_script_id, bool is_disabled)
      : ParentScriptId(std::move(parent_script_id)), IsDisabled(is_disabled) {}

  std::string ParentScriptId;
  bool IsDisabled;
};

/// The payload of `TutorialPulseShown`.
struct PulseEventInfo final : Object {
  PulseEventInfo(Ref<const IElement> target, float scale) : Target(target), Scale(scale) {}

  Ref<const IElement> Target;
  float Scale;
};

/// The payload of `TutorialUISpotlightToggled`.
struct SpotlightEventInfo final : Object {
  SpotlightEventInfo(Ref<SceneObject> transform, bool loop, float speed)
      : Transform(transform), Loop(loop), Speed(speed) {}

  /// The scene object of the element to highlight. Null hides the spotlight.
  Ref<SceneObject> Transform;
  bool Loop;
  float Speed;
};

/// The payload of `TutorialOverlaySpotlightShown`.
struct UISpotlightEventInfo final : Object {
  UISpotlightEventInfo(Ref<const IElement> target, std::string size_trigger)
      : Target(target), SizeTrigger(std::move(size_trigger)) {}

  Ref<const IElement> Target;
  /// The trigger of the overlay's animator that sets the size.
  std::string SizeTrigger;
};

}  // namespace Vantor
