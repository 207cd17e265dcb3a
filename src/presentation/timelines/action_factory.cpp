#include "presentation/timelines/action_factory.h"

#include "combat/projectiles/projectile_actions.h"
#include "combat/timelines/timeline_action.h"
#include "presentation/timelines/view_actions.h"

namespace Vantor {
namespace {

enum class ActionSide { Sim, View };

struct ActionKind {
  std::string_view Prefix;
  ActionSide Side;
  void (*Trigger)(Entity& entity, std::string_view action_id, const TimelineParameters& parameters);
};

constexpr ActionKind kActionKinds[] = {
    {ActionFactory::FIRE_ACTION, ActionSide::Sim, ActionFire::Trigger},
    {ActionFactory::PROJECTILE_PROTECTION_ACTION, ActionSide::Sim,
     ActionProjectileProtection::Trigger},
    {ActionFactory::ANIMATION_ACTION, ActionSide::View, ActionAnimation::Trigger},
    {ActionFactory::AUDIO_ACTION, ActionSide::View, ActionAudio::Trigger},
    {ActionFactory::VFX_ACTION, ActionSide::View, ActionVFX::Trigger},
};

void RunAction(ActionSide side, const EntityHandle& entity, std::string_view action_id,
               const TimelineParameters& parameters) {
  if (!entity) return;
  for (const ActionKind& kind : kActionKinds) {
    if (kind.Side != side || !action_id.starts_with(kind.Prefix)) continue;
    return kind.Trigger(*entity.Get(), action_id, parameters);
  }
}

void RunActions(ActionSide side, const EntityHandle& entity,
                std::span<const std::string_view> action_ids) {
  for (const std::string_view action_id : action_ids) RunAction(side, entity, action_id, {});
}

void ObserveActions(EventObservers& events, ActionSide side) {
  events.OnSim(EventId::OnTimelineActionTriggered, [side](const TimelineActionEventParam& action) {
    if (!action.IsCancelled()) {
      RunAction(side, action.Entity, action.ActionUid, action.Parameters);
    }
  });
}

}  // namespace

void ActionFactory::OnSimActionTriggered(Entity& entity, std::string_view action_id,
                                         const TimelineParameters& parameters) {
  RunAction(ActionSide::Sim, &entity, action_id, parameters);
}

void ActionFactory::OnViewActionTriggered(Entity& entity, std::string_view action_id,
                                          const TimelineParameters& parameters) {
  RunAction(ActionSide::View, &entity, action_id, parameters);
}

void ActionFactory::TriggerActionListSim(Entity& entity,
                                         std::span<const std::string_view> action_ids) {
  RunActions(ActionSide::Sim, &entity, action_ids);
}

void ActionFactory::TriggerActionListView(Entity& entity,
                                          std::span<const std::string_view> action_ids) {
  RunActions(ActionSide::View, &entity, action_ids);
}

TimelineSimObserver::TimelineSimObserver() { ObserveActions(events_, ActionSide::Sim); }

TimelineViewObserver::TimelineViewObserver() { ObserveActions(events_, ActionSide::View); }

}  // namespace Vantor
