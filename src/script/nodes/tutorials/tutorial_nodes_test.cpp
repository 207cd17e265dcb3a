/*
 * Checks the tutorial nodes from the point of view of a script. The tests write a small graph as
 * text, fire its inputs by port name, and compare the outputs that fired with what the screens
 * show and which errors were logged. Fire returns the outputs of that one trigger, while TakeFired
 * collects those that come later, such as after a click. Screens need time to appear and to
 * animate, so tests wait for an element or let time pass before they touch or check it.
 */
#include "script/nodes/tutorials/tutorial_nodes.h"

#include <gtest/gtest.h>

#include "camera_input/input_manager.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/tutorial_payloads.h"
#include "platform/input/input.h"
#include "screens/tutorial/tutorial_manager.h"
#include "script/nodes/all_nodes.h"
#include "testing/test_screens.h"
#include "testing/test_script.h"

namespace Vantor {
namespace {

// Declares screens_ first, so the test screens exist before the TutorialManager is created in
// GameService, and are destroyed after the other members.
class TutorialNodes : public testing::Test {
 protected:
  TestScreens screens_;
  TutorialManager& tutorials_ = GameService::Get().TutorialManager.Create();
};

TEST_F(TutorialNodes, PointAtAButtonAndFireWhenItIsPressed) {
  TestScript script(R"(
ask: ShowConfirmationWindowNode
  Title String ID = CONTINUE
  Body String ID = fue_device_hold_left
  Button String ID = OK
speak: ShowDialogWindowNode
  Body String ID = fue_device_hold
  Graphic ID = charRook
screen: GetUIScreenNode
  Screen = GenericDialogScreen
button: GetUIElementNode
  Element ID = TextConfirmButton
  Screen Elements <- screen.Screen Elements
point: MultiHighlightNode
  UI Element <- button.UI Element
  Isolate = true
  Pulse = true
  Bracket = true
  Spotlight = true
  Spotlight Size = small
pressed: OnButtonPressedEventNode
closed: OnScreenClosedEventNode
  Expected Screen ID = ui_dialog
)");
  EXPECT_EQ(script.Fire("ask.Trigger"), "ask.Out");
  EXPECT_EQ(script.Fire("speak.Trigger"), "speak.Out");
  screens_.WaitToSee("ui_fue_text_dialog/BodyLabel");
  screens_.WaitToSee("TextConfirmButton");
  EXPECT_EQ(script.Fire("point.Enable"), "point.Out");
  screens_.WaitToSee("ui_pulse");
  screens_.Click("TextConfirmButton");
  // One click has two effects: the button reports its press, and the confirmation closes its own
  // window. The closer then sends the screen's asset name, which matches the expected "ui_dialog".
  EXPECT_EQ(script.TakeFired(), "pressed.Pressed, closed.Closed");
  EXPECT_FALSE(screens_.Sees("ui_dialog"));

  // The speech box is still open, as no node has hidden it. Cleanup has to close it, and the time
  // that passes afterwards covers its exit animation.
  script->Stop(true);
  script->Cleanup();
  screens_.Pass(1.5);
  EXPECT_FALSE(screens_.Sees("ui_fue_text_dialog"));
  EXPECT_EQ(screens_.GetErrors(), std::vector<std::string>());
}

TEST_F(TutorialNodes, AButtonCanBeOverriddenDisabledAndHidden) {
  TestScript script(R"(
ask: ShowConfirmationWindowNode
  Title String ID = CONTINUE
  Body String ID = fue_device_hold_left
  Button String ID = OK
screen: GetUIScreenNode
  Screen = GenericDialogScreen
button: GetUIElementNode
  Element ID = TextConfirmButton
  Screen Elements <- screen.Screen Elements
visible: GetIsUIElementVisibleNode
  Element <- button.UI Element
take: TutorialOverrideButtonNode
  Button <- button.UI Element
switch: EnableUIElementNode
  UI Element (Optional) <- button.UI Element
hide: HideUIElementNode
  UI Element <- button.UI Element
)");
  script.Fire("ask.Trigger");
  screens_.WaitToSee("TextConfirmButton");
  EXPECT_EQ(script.Fire("take.Override"), "take.Overridden");
  screens_.Click("TextConfirmButton");
  EXPECT_EQ(script.TakeFired(), "take.On Pressed");
  // The override takes the press away from the dialog, which would otherwise have closed.
  EXPECT_TRUE(screens_.Sees("ui_dialog"));
  EXPECT_EQ(script.Fire("take.Restore"), "take.Restored");

  // Ends with true, since the button must work again for the last click of this test.
  for (const bool is_on : {false, true}) {
    script.Set("switch.Enable", is_on);
    EXPECT_EQ(script.Fire("switch.Trigger"), "switch.Out");
    screens_.Step();
    EXPECT_EQ(screens_.CanTouch("TextConfirmButton"), is_on);
  }
  for (const bool is_on : {false, true}) {
    // The function name is case-sensitive: "Show" makes the element visible, while "show" hides
    // it.
    script.Set("hide.Function", TextValue(is_on ? "Show" : "show"));
    EXPECT_EQ(script.Fire("hide.Trigger"), "hide.Out");
    EXPECT_EQ(script.Read("visible.Is Visible"), is_on ? "True" : "False");
  }
  // After "Restore" the click reaches the dialog again: it closes, and "On Pressed" stays silent.
  screens_.Click("TextConfirmButton");
  EXPECT_EQ(script.TakeFired(), "");
  EXPECT_FALSE(screens_.Sees("ui_dialog"));
  EXPECT_EQ(screens_.GetErrors(), std::vector<std::string>());
}

TEST_F(TutorialNodes, ATapContinuesOnlyIfItBeganWhenThePlayerCouldHaveNoticedTheText) {
  TestScript script(R"(
say: ShowDialogWindowNode
  Body String ID = fue_score
  Tap To Continue = true
)");
  const auto press = [&] {
    InputEvents::PressFinger(0, {300, 200});
    screens_.Step();
  };
  const auto lift = [&] {
    InputEvents::LiftFinger(0, {300, 200});
    screens_.Step();
    return script.TakeFired();
  };
  // This finger goes down before the window exists and is lifted 0.2 seconds after the text
  // appears, so the tap doesn't count.
  press();
  script.Fire("say.Trigger");
  screens_.WaitToSee("ui_fue_text_dialog/BodyLabel");
  screens_.Pass(0.2);
  EXPECT_EQ(lift(), "") << "the press was meant for what was there before";
  // Begins about 0.2 seconds after the text appeared and ends about 0.3 seconds later. The start
  // decides, so a late release doesn't help.
  press();
  screens_.Pass(0.3);
  EXPECT_EQ(lift(), "") << "so was the second one of a double click";
  // Begins when the text has been visible for at least 0.5 seconds, and therefore counts.
  press();
  EXPECT_EQ(lift(), "say.User Tapped");
}

TEST_F(TutorialNodes, OnlyTheClientsSimulationChangesTheScreen) {
  constexpr const char* kSpinner = "n: ShowHideSpinnerNode";
  Service::LeaveSim();
  {
    const SimScope server(true);
    // On the server the node only passes the flow on, so "Out" fires although no spinner is shown.
    EXPECT_EQ(TestScript(kSpinner).Fire("n.Show Spinner"), "n.Out");
  }
  Service::EnterSim(false);
  // No hide follows the show above, so the input would still be off if the server had changed it.
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
}

TEST_F(TutorialNodes, ASkippedBriefingCountsAsAClosedScreen) {
  TestScript script(
      "any: OnScreenClosedEventNode\nhud: OnScreenClosedEventNode\n"
      "  Expected Screen ID = ui_hud\n");
  // Sent without a screen name. The node without an expected ID accepts that, the one that waits
  // for "ui_hud" doesn't.
  SendClientEvent(EventId::UIScreenClosedTutorial);
  EXPECT_EQ(script.TakeFired(), "any.Closed");
}

TEST_F(TutorialNodes, TheSpinnerBlocksInputUntilItIsHiddenAsOftenAsShown) {
  TestScript script("n: ShowHideSpinnerNode");
  std::string can_act;
  for (const char* input : {"Show", "Show", "Hide", "Hide"}) {
    EXPECT_EQ(script.Fire(Format("n.{0} Spinner", input)), "n.Out");
    // Records the state after each step: two shows give "--", the first hide still "-", and the
    // second "+".
    can_act += Service::GetUserInput().IsEnabled() ? '+' : '-';
  }
  EXPECT_EQ(can_act, "---+");
}

TEST_F(TutorialNodes, StepsAreReportedForStatistics) {
  std::string marked;
  EventObservers events;
  events.OnClient(EventId::TutorialStepCompleted, [&](const BITutorialLoggingEventInfo& step) {
    marked += Format("{0} {1} {2}", step.EventName, step.StepNumber, step.StepName);
  });
  TestScript script(R"(
n: SendGameEventNode
  EventId = TutorialStepCompleted
  Cookie <- step.Cookie
step: GetBILoggingEventCookie
  Event Name = funnel
  Step Number = 4
  Step Name = duck
)");
  // The query has no trigger of its own: firing "n" reads it through the "Cookie" connection.
  script.Fire("n.Trigger");
  EXPECT_EQ(marked, "funnel 4 duck");
}

TEST_F(TutorialNodes, ACriticalErrorIsReportedAndEndsTheFlow) {
  TestScript script(
      "n: ReportTutorialCriticalErrorNode\n Error Message = {0} lamps are out\n Object 1 = 3");
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_TRUE(tutorials_.IsCriticalFailure());
  // The node logs its own message before it reports the broken tutorial, so the message comes
  // first.
  EXPECT_EQ(screens_.GetErrors().front(), "3 lamps are out");
}

TEST_F(TutorialNodes, AMasterScriptThatFailsOnTheTitleScreenIsReported) {
  // `LoadHomeScreenTutorialNode` fails, since there is no `StateTransitioner`.
  TestScript::Provide(TutorialManager::MASTER_SCRIPT_ID,
                      "begin: OnAwakeEventNode\n  Awake -> home.Trigger\n"
                      "home: LoadHomeScreenTutorialNode\n");
  // Counted rather than flagged, so that a second call fails the test as well as a missing one.
  int ends = 0;
  tutorials_.LoadMasterScript([] { return false; }, [&] { ends++; });
  screens_.Pass(12);
  EXPECT_EQ(ends, 1);
}

TEST_F(TutorialNodes, AnUnknownScreenIsReported) {
  // The name is misspelled on purpose. Reading the output is enough to cause the error.
  TestScript("screen: GetUIScreenNode\n  Screen = ShopScren\n").Read("screen.Screen Elements");
  EXPECT_EQ(screens_.GetErrors(),
            std::vector<std::string>{"[GetUIScreenNode] No Type found for screen ShopScren"});
}

TEST_F(TutorialNodes, ABrokenTutorialShowsOneMessageThatReloadsTheGame) {
  TestScript script(R"(
screen: GetUIScreenNode
  Screen = ShopScreen
button: GetUIElementNode
  Element ID = btn_buy
  Screen Elements <- screen.Screen Elements
)");
  int reloads = 0;
  EventObservers events;
  events.OnClient(EventId::AlertReloadButtonClicked, [&] { reloads++; });
  // ShopScreen is a valid name, but the test never opens that screen, so the button can't be found
  // and the tutorial counts as broken.
  script.Read("button.UI Element");
  EXPECT_TRUE(tutorials_.IsCriticalFailure());
  // No script recovers from the failure, so the message only comes after 10 seconds.
  screens_.Pass(11);
  screens_.Click("ui_dialog_small/OK");
  EXPECT_EQ(reloads, 1);
  EXPECT_EQ(screens_.GetErrors().size(), 2U);
}

}  // namespace
}  // namespace Vantor
