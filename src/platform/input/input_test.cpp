/*
 * Tests the path from reported events to what `Input` shows: the tests report events, step a
 * `TestApplication` and compare the getters frame by frame. Only the test of keyboard layouts
 * needs no frames, since it calls `KeyCode::FromLayout` directly.
 */
#include "platform/input/input.h"

#include <gtest/gtest.h>

#include "testing/test_application.h"

namespace Pellix {
namespace {

using Phases = std::vector<TouchPhase>;

/// Steps frames until no finger is left, and returns the phases of `finger`.
Phases Watch(TestApplication& application, int finger) {
  // Steps before it first checks the count, since reported events don't show until a frame begins.
  Phases phases;
  do {
    application.Step();
    for (int i = 0; i < Input::GetTouchCount(); i++) {
      if (Input::GetTouch(i).FingerId == finger) phases.push_back(Input::GetTouch(i).Phase);
    }
  } while (Input::GetTouchCount() > 0);
  return phases;
}

TEST(Input, ReportsTouchPhasesInSeparateFrames) {
  using enum TouchPhase;
  struct Case {
    const char* Name;
    std::function<void()> Act;
    Phases Seen;
  };
  const auto press = [] { InputEvents::PressFinger(1, {10, 20}); };
  const auto move = [](float x) { InputEvents::MoveFinger(1, {x, 20}); };
  const auto lift = [] { InputEvents::LiftFinger(1, {40, 20}); };
  for (const Case& c : {
           // All events of a case are reported before the first step, so the phases seen come from
           // the queue alone.
           Case{"a quick tap", [&] { press(), lift(); }, {Began, Ended}},
           Case{"a swipe", [&] { press(), move(20), move(30), lift(); }, {Began, Ended}},
           Case{
               "two taps", [&] { press(), lift(), press(), lift(); }, {Began, Ended, Began, Ended}},
           Case{"a lost window",
                [&] { press(), InputEvents::ReleaseAll(), lift(); },
                {Began, Canceled}},
           Case{"a finger that is not down", [&] { move(20), lift(); }, {}},
       }) {
    SCOPED_TRACE(c.Name);
    TestApplication application;
    c.Act();
    EXPECT_EQ(Watch(application, 1), c.Seen);
  }
}

TEST(Input, UpdatesTouchesOnlyBetweenFramesAndMergesTheirMoves) {
  TestApplication application;
  InputEvents::PressFinger(2, {10, 20});
  EXPECT_EQ(Input::GetTouchCount(), 0) << "shows from the next frame on";
  application.Step();
  InputEvents::MoveFinger(2, {11, 20});
  InputEvents::MoveFinger(2, {15, 25});
  // Both moves still wait, so the position is that of the press.
  EXPECT_EQ(Input::GetTouch(0).Position, (Vector2{10, 20}));
  application.Step();
  EXPECT_EQ(Input::GetTouch(0).Phase, TouchPhase::Moved);
  // The two moves became one: (11, 20) is never shown.
  EXPECT_EQ(Input::GetTouch(0).Position, (Vector2{15, 25}));
  application.Step();
  EXPECT_EQ(Input::GetTouch(0).Phase, TouchPhase::Stationary) << "a resting finger stays";
  // Finger 2 is the only touch and has index 0; the index isn't the finger's number.
  EXPECT_THROW(Input::GetTouch(1), std::out_of_range);
}

TEST(Input, TheLeftMouseButtonActsAsATouch) {
  TestApplication application;
  InputEvents::MoveMouse({5, 6});
  InputEvents::TurnWheel(-2);
  application.Step();
  EXPECT_EQ(Input::GetTouchCount(), 0) << "a mouse that hovers touches nothing";
  EXPECT_EQ(Input::GetMousePosition(), (Vector2{5, 6}));
  // Two notches downwards at 0.1 each.
  EXPECT_FLOAT_EQ(Input::GetScrollDelta(), -0.2F);
  InputEvents::SetMouseButton(0, true);
  application.Step();
  ASSERT_EQ(Input::GetTouchCount(), 1);
  EXPECT_EQ(Input::GetTouch(0).FingerId, 0);
  EXPECT_EQ(Input::GetTouch(0).Position, (Vector2{5, 6}));
  EXPECT_TRUE(Input::GetMouseButton(0));
  // The notches were used up by the frame before.
  EXPECT_EQ(Input::GetScrollDelta(), 0);
}

TEST(Input, FindsLatinLetterKeysOnEveryKeyboardLayout) {
  // 0x444 lies above `DELETE` (127) and below `BEYOND_CHARACTERS`, so the Latin letter at the
  // key's position replaces it.
  EXPECT_EQ(KeyCode::FromLayout(0x444, 'a'), 'a') << "Russian";
  EXPECT_EQ(KeyCode::FromLayout(0x3B1, 'a'), 'a') << "Greek";
  // 'a' is within the first 127 characters, so the layout counts and not the position.
  EXPECT_EQ(KeyCode::FromLayout('a', 'q'), 'a') << "French";
  // There is no Latin letter to replace this one, so it keeps its own number.
  EXPECT_EQ(KeyCode::FromLayout(0xF6, 0), 0xF6) << "German, where others have a semicolon";
  EXPECT_EQ(KeyCode::FromLayout(KeyCode::LEFT, 0), KeyCode::LEFT);
}

TEST(Input, ReportsEvenTheShortestKeyPress) {
  TestApplication application;
  InputEvents::SetKey(KeyCode::ESCAPE, true);
  // A repeat: the key already counts as down, so just one press and one release wait.
  InputEvents::SetKey(KeyCode::ESCAPE, true);
  InputEvents::SetKey(KeyCode::ESCAPE, false);
  application.Step();
  // The first frame shows the press alone, though the release was reported before it.
  EXPECT_TRUE(Input::GetKeyDown(KeyCode::ESCAPE) && Input::GetKey(KeyCode::ESCAPE) &&
              !Input::GetKeyUp(KeyCode::ESCAPE));
  application.Step();
  EXPECT_TRUE(!Input::GetKeyDown(KeyCode::ESCAPE) && !Input::GetKey(KeyCode::ESCAPE) &&
              Input::GetKeyUp(KeyCode::ESCAPE));
  application.Step();
  // Nothing waits any more, so the release shows for a single frame.
  EXPECT_FALSE(Input::GetKeyUp(KeyCode::ESCAPE));
}

}  // namespace
}  // namespace Pellix
