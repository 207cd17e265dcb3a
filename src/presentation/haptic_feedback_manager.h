#pragma once

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/device/haptic_feedback.h"

namespace Vantor {

struct HealthModifierEventInfo;

/// Makes the device vibrate, if the settings allow it: when a match is found, when one of the
/// player's characters is hurt, during a battle's warnings, and when the player enables vibration.
class HapticFeedbackManager {
 public:
  /// The content must be loaded. `device` must outlive this object.
  explicit HapticFeedbackManager(HapticFeedback* device = &HapticFeedback::GetInstance());

  /// Whether the device can vibrate, and the content allows vibration for this device model.
  bool IsAvailable() const { return is_available_; }

 private:
  void RegisterEvents();
  void OnHealthDecreased(const HealthModifierEventInfo& info);
  void OnWarningActivated();
  void OnSettingsUpdated(bool is_switched_on);

  HapticFeedback* device_;
  bool is_available_;
  ViewTimer warning_;
  EventObservers events_;
};

}  // namespace Vantor
