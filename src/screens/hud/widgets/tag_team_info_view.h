#pragma once

#include <string>
#include <vector>

#include "core/host/timers.h"
#include "platform/system/lifetime.h"
#include "screens/hud/widgets/hud_cooldown.h"
#include "ui/framework/elements.h"

namespace Vantor {

struct TagTeamInfo;

/// One player's team: the active and the benched members, their health, and the cooldown of swaps.
class TagTeamInfoView {
 public:
  /// The elements for one member. The first four are required.
  struct SlotElements {
    IElement* InfoContainer;
    ISpriteImage* IconProfile;
    IProgressImage* HealthBar;
    /// Its colour shows how much health is left.
    ISpriteImage* HealthFill;
    /// Follows `HealthBar` with a delay, to show how much health a hit has cost.
    IProgressImage* HealthDelayedBar = nullptr;
    ISpriteImage* HealthGlowTop = nullptr;
    ISpriteImage* HealthGlowBack = nullptr;
    IAnimator* InfoAnimator = nullptr;
    /// Asks for this member to be swapped in.
    IButton* InteractButton = nullptr;
    IProgressImage* CooldownMask = nullptr;
  };

  /// `swap_animator` may be null.
  explicit TagTeamInfoView(IAnimator* swap_animator);

  /// The first slot is that of the active character.
  void AddSlot(const SlotElements& elements);
  /// The member who was swapped out takes over the slot of the one who was swapped in.
  void UpdateUsingTagTeamInfo(const TagTeamInfo& team);
  /// Portraits are shown from the next update on.
  void OnSpritesLoaded() { has_sprites_ = true; }

  void OnSwapTriggered();
  void EnableSwapping(bool is_enabled);

 private:
  struct EntityInfoSlot : SlotElements {
    int CharacterIndex = 0;
    std::string CharacterUid = {};
    bool IsAvailable = false;
    Vector2 HealthGlowTopSize = {};
    Vector2 HealthGlowBackSize = {};
  };

  void UpdateUsingEntityInfo(EntityInfoSlot& slot, const Entity& character);
  static void ShowHealth(const EntityInfoSlot& slot, float health);
  void UpdateSwapCooldownElements() const;

  IAnimator* swap_animator_;
  const float swap_cooldown_time_;
  const float health_bar_delay_;
  std::vector<EntityInfoSlot> slots_;
  bool has_sprites_ = false;
  bool is_swapping_enabled_ = true;
  HudCooldown swap_cooldown_;
  ViewTimer delayed_health_timer_;
  Lifetime lifetime_;
};

}  // namespace Vantor
