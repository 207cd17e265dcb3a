/*
 * Tests interactions through simulation events, with a door that takes 1000 ms to activate, 3000
 * to complete and 5000 to cool down. A step lasts 50 ms, so these are 20, 60 and 100 steps. The
 * log writes each event with its step into one string, and `Take` empties it, so each expectation
 * covers just the events since the last call.
 */
#include "entities/zones/interactables.h"

#include <gtest/gtest.h>

#include "content/schema/world_sheets.h"
#include "entities/characters/tag_sim_component.h"
#include "game/game_service.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Columns = InteractablesColumnId;

/// Records the events of interactions, each with the step in which it was sent.
class InteractionLog {
 public:
  InteractionLog() {
    using enum EventId;
    for (const EventId id :
         {InteractionActivationCompleted, InteractionTimeIntervalCompleted,
          InteractionTimerCompleted, InteractionReset, InteractionTimerCancelled}) {
      events_.OnSim(id, [this, id](const InteractionEventInfo& info) {
        const std::string name = EnumTable<EventId>::GetName(id);
        // Drops the common prefix: `InteractionReset` in step 30 becomes "Reset@30".
        log_ += name.substr(std::string_view("Interaction").size()) + "@" + std::to_string(Step);
        log_ += " ";
        LastTime = info.Time;
        // Called last, since the callback may destroy the entity and start other interactions,
        // whose events then follow this one in the log.
        if (OnSent) OnSent(id, *info.Entity);
      });
    }
  }

  std::string Take() { return std::exchange(log_, ""); }
  int Step = 0;
  /// The `Time` of the last event.
  int LastTime = 0;
  /// Lets a test act during each event.
  std::function<void(EventId, Entity&)> OnSent;

 private:
  std::string log_;
  EventObservers events_;
};

class Interactables : public testing::Test {
 protected:
  Interactables() {
    TestWorld::AddRow("door", {{Columns::ActivationTime, 1000},
                               {Columns::CompletionTime, 3000},
                               {Columns::CooldownTime, 5000},
                               {Columns::ResetFailure, true}});
  }
  void Send(EventId id, std::string_view interaction_id = "door") {
    SendSimEvent(id, InteractionEventInfo(&entity_, interaction_id));
  }
  void EnterAndStart() {
    Send(EventId::InteractableZoneEntered);
    component_.StartInteraction();
  }
  void Step(int steps) {
    for (int i = 0; i < steps; i++) {
      // Counted before the world steps, so that events of the first step read "@1".
      log_.Step++;
      world_.Step();
    }
  }
  void FireWeapon() { SendSimEvent(EventId::WeaponShotFired, entity_); }

  // Must stay ahead of the next two members: the character is created in it, and members are built
  // in the order of declaration.
  TestWorld world_;
  Entity& entity_ = world_.AddCharacter({});
  InteractableSimComponent& component_ = *entity_.Get<InteractableSimComponent>();
  InteractionLog log_;
};

TEST_F(Interactables, ActivateThenCompleteThenCoolDownAtTheirTimes) {
  // Adds a column to the fixture's row; the other times stay, as the expected steps 20 and 60
  // show.
  TestWorld::AddRow("door", {{Columns::NotificationTimes, std::vector<int32_t>{2000}}});
  component_.StartInteraction();
  EXPECT_EQ(component_.GetVersion(), 0) << "there is nothing to start";
  EnterAndStart();
  Step(60);
  EXPECT_EQ(log_.Take(), "ActivationCompleted@20 TimeIntervalCompleted@40 TimerCompleted@60 ");
  // The cooldown starts at step 60 and lasts 100 steps: at 159 a start is still refused, at 160 it
  // works.
  Step(99);
  component_.StartInteraction();
  EXPECT_EQ(component_.GetVersion(), 1);
  Step(1);
  component_.StartInteraction();
  EXPECT_EQ(component_.GetVersion(), 2);
}

TEST_F(Interactables, TheContentDefinesTheEffectOfAnInterruption) {
  struct Case {
    const char* ResetBehavior;
    const char* Told;
    /// All later events. `StartInteraction` is called again a second after the interruption.
    const char* ToldLater;
  };
  // The shot falls at step 30, after 1500 of 3000 ms, and the restart at step 50. "Reset" needs
  // all 60 steps again and ends at 110. "Pause" needs the remaining 30 and ends at 80. "Decay"
  // loses its progress in 15 steps, before the restart, and so equals "Reset". "Continue" ends at
  // 60 as if there had been no shot; the start at 50 changes nothing.
  for (const Case& test : {
           Case{"Reset", "Reset@30 TimerCancelled@30 ",
                "ActivationCompleted@70 TimeIntervalCompleted@70 TimeIntervalCompleted@90 "
                "TimerCompleted@110 "},
           Case{"Pause", "Reset@30 TimerCancelled@30 ",
                "ActivationCompleted@70 TimeIntervalCompleted@70 TimerCompleted@80 "},
           // The progress of 1.5 seconds is lost within 0.75 seconds.
           Case{"Decay", "Reset@30 TimerCancelled@30 ",
                "ActivationCompleted@70 TimeIntervalCompleted@70 TimeIntervalCompleted@90 "
                "TimerCompleted@110 "},
           Case{"Continue", "Reset@30 ", "TimeIntervalCompleted@40 TimerCompleted@60 "},
           Case{"", "Reset@30 TimerCancelled@30 ", "TimeIntervalCompleted@40 TimerCompleted@60 "},
       }) {
    SCOPED_TRACE(test.ResetBehavior);
    TestWorld::AddRow("door", {{Columns::ResetBehavior, test.ResetBehavior},
                               {Columns::NotificationTimes, std::vector<int32_t>{1000, 2000}}});
    Entity& other = world_.AddCharacter({});
    auto& component = *other.Get<InteractableSimComponent>();
    component.EnterZone("door");
    component.StartInteraction();
    // Restarts the count, so that the expected steps have the same base in each case.
    log_.Step = 0;
    Step(30);
    log_.Take();
    SendSimEvent(EventId::WeaponShotFired, other);
    EXPECT_EQ(log_.Take(), test.Told);
    Step(20);
    component.StartInteraction();
    Step(70);
    EXPECT_EQ(log_.Take(), test.ToldLater);
    world_.Destroy(other);
  }
}

TEST_F(Interactables, ARequiredTagAlsoShortensTheInteraction) {
  TestWorld::AddRow("door", {{Columns::Tags, std::vector<std::string>{"strong"}},
                             {Columns::IsTagRequired, true},
                             {Columns::TagTimeModifier, 2.0F},
                             {Columns::NotificationTimes, std::vector<int32_t>{2000}}});
  // Without the tag the start is refused, but the zone is entered, so `SyncWith` has an id to pass
  // on.
  EnterAndStart();
  EXPECT_EQ(component_.GetVersion(), 0);
  Entity& strong = world_.AddCharacter({});
  strong.Attach<TagSimComponent>().AddTag("strong");
  auto& component = *strong.Get<InteractableSimComponent>();
  component.SyncWith(component_);
  component.StartInteraction();
  // The modifier divides the times by 2: completion drops from 3000 to 1500, activation falls at
  // step 10 rather than 20, and the notification for 2000 comes at 1000, in step 20.
  EXPECT_EQ(component.GetCurrent()->GetCompletionTime(), 1500);
  Step(20);
  EXPECT_EQ(log_.Take(), "ActivationCompleted@10 TimeIntervalCompleted@20 ");
  EXPECT_EQ(log_.LastTime, 1000);
  Step(10);
  EXPECT_EQ(log_.Take(), "TimerCompleted@30 ");
}

TEST_F(Interactables, SendEventsWhenThePlayerEntersAndLeavesTheirZone) {
  EventLog entered(EventId::InteractableValidZoneEntered);
  EventLog exited(EventId::InteractableValidZoneExited);
  Send(EventId::InteractableZoneEntered);
  EXPECT_EQ(entered.GetCount(), 0);
  GameService::GetView().LocalPlayerCharacter = &entity_;
  Send(EventId::InteractableZoneEntered);
  Send(EventId::InteractableZoneExited, "window");
  EXPECT_EQ(component_.GetCurrent()->GetId(), "door");
  Send(EventId::InteractableZoneExited);
  EXPECT_EQ(component_.GetCurrent(), nullptr);
  EXPECT_EQ(entered.GetCount(), 1);
  EXPECT_EQ(exited.GetCount(), 1);
}

TEST_F(Interactables, ADestroyedUserDoesNotAffectTheNext) {
  for (const EventId last : {EventId::InteractionActivationCompleted,
                             EventId::InteractionTimerCompleted, EventId::InteractionReset}) {
    SCOPED_TRACE(EnumTable<EventId>::GetName(last));
    EnterAndStart();
    // The activation case replaces the character three times, at steps 20, 40 and 60, as each new
    // one needs 20 steps to activate.
    log_.OnSent = [&](EventId id, Entity& entity) {
      if (id != last) return;
      world_.Destroy(entity);
      // The next character reuses the `Entity`, and starts an interaction too.
      world_.AddCharacter({});
      EnterAndStart();
    };
    if (last == EventId::InteractionReset) {
      FireWeapon();
    } else {
      Step(60);
    }
    log_.OnSent = {};
    // The new character has started once; a higher count would come from its predecessor.
    EXPECT_EQ(component_.GetVersion(), 1);
    EXPECT_TRUE(component_.GetCurrent()->IsActive());
    world_.Destroy(entity_);
    world_.AddCharacter({});
  }
}

TEST_F(Interactables, SendANotificationAtTimeZeroOnlyOnce) {
  TestWorld::AddRow("door", {{Columns::NotificationTimes, std::vector<int32_t>{0, 100}}});
  EnterAndStart();
  // Time 0 is told in step 1 and 100 in step 2; the three further steps would reveal a repetition.
  Step(5);
  EXPECT_EQ(log_.Take(), "TimeIntervalCompleted@1 TimeIntervalCompleted@2 ");
}

}  // namespace
}  // namespace Vantor
