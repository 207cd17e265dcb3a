/*
 * Follows the state machine through a log string that the states and an event observer share, so
 * the order of exits, entries and events shows in a single text. It covers a first change without
 * a previous state, and a change made while another is still running.
 */
#include "core/states/state_machine.h"

#include <gtest/gtest.h>

#include "core/collections/tuples.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "testing/test_framework.h"

namespace Pellix {
namespace {

struct State : IState {
  explicit State(std::string* log) : Log(log) {}
  void OnEnter() override {
    *Log += "enter ";
    // Lets a test act in the middle of a change, before `SetState` has returned.
    if (Entered) Entered();
  }
  void NotifyWhenReady(std::function<void()> on_ready) override { on_ready(); }
  void OnExit(IState*) override { *Log += "exit "; }
  std::string* Log;
  std::function<void()> Entered;
};
struct Home : State {
  using State::State;
};
struct Battle : State {
  using State::State;
};

struct ChangeObserver : IEventObserver {
  explicit ChangeObserver(std::string* log) : Log(log) {}
  EatResponse OnEvent(int, Object* cookie) override {
    // The cookie is null if there was no previous state. The cast then gives null too, and `none`
    // is logged.
    const auto* previous = dynamic_cast<Boxed<const Type*>*>(cookie);
    *Log += "after " + (previous ? std::string(previous->Value->GetShortName()) : "none") + " ";
    return EatResponse::NotEaten;
  }
  std::string* Log;
};

TEST(StateMachine, SendsAnEventForEveryStateChange) {
  std::string log;
  TestFramework framework;
  ChangeObserver observer(&log);
  Service::GetClientEventManager().RegisterObserver(&observer, 15);
  StateMachine machine(15);
  machine.SetState(std::make_shared<Home>(&log));
  EXPECT_EQ(log, "enter after none ");

  log.clear();
  // The state is replaced during its `OnEnter`, so it must exist until that returns.
  const auto battle = std::make_shared<Battle>(&log);
  battle->Entered = [&] { machine.SetState(std::make_shared<Home>(&log)); };
  machine.SetState(battle);
  // The inner change completes first and sends its event. The outer one then reads the previous
  // type that the inner one has stored, so both events name `Battle`, not `Home`.
  EXPECT_EQ(log, "exit enter exit enter after Battle after Battle ");
  EXPECT_NE(dynamic_cast<Home*>(machine.GetCurrentState()), nullptr);
  EXPECT_EQ(framework.GetErrors(),
            std::vector<std::string>{"Should not set state while changing state Battle"});
}

}  // namespace
}  // namespace Pellix
