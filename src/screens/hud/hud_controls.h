#pragma once

#include <array>

#include "entities/instance_id.h"
#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "screens/hud/widgets/hud_cooldown.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class HudElements;
class TagTeamInfoView;

/// The HUD's buttons: the events that they send, their icons, and when they are enabled. Scripts
/// can lock them.
class HudControls {
 public:
  /// `bench` has the buttons that swap heroes, and must outlive this.
  HudControls(HudElements& elements, TagTeamInfoView& bench);

  /// Does nothing without a hero.
  void UpdateButtonStates();
  void OnSpritesLoaded();
  void RefreshIcons();
  /// Call this when the HUD is hidden: it may be destroyed while the trigger is held, and would
  /// report no release then, so that an automatic weapon would go on firing.
  void ReleaseTrigger();

 private:
  enum Lock { Attack, Melee, Ability, Movement, Swap, Cover, Options, LockCount };

  void BindButtons();
  void ObserveScripts();
  void UpdateButtonStateForWeapon(const Entity& hero);
  void UpdateButtonStateForAbility(const Entity& hero);
  void UpdateButtonStateForMovement(const Entity& hero) const;
  void UpdateButtonStateForSpecial(const Entity& hero) const;
  void UpdateButtonStateForCover(const Entity& hero);
  void HandleCoverButtonCooldownSet(const Entity& character);
  void RefreshWeaponIcons(const Entity& hero);
  void SetWeaponColorState() const;

  HudElements& elements_;
  TagTeamInfoView& bench_;
  std::array<bool, LockCount> is_locked_ = {};
  bool has_sprites_ = false;
  bool is_trigger_held_ = false;
  /// Whether the trigger was lit in the last frame. While it is dimmed, it can still be pressed.
  bool can_fire_ = false;
  /// The hero who could begin to fire in the last frame.
  Pellix::InstanceId shooter_;
  bool was_ability_in_cooldown_ = false;
  bool is_weapon_sniper_ = false;
  bool is_weapon_zoomed_in_ = false;
  HudCooldown cover_cooldown_;
  EventObservers events_;
  Lifetime lifetime_;
};

}  // namespace Vantor
