/*
 * Checks the calling order, the eating of events, nested sending and the argument errors of
 * `EventManager`. The listeners append their names to a shared log, so one string shows who was
 * called and in what order.
 */
#include "core/events/event_manager.h"

#include <gtest/gtest.h>

#include "core/collections/tuples.h"
#include "testing/error_of.h"

namespace Pellix {
namespace {

// Logs its name, then the number if the payload is a `Boxed<int>`, and only then runs `Action`;
// whatever a nested send logs therefore follows the listener's own entry.
struct Listener : IEventObserver {
  Listener(std::string* log, char name) : Log(log), Name(name) {}
  EatResponse OnEvent(int id, Object* cookie) override {
    *Log += Name;
    if (const auto* boxed = dynamic_cast<Boxed<int>*>(cookie)) *Log += std::to_string(boxed->Value);
    if (Action) Action(id);
    return Response;
  }
  std::string* Log;
  char Name;
  EatResponse Response = EatResponse::NotEaten;
  std::function<void(int id)> Action;
};

TEST(EventManager, CallsObserversByPriorityUntilOneConsumesTheEvent) {
  std::string log;
  Listener a(&log, 'a');
  Listener b(&log, 'b');
  Listener c(&log, 'c');
  EventManager events;
  events.Initialize(10);
  events.RegisterObserver(&a, 5);
  events.RegisterObserver(&b, 5, EventPriority::BeforeDefault);
  events.RegisterObserver(&c, 5);
  // `c` is already registered for 5, so this neither adds it again nor raises its priority: it
  // stays last in the log.
  events.RegisterObserver(&c, 5, EventPriority::BeforeDefault);
  Boxed<int> payload(7);
  events.SendEvent(5, &payload);
  EXPECT_EQ(log, "b7a7c7");
  // `b` comes before `a` and is still called, but `c` no longer is. Without a payload no digits
  // are logged.
  a.Response = EatResponse::Eaten;
  log.clear();
  events.SendEvent(5);
  EXPECT_EQ(log, "ba");
}

TEST(EventManager, ReachesAllObserversEvenIfOneSendsTheEventAgain) {
  std::string log;
  Listener a(&log, 'a');
  Listener b(&log, 'b');
  EventManager events;
  events.Initialize(2);
  events.RegisterObserver(&a, 1);
  events.RegisterObserver(&b, 1);
  bool is_first = true;
  // `exchange` gives true only once, so the nested event doesn't send a further one.
  a.Action = [&](int id) {
    if (std::exchange(is_first, false)) events.SendEvent(id);
  };
  events.SendEvent(1);
  // The outer event logs "a", the nested one "ab", and then the outer one goes on with "b".
  EXPECT_EQ(log, "aabb");
}

TEST(EventManager, RejectsInvalidEventIds) {
  std::string log;
  Listener a(&log, 'a');
  EventManager events;
  // Before `Initialize` the count is 0, so even id 0 is out of range.
  EXPECT_EQ(ErrorOf([&] { events.SendEvent(0); }), "Invalid event id to send: 0/0");
  events.Initialize(444);
  events.Initialize(444);
  EXPECT_EQ(ErrorOf([&] { events.Initialize(500); }),
            "EventManager already initialized with count 444 != 500");
  EXPECT_EQ(ErrorOf([&] { events.SendEvent(444); }), "Invalid event id to send: 444/444");
  EXPECT_EQ(ErrorOf([&] { events.RegisterObserver(&a, -1); }),
            "Invalid event id to register: -1/444");
  EXPECT_EQ(ErrorOf([&] { events.UnregisterObserver(&a, 999); }),
            "Invalid event id to unregister: 999/444");
  // Id 3 is valid here, so only the null observer can cause the error.
  EXPECT_EQ(ErrorOf([&] { events.RegisterObserver(nullptr, 3); }),
            "Cannot register a null event: 3");
}

}  // namespace
}  // namespace Pellix
