#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>

#include "combat/timelines/timeline_parameters.h"
#include "core/collections/pool.h"

namespace Vantor {

/// The payload of `OnTimelineActionTriggered`.
struct TimelineActionEventParam final : Object {
  TimelineActionEventParam(std::string_view action_uid, Pellix::Entity& entity,
                           const TimelineParameters& parameters, const bool& is_over)
      : ActionUid(action_uid),
        Entity(&entity),
        Parameters(parameters),
        is_over_(is_over),
        was_over_(is_over) {}

  /// Whether an earlier observer has cancelled the timeline: then the action must not happen.
  bool IsCancelled() const { return is_over_ && !was_over_; }

  std::string_view ActionUid;
  /// An earlier observer may have ended it.
  EntityHandle Entity;
  const TimelineParameters& Parameters;

 private:
  const bool& is_over_;
  const bool was_over_;
};

/// One run through a row of the sheet `ActionTimeline`. It only sends events for its actions, in
/// the order of the row; `ActionFactory` executes them. Once its entity was destroyed it continues
/// without events.
///
/// Its own actions may cancel it. It is then only marked as over, since callers may still be using
/// it, and its manager removes it after the step.
class TimelineAction final : public IPoolable {
 public:
  /// `entity` is null if it was destroyed by then.
  using DoneCallback = std::function<void(uint32_t id, Entity* entity)>;

  void Initialize(uint32_t id, Entity& entity, std::string_view timeline_id,
                  TimelineParameters parameters);
  void SetDoneCallback(DoneCallback on_done) { on_done_ = std::move(on_done); }

  /// Fires what is due. True in the step that finishes the timeline, which one of 0 ms at the start
  /// never does.
  bool Update(uint32_t delta_ms);
  /// Fires the row's `CancelActions`, and nothing after them.
  void Cancel();

  uint32_t GetId() const { return id_; }
  /// Finished or cancelled.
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
