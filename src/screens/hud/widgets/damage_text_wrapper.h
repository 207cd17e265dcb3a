#pragma once

#include <cstdint>

#include "screens/hud/widgets/floating_label.h"

namespace Vantor {

struct EntityDamagedEventInfo;

/// The content's settings for damage numbers. Lengths are in canvas units.
struct DamageTextTunables {
  DamageTextTunables();

  /// Grows with the logarithm of the damage.
  int GetFontSize(int32_t damage, bool is_critical) const;

  float MaxHorizontalVelocity;
  float MinVerticalVelocity;
  float MaxVerticalVelocity;
  /// The upward speed that is lost in each second.
  float Gravity;
  float Duration;
  float EndScale;
  float DamageValueCrit;
  float DamageValueNormal;
  float FontMultiplier;
  int MinFontSize;
  int MaxFontSize;
};

/// A number that jumps up from the hit target, falls back and fades.
class DamageTextWrapper final : public FloatingLabel {
 public:
  /// `label` and `tunables` must outlive this.
  DamageTextWrapper(ILabel& label, const DamageTextTunables& tunables)
      : FloatingLabel(label), tunables_(&tunables) {}

  void DamageTriggered(const EntityDamagedEventInfo& hit);
  /// `dt`: real seconds. Hides the number at the end of its flight.
  void Update(float dt);

 private:
  const DamageTextTunables* tunables_;
  Vector3 offset_;
  Vector3 velocity_;
  float time_ = 0;
};

}  // namespace Vantor
