#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>

#include "combat/timelines/timeline_parameters.h"
#include "core/collections/pool.h"

namespace Vantor {

/// The payload of the event `OnTimelineActionTriggered`.
struct TimelineActionEventParam final : Object {
  TimelineActionEventParam(std::string_view action_uid, Pellix::Entity& entity,
                           const TimelineParameters& parameters, const bool& is_over)
      : ActionUid(action_uid),
        Entity(&entity),
        Parameters(parameters),
        is_over_(is_over),
        was_over_(is_over) {}

  /// Whether an earlier observer of this event has cancelled the timeline. The action must not be
  /// executed then.
  bool IsCancelled() const { return is_over_ && !was_over_; }

  std::string_view ActionUid;
  /// Empty if the entity was destroyed by another observer of this event.
  EntityHandle Entity;
  const TimelineParameters& Parameters;

 private:
  const bool& is_over_;
  const bool was_over_;
};

/// A timeline of one entity. A row of the sheet `ActionTimeline` lists its actions and their times.
/// The timeline sends an event for each action, and `ActionFactory` executes the action.
///
/// An action may cancel its own timeline while `Update` is running. Cancelled timelines are
/// therefore only removed at the end of a simulation step.
class TimelineAction final : public IPoolable {
 public:
  /// Called when the timeline has finished. `entity` is null if it was destroyed in the meantime.
  using DoneCallback = std::function<void(uint32_t id, Entity* entity)>;

  void Initialize(uint32_t id, Entity& entity, std::string_view timeline_id,
                  TimelineParameters parameters);
  void SetDoneCallback(DoneCallback on_done) { on_done_ = std::move(on_done); }

  /// Triggers all actions that are due. Returns true if this step has finished the timeline. The
  /// first call, with `delta_ms` 0, only triggers the actions at time 0.
  bool Update(uint32_t delta_ms);
  /// Cancels the timeline. Triggers the actions that its content row lists as `CancelActions`, and
  /// no others afterwards.
  void Cancel();

  uint32_t GetId() const { return id_; }
  /// Whether the timeline has finished or was cancelled.
  bool IsOver() const { return is_over_; }

 private:
  void TriggerAction(std::string_view action_uid);
  void OnReturnToPool() override;

  uint32_t id_ = 0;
  EntityHandle entity_;
  TimelineParameters parameters_;
  DoneCallback on_done_;

  std::span<const std::string_view> actions_;
  std::span<const int32_t> times_;
  std::span<const std::string_view> cancel_actions_;
  uint32_t total_time_ = 0;

  uint32_t timer_ = 0;
  size_t next_action_index_ = 0;
  bool is_over_ = false;
};

}  // namespace Vantor
