/*
 * Starts and flies a damage number. DamageTriggered pins the number to the hit, picks its
 * velocity, size and color, and makes the label visible. Update must then run in each frame; it
 * moves the number, bends its path with gravity and fades it, and hides the label once Duration
 * has passed. A hidden label is what tells IsFlying that the number can be used again.
 */
#include "screens/hud/widgets/damage_text_wrapper.h"

#include <algorithm>
#include <cmath>

#include "camera_input/camera_manager.h"
#include "core/host/service.h"
#include "core/host/view.h"
#include "core/utils/sim_rand.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "platform/math/numbers.h"
#include "platform/rendering/camera.h"

namespace Vantor {

/// The content's gravity is per frame, at this frame rate.
static constexpr float kGravityFramesPerSecond = 30;

// A content gravity of 2 becomes 60, so a number loses 60 canvas units per second of upward speed
// in each second.
DamageTextTunables::DamageTextTunables()
    : MaxHorizontalVelocity(GameUtils::GetGameConstantAsFloat("MAX_HORIZONTAL_VELOCITY")),
      MinVerticalVelocity(GameUtils::GetGameConstantAsFloat("MIN_VERTICAL_VELOCITY")),
      MaxVerticalVelocity(GameUtils::GetGameConstantAsFloat("MAX_VERTICAL_VELOCITY")),
      Gravity(GameUtils::GetGameConstantAsFloat("SCROLLING_DAMAGE_GRAVITY") *
              kGravityFramesPerSecond),
      Duration(GameUtils::GetGameConstantAsFloat("SCROLLING_DAMAGE_DURATION")),
      EndScale(GameUtils::GetGameConstantAsFloat("SCROLLING_DAMAGE_END_SCALE")),
      DamageValueCrit(GameUtils::GetGameConstantAsFloat("DAMAGE_TEXT_CRIT")),
      DamageValueNormal(GameUtils::GetGameConstantAsFloat("DAMAGE_TEXT_NORMAL_DAMAGE_VALUE")),
      FontMultiplier(GameUtils::GetGameConstantAsFloat("DAMAGE_TEXT_FONT_MULTIPLIER")),
      MinFontSize(GameUtils::GetGameConstantAsInt("DAMAGE_TEXT_MIN_FONT_SIZE")),
      MaxFontSize(GameUtils::GetGameConstantAsInt("DAMAGE_TEXT_MAX_FONT_SIZE")) {}

int DamageTextTunables::GetFontSize(int32_t damage, bool is_critical) const {
  // Zero and negative damage have no finite logarithm, so they get the smallest size.
  if (damage <= 0) return MinFontSize;
  // With a DamageValueNormal of 1 and a FontMultiplier of 10, a damage of 5000 gives 10 * (3.699 -
  // 1) = 26.99, which is rounded down to 26 before the limits apply.
  const float powers =
      std::log10(static_cast<float>(damage)) - (is_critical ? DamageValueCrit : DamageValueNormal);
  return std::max(MinFontSize,
                  std::min(Numbers::ToInt32(std::floor(FontMultiplier * powers)), MaxFontSize));
}

void DamageTextWrapper::DamageTriggered(const EntityDamagedEventInfo& hit) {
  // A zero vector in either field counts as a missing place. The number then follows the attacked
  // entity, and the position passed here only matters if that entity is gone.
  const bool has_place = Length(hit.ViewHitPosition) > 0 && Length(hit.ViewHitOffset) > 0;
  StayAt(hit.ViewHitPosition + hit.ViewHitOffset, has_place ? nullptr : hit.Attacked);
  offset_ = {};
  time_ = 0;

  // The number flies toward the side of the hit. More of the possible damage makes it fly higher.
  const Vector3 right =
      GameService::Get().CameraManager->MainWorldCamera.GetCam()->GetObject()->GetRotation() *
      Vector3{1, 0, 0};
  const float drift =
      Service::GetView().GetViewRand().RangeFloat(0, tunables_->MaxHorizontalVelocity);
  // A hit of 30 out of a possible 120 gives 0.25, a quarter of the way from the lowest to the
  // highest starting speed. The test avoids dividing by a maximum of 0, and the clamp below holds
  // hits above the maximum to the highest speed.
  const float force = hit.MaxPossibleDamage > 0 ? static_cast<float>(hit.DamageDealt) /
                                                      static_cast<float>(hit.MaxPossibleDamage)
                                                : 0;
  velocity_ = {Dot(hit.ViewHitOffset, right) > 0 ? drift : -drift,
               std::lerp(tunables_->MinVerticalVelocity, tunables_->MaxVerticalVelocity,
                         std::clamp(force, 0.F, 1.F)),
               0};

  label_->SetFontSize(tunables_->GetFontSize(hit.DamageDealt, hit.IsCritical));
  label_->SetText(Numbers::ToText(hit.DamageDealt) + (hit.IsCritical ? "!" : ""));
  label_->SetColor(hit.IsCritical ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1});
  // Puts the label in its place at full opacity now, without waiting for the next frame. It has to
  // follow SetColor, because Show keeps the label's color and replaces only the opacity.
  Update(0);
}

void DamageTextWrapper::Update(float dt) {
  // The test comes before the division, so a Duration of 0 hides the number at once, and progress
  // stays below 1.
  if (time_ >= tunables_->Duration) return label_->SetVisible(false);
  const float progress = time_ / tunables_->Duration;
  time_ += dt;
  offset_ = offset_ + velocity_ * dt;
  velocity_.Y -= tunables_->Gravity * dt;
  Show(offset_, 1 - progress, std::lerp(1.F, tunables_->EndScale, progress));
}

}  // namespace Vantor
