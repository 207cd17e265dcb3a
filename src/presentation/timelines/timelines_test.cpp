#include <gtest/gtest.h>

#include "combat/timelines/timeline_sim_manager.h"
#include "content/schema/actions_sheets.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "testing/allocation_counter.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

class Timelines : public testing::Test {
 protected:
  Timelines() {
    events.OnSim(EventId::OnTimelineActionTriggered, [this](const TimelineActionEventParam& p) {
      heard += p.ActionUid;
      if (on_action) on_action(p);
    });
    events.OnSim(EventId::OnTimelineDone, [this](const Boxed<uint32_t>&) { heard += '.'; });
  }

  /// Adds a timeline whose actions are single letters.
  static void Add(std::string_view uid, std::string_view letters, std::vector<int32_t> times,
                  int32_t total) {
    std::vector<std::string> actions;
    for (const char letter : letters) actions.emplace_back(1, letter);
    using Id = ActionTimelineColumnId;
    TestWorld::AddRow(uid, {{Id::Actions, actions},
                            {Id::Times, times},
                            {Id::TotalTime, total},
                            {Id::CancelActions, std::vector<std::string>{"X", "Y"}}});
  }
  /// Returns all events since the last call, with a bar before each step.
  std::string Run(int steps) {
    for (int i = 0; i < steps; i++) {
      heard += '|';
      world.Step();
    }
    return std::exchange(heard, {});
  }

  TestWorld world;
  TimelineSimManager& manager = *GameService::GetSim().TimelineManager;
  Entity& body = world.AddBody({});
  EventObservers events;
  std::string heard;
  std::function<void(const TimelineActionEventParam&)> on_action;
};

TEST_F(Timelines, ActionsRunInOrderInTheFirstStepThatReachesTheirTime) {
  struct Case {
    const char* Name;
    const char* Actions;
    std::vector<int32_t> Times;
    int32_t Total;
    const char* Heard;
  };
  for (const Case& c : {
           Case{"at once", "abc", {0, 0, 100}, 200, "ab||c||."},
           Case{"between steps", "a", {120}, 120, "|||a.|"},
           Case{"no length", "a", {0}, 0, "a|.|||"},
           Case{"after the end", "a", {200}, 100, "||.||"},
           Case{"out of order", "ab", {100, 50}, 150, "||ab|.|"},
           Case{"a time too many", "a", {0, 50}, 100, "a||.||"},
       }) {
    SCOPED_TRACE(c.Name);
    Add(c.Name, c.Actions, c.Times, c.Total);
    manager.TriggerTimelineAction(body, c.Name);
    EXPECT_EQ(Run(4), c.Heard);
  }
}

TEST_F(Timelines, CancellingARunningTimelineSkipsItsCallback) {
  Add("t", "ab", {0, 100}, 100);
  on_action = [](const auto& action) { EXPECT_EQ(action.Parameters.ChargePct, 0.5F); };
  const uint32_t id = manager.CreateTimelineAction(body, "t", {.ChargePct = 0.5F});
  manager.CancelTimeline(id);
  manager.StartTimelineAction(id, [](uint32_t, Entity*) { ADD_FAILURE(); });
  manager.CancelTimeline(id);
  manager.CancelTimeline(id);
  EXPECT_EQ(Run(2), "aXY||");
}

TEST_F(Timelines, ActionsAndCallbacksMayCancelAndStartTimelines) {
  Add("self", "ab", {50, 50}, 50);
  Add("long", "l", {100}, 100);
  Add("short", "s", {50}, 50);
  const uint32_t self = manager.CreateTimelineAction(body, "self");
  const uint32_t earlier = manager.CreateTimelineAction(body, "long");
  on_action = [&](const auto&) { manager.CancelTimeline(self); };
  manager.StartTimelineAction(self);
  manager.StartTimelineAction(earlier);
  manager.StartTimelineAction(manager.CreateTimelineAction(body, "short"), [&](uint32_t, Entity*) {
    manager.CancelTimeline(earlier);
    manager.TriggerTimelineAction(body, "short");
  });
  manager.TriggerTimelineAction(body, "long");
  EXPECT_EQ(Run(3), "|aXYsXY.|l.s.|");
  EXPECT_EQ(manager.GetRunningCount(), 0);
}

TEST_F(Timelines, ContinueWithoutActionsAfterTheirEntitysDestruction) {
  Add("t", "ab", {0, 50}, 50);
  manager.StartTimelineAction(manager.CreateTimelineAction(body, "t"),
                              [&](uint32_t, Entity* entity) { heard += entity ? "?" : "!"; });
  world.Destroy(body);
  world.AddBody({});
  EXPECT_EQ(Run(1), "a|!.");
}

TEST_F(Timelines, AnUnknownTimelineLogsAnErrorAndEnds) {
  manager.TriggerTimelineAction(body, "nope");
  EXPECT_EQ(Run(1), "|.");
  EXPECT_EQ(world.GetErrors().size(), 1U);

  uint32_t last_id = 0xFFFFFFFF;
  EXPECT_THROW(TimelineId::GetNext(last_id), Exception);
}

TEST_F(Timelines, NeedNoMemoryAllocationsAfterTheFirstUse) {
  Add("t", "ab", {0, 50}, 50);
  manager.TriggerTimelineAction(body, "t");
  world.Step();
  const AllocationCounter allocations;
  manager.TriggerTimelineAction(body, "t");
  world.Step();
  EXPECT_EQ(allocations.GetCount(), 0);
}

}  // namespace
}  // namespace Vantor
