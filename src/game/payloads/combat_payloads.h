#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "core/vantor.h"
#include "platform/math/vector.h"
#include "platform/scenes/object.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
}

// Payloads live on their sender's stack: observers must keep neither them nor pointers from them.

namespace Vantor {

/// The payload of `EntityDamaged`, and of `ProjectileViewEntityDamaged` for visible projectiles.
struct EntityDamagedEventInfo final : Object {
  Entity* Source = nullptr;
  Entity* Attacked = nullptr;
  /// The damage that `HealthSimComponent::ApplyDamage` returned, which may exceed the health left.
  int32_t DamageDealt = 0;
  /// The damage without invulnerability or minimum health, plus 1, since observers divide by it.
  /// Some script nodes send twice the damage before any fall-off instead.
  int32_t MaxPossibleDamage = 0;
  /// Whether a headshot, a charged shot or a script increased the damage.
  bool IsCritical = false;
  bool IsHeadshot = false;
  std::span<const std::string_view> DamageTags;
  /// The projectile that has hit; null for area damage, and for damage without a projectile.
  Entity* ProjectileEntity = nullptr;

  // Only for `ProjectileViewEntityDamaged`.
  Vector3 ViewHitPosition;
  Vector3 ViewHitOffset;
  Vector3 HitDirection;
};

/// The payload of `ObjectLeftBehind`: an object to spawn where a shot has hit.
struct ObjectLeftBehindEventInfo final : Object {
  std::string_view Uid;  // A row of the sheet `DynamicObjects`.
  Vector3 Position;
  float Yaw = 0;  // Degrees.
  /// The shooter; null if he has left the battle.
  Entity* Source = nullptr;
};

PELLIX_ENUM(HealthModifierType, Default, BuffDamage, BuffHeal, ProjectileDamage, NetworkDamage,
            NetworkHeal, ScriptDamage, ScriptHeal);

/// The payload of `HealthDecreased` and `HealthIncreased`.
struct HealthModifierEventInfo final : Object {
  HealthModifierEventInfo(Pellix::Entity* entity, Vantor::HealthModifierType type)
      : Entity(entity), HealthModifierType(type) {}

  Pellix::Entity* Entity;
  Vantor::HealthModifierType HealthModifierType;
};

/// The payload of `TargetChanged` and `TargetHit`.
struct TargetEventInfo final : Object {
  TargetEventInfo(Entity* targeter, Entity* target) : Targeter(targeter), Target(target) {}

  Entity* Targeter;
  Entity* Target;
  bool HasMultipleTargets = false;
};

/// The payload of `CharacterSwapStarted` and `CharacterSwapped`.
struct CharacterSwapEventInfo final : Object {
  CharacterSwapEventInfo() = default;
  CharacterSwapEventInfo(Entity* old_entity, Entity* new_entity, bool is_auto_swap)
      : OldEntity(old_entity), NewEntity(new_entity), IsAutoSwap(is_auto_swap) {}

  Entity* OldEntity = nullptr;
  Entity* NewEntity = nullptr;
  /// Whether the swap happened because the old character has died.
  bool IsAutoSwap = false;
};

/// The payload of `HealthBarShown`, `HealthBarPositioned`, `HealthAmtUpdated` and
/// `CombatIconShown`, which set only some of the fields.
struct HealthBarEventInfo final : Object {
  explicit HealthBarEventInfo(Pellix::Entity* entity) : Entity(entity) {}

  Pellix::Entity* Entity;
  bool IsVisible = false;
  std::string_view Text;
  /// In world space for an icon, in the viewport for the health bar.
  Vector3 Position;
  /// From 0 to 1.
  float HealthPct = 0;
};

}  // namespace Vantor
