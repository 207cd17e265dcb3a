#pragma once

#include <span>
#include <string_view>

#include "combat/timelines/timeline_parameters.h"
#include "game/event_observers.h"

namespace Vantor {

/// Runs actions. The prefix of an action's uid determines its kind, and whether the simulation or
/// the view runs it; each ignores the other's actions.
class ActionFactory {
 public:
  static constexpr std::string_view FIRE_ACTION = "act_fire_";
  static constexpr std::string_view PROJECTILE_PROTECTION_ACTION = "act_projProtect";
  static constexpr std::string_view ANIMATION_ACTION = "act_anim_";
  static constexpr std::string_view AUDIO_ACTION = "act_audio_";
  static constexpr std::string_view VFX_ACTION = "act_vfx_";
  // Content may have these actions, but they have no effect.
  static constexpr std::string_view TARGET_SELECT_ACTION = "act_targetSelect";
  static constexpr std::string_view AFFECT_ACTION = "act_affect";
  static constexpr std::string_view LEVITATE_ACTION = "act_levitate";
  static constexpr std::string_view TAG_ACTION = "act_tag";

  static void OnSimActionTriggered(Entity& entity, std::string_view action_id,
                                   const TimelineParameters& parameters = {});
  static void OnViewActionTriggered(Entity& entity, std::string_view action_id,
                                    const TimelineParameters& parameters = {});

  // Run actions at once and in order, without a timeline or parameters, as long as the entity
  // exists.

  static void TriggerActionListSim(Entity& entity, std::span<const std::string_view> action_ids);
  static void TriggerActionListView(Entity& entity, std::span<const std::string_view> action_ids);

  // For finding the assets that a timeline needs.

  static bool IsFireAction(std::string_view id) { return id.starts_with(FIRE_ACTION); }
  static bool IsProjectileProtectionAction(std::string_view id) {
    return id.starts_with(PROJECTILE_PROTECTION_ACTION);
  }
  static bool IsAnimationAction(std::string_view id) { return id.starts_with(ANIMATION_ACTION); }
  static bool IsAudioAction(std::string_view id) { return id.starts_with(AUDIO_ACTION); }
  static bool IsVfxAction(std::string_view id) { return id.starts_with(VFX_ACTION); }
  static bool IsTargetSelectAction(std::string_view id) {
    return id.starts_with(TARGET_SELECT_ACTION);
  }
  static bool IsAffectAction(std::string_view id) { return id.starts_with(AFFECT_ACTION); }
  static bool IsLevitateAction(std::string_view id) { return id.starts_with(LEVITATE_ACTION); }
  static bool IsTagAction(std::string_view id) { return id.starts_with(TAG_ACTION); }
};

/// Runs the simulation's actions when timelines of the current simulation trigger them.
class TimelineSimObserver {
 public:
  TimelineSimObserver();

 private:
  EventObservers events_;
};

/// Runs the view's actions when timelines of the current simulation trigger them.
class TimelineViewObserver {
 public:
  TimelineViewObserver();

 private:
  EventObservers events_;
};

}  // namespace Vantor
