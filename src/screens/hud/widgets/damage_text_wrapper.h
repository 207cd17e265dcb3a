#pragma once

#include <cstdint>

#include "core/vantor.h"
#include "entities/entity.h"
#include "ui/framework/elements.h"

namespace Vantor {

struct EntityDamagedEventInfo;

/// How numbers fly, as content says. Lengths are units of the canvas.
struct DamageTextTunables {
  DamageTextTunables();

  /// Grows with the logarithm of the damage.
  int GetFontSize(int32_t damage, bool is_headshot) const;

  float MaxHorizontalVelocity;
  float MinVerticalVelocity;
  float MaxVerticalVelocity;
  /// Per second.
  float Gravity;
  float Duration;
  float EndScale;
  float DamageValueCrit;
  float DamageValueNormal;
  float FontMultiplier;
  int MinFontSize;
  int MaxFontSize;
};

/// A number that leaps from whom the player has hit, falls back and fades. It serves hit after hit.
class DamageTextWrapper {
 public:
  /// Both must outlive it. The label is anchored at the middle of the screen.
  DamageTextWrapper(ILabel& label, const DamageTextTunables& tunables)
      : label_(&label), tunables_(&tunables) {}

  void DamageTriggered(const EntityDamagedEventInfo& hit);
  /// Real seconds. At the end of its flight it hides.
  void Update(float dt);
  bool IsFlying() const { return label_->IsVisible(); }

 private:
  void Place();

  ILabel* label_;
  const DamageTextTunables* tunables_;
  /// Whom it follows as long as he is there; nobody where the shot has its own place.
  EntityHandle target_;
  Vector3 world_position_;
  Vector3 offset_;
  Vector3 velocity_;
  float time_ = 0;
};

}  // namespace Vantor
