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
                           const TimelineParameters& parameters, const bool& is_stopped)
      : ActionUid(action_uid),
        Entity(&entity),
        Parameters(parameters),
        is_stopped_(is_stopped),
        was_stopped_(is_stopped) {}

  /// Whether an earlier observer has cancelled the timeline: then the action must not happen.
  bool IsCancelled() const { return is_stopped_ && !was_stopped_; }

  std::string_view ActionUid;
  /// An earlier observer may have ended it.
  EntityHandle Entity;
  const TimelineParameters& Parameters;

 private:
  const bool& is_stopped_;
  const bool was_stopped_;
};

/// One run through a row of the sheet `ActionTimeline`. It only announces its actions, in the order
/// of the row; `ActionFactory` knows what they do. Once its entity is gone it runs out in silence.
class TimelineAction final : public IPoolable {
 public:
  /// `entity` is null if it is gone by then.
  using DoneCallback = std::function<void(uint32_t id, Entity* entity)>;

  void Initialize(uint32_t id, Entity& entity, std::string_view timeline_id,
                  TimelineParameters parameters);
  void SetDoneCallback(DoneCallback on_done) { on_done_ = std::move(on_done); }

  /// Fires what is due. A step of 0 ms at the start never finishes the timeline.
  void Update(uint32_t delta_ms);
  /// Also from within `Update`, which then fires nothing more.
  void Stop() { is_stopped_ = true; }
  /// Fires the row's `CancelActions`.
  void OnCancel();

  uint32_t GetId() const { return id_; }
  bool IsDone() const { return timer_ > 0 && timer_ >= total_time_; }
  bool IsStopped() const { return is_stopped_; }
  bool IsUpdating() const { return is_updating_; }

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
  bool is_stopped_ = false;
  bool is_updating_ = false;
};

}  // namespace Vantor
