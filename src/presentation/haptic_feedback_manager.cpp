#include "presentation/haptic_feedback_manager.h"

#include "combat/health/health_sim_component.h"
#include "content/configs/pref_constants.h"
#include "core/collections/tuples.h"
#include "device/feature_utils.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "platform/system/preferences.h"
#include "teams/character_utils.h"

namespace Vantor {

static bool IsHapticEnabled(const char* preference) {
  return !Preferences::Has(preference) ||
         Preferences::GetText(preference) == PrefConstants::PREF_TRUE;
}

HapticFeedbackManager::HapticFeedbackManager(HapticFeedback* device)
    : device_(device), is_available_(device->IsAvailable() && FeatureUtils::IsHapticAvailable()) {
  if (is_available_) RegisterEvents();
}

void HapticFeedbackManager::RegisterEvents() {
  events_.OnClient(EventId::MatchFound, [this] {
    if (IsHapticEnabled(PrefConstants::HAPTIC_MATCHMAKING)) device_->Success();
  });
  events_.OnClient(EventId::HealthDecreased,
                   [this](const HealthModifierEventInfo& info) { OnHealthDecreased(info); });
  events_.OnClient(EventId::WarningIconDisplayed, [this] { OnWarningActivated(); });
  events_.OnClient(EventId::WarningIconHidden, [this] { warning_.Stop(); });
  for (const EventId id :
       {EventId::SettingsHapticCombatChanged, EventId::SettingsHapticMatchmakingChanged}) {
    events_.OnClient(id, [this](const Boxed<bool>& is_on) { OnSettingsUpdated(is_on.Value); });
  }
}

void HapticFeedbackManager::OnHealthDecreased(const HealthModifierEventInfo& info) {
  constexpr float kLowHealth = 0.33F;
  const Entity* local = GameService::GetView().LocalPlayerCharacter.Get();
  const auto* health = info.Entity ? info.Entity->Get<HealthSimComponent>() : nullptr;
  if (!local || !health || !IsHapticEnabled(PrefConstants::HAPTIC_BATTLE)) return;
  if (info.Entity != local && !CharacterUtils::IsInSameTagTeam(*local, *info.Entity)) return;
  if (health->GetPercentHealth() <= kLowHealth) {
    device_->ImpactHeavy();
  } else {
    device_->ImpactLight();
  }
}

void HapticFeedbackManager::OnWarningActivated() {
  if (warning_.IsRunning() || !IsHapticEnabled(PrefConstants::HAPTIC_BATTLE)) return;
  warning_.StartRepeating(1, [this] { device_->Warning(); });
  device_->Warning();
}

void HapticFeedbackManager::OnSettingsUpdated(bool is_switched_on) {
  if (!IsHapticEnabled(PrefConstants::HAPTIC_BATTLE)) warning_.Stop();
  if (is_switched_on) device_->Success();
}

}  // namespace Vantor
