/*
 * Records what the steps' callbacks report, with time passed in by hand, to check their order and
 * their final values.
 */
#include "screens/base/ui_sequence.h"

#include <gtest/gtest.h>

namespace Vantor {
namespace {

TEST(UiSequence, PlaysStepsInTurnButStepsOfAGroupInParallel) {
  std::vector<float> values;
  const auto note = [&](float value) { values.push_back(value); };
  UiSequence sequence;
  sequence.Enqueue<UiSequenceTween>(1, note, 10, 20);
  sequence.Enqueue<UiSequenceGroup>(
      std::vector<UiStep>{std::make_shared<UiSequenceTween>(1, note, 0, 2),
                          std::make_shared<UiSequenceTimedCallback>(0.5F, [&] { note(-1); })});
  sequence.SetEndCallback([&] { note(-2); });
  // Updates 1 and 2 give 15 and 20; the third ends the tween, which repeats 20, and starts the
  // group. The fourth gives 1. The fifth goes backwards through the group, so it gives -1 before
  // 2, and the sixth ends the tween with another 2. The end callback's -2 is missing, since only
  // `OnEnd` calls it.
  for (int i = 0; i < 20; i++) sequence.OnUpdate(0.5F);
  EXPECT_TRUE(sequence.IsDone());
  EXPECT_EQ(values, (std::vector<float>{15, 20, 20, 1, -1, 2, 2}));
}

TEST(UiSequence, EndAppliesTheFinalStateOfEachStep) {
  std::vector<float> values;
  const auto note = [&](float value) { values.push_back(value); };
  UiSequence sequence;
  sequence.Enqueue<UiSequenceTimedStep>(5);
  sequence.Enqueue<UiSequenceTween>(1, note, 10, 20);
  sequence.Enqueue<UiSequenceTimedCallback>(1, [&] { note(-1); });
  sequence.SetEndCallback([&] { note(-2); });
  sequence.SetEndCallback({});
  sequence.End();
  // Finds no steps and no callback left, so nothing is recorded twice.
  sequence.End();
  EXPECT_EQ(values, (std::vector<float>{20, -1, -2}));
}

TEST(UiSequence, AStepMayReplaceTheRemainingSteps) {
  std::string heard;
  UiSequence sequence;
  sequence.Enqueue<UiSequenceTimedCallback>(0, [&] {
    sequence.Clear();
    sequence.Enqueue<UiSequenceTimedCallback>(1, [&] { heard += "new "; });
  });
  sequence.Enqueue<UiSequenceTimedCallback>(0, [&] { heard += "old "; });
  for (int i = 0; i < 5; i++) sequence.OnUpdate(1);
  EXPECT_EQ(heard, "new ");
}

}  // namespace
}  // namespace Vantor
