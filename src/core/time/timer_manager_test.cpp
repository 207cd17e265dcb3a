/*
 * Checks the order, repetition and removal of timers, mostly through a simulation timer manager
 * that is advanced by hand. Each timer appends its letter to a log when it fires, so an expected
 * string states both which timers fired and in what order. Time adds up over the advances of a
 * test, and delays count from the time at which a timer is created.
 */
#include "core/time/timer_manager.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "platform/system/exception.h"

namespace Pellix {
namespace {

/// A manager, and a log of the timers that fire, each by its letter.
struct Timers {
  SimTimerManager Manager;
  std::string Fired;

  uint32_t Start(char name, uint32_t delay, bool repeat = false,
                 const std::function<void()>& action = {}) {
    // The callback captures `this`, so a `Timers` object must stay where it is while its timers
    // exist. The letter is logged before the action runs, even if that throws.
    return Manager.CreateSimTimer(delay, repeat, [this, name, action](uint32_t) {
      Fired += name;
      if (action) action();
    });
  }
  std::string Advance(uint32_t dt) {
    // Cleared first, so the result holds only the timers of this advance.
    Fired.clear();
    Manager.OnSimTime(dt);
    return Fired;
  }
};

TEST(TimerManager, FiresInOrderOfTimeThenOfCreation) {
  Timers timers;
  timers.Start('b', 20);
  timers.Start('a', 10);
  timers.Start('c', 20);
  timers.Start('z', 0);
  // A delay of 0 counts as 1, so `z` is not due before the clock reads 1.
  EXPECT_EQ(timers.Advance(0), "");
  EXPECT_EQ(timers.Advance(1), "z");
  EXPECT_EQ(timers.Advance(100), "abc");
  EXPECT_EQ(timers.Advance(100), "");
}

TEST(TimerManager, CatchesUpOnMissedPeriods) {
  Timers timers;
  timers.Start('r', 100, true);
  timers.Start('o', 150);
  // `r` is due at 100, 200 and 300 and makes up all three before `o`, due at 150, gets its turn.
  EXPECT_EQ(timers.Advance(350), "rrro") << "missed periods come in a row";
  timers.Start('o', 50);
  // Both are due at 400, but `r` was queued for it during the last advance.
  EXPECT_EQ(timers.Advance(50), "ro") << "the repeating one took its place first";
}

TEST(TimerManager, CallbacksMayCreateAndKillTimers) {
  Timers timers;
  uint32_t victim = 0;
  uint32_t self = 0;
  timers.Start('k', 10, false, [&] {
    timers.Manager.EnsureSimTimerKilled(victim);
    timers.Start('n', 0);
  });
  victim = timers.Start('v', 10);
  // `self` is captured by reference because the id is known only after `Start` returns. Without
  // the kill, `s` would fire ten times in 100 ms.
  self = timers.Start('s', 10, true, [&] { timers.Manager.KillSimTimer(self); });
  EXPECT_EQ(timers.Advance(100), "ks") << "a new timer waits for the next advance";
  EXPECT_EQ(victim, TimerId::INVALID);
  // `n` was created when the clock already read 100, so it is due at 101.
  EXPECT_EQ(timers.Advance(1), "n");

  const uint32_t early = timers.Start('e', 1000);
  timers.Fired.clear();
  timers.Manager.TriggerKillSimTimer(early);
  timers.Manager.TriggerKillSimTimer(early);
  EXPECT_EQ(timers.Fired, "e");
  EXPECT_EQ(timers.Advance(2000), "");
}

TEST(TimerManager, KeepsATimerWhoseCallbackThrows) {
  Timers timers;
  bool is_broken = true;
  timers.Start('t', 10, false, [&] {
    if (is_broken) throw Exception("broken");
  });
  EXPECT_THROW(timers.Advance(10), Exception);
  is_broken = false;
  // The timer is still due, so it fires again without any further time.
  EXPECT_EQ(timers.Advance(0), "t");
}

TEST(TimerManager, RefsToTheManagerAreNullWhileItsCallbacksAreDestroyed) {
  std::optional<SimTimerManager> manager(std::in_place);
  bool is_gone = false;
  // A shared pointer to null still runs its deleter. The last owner is the callback, so the
  // deleter runs while the manager destroys its timers, and records whether the reference is null
  // by then.
  std::shared_ptr<void> owned(nullptr, [&, seen = Ref(&*manager)](void*) { is_gone = !seen; });
  manager->CreateSimTimer(1, false, [owned = std::move(owned)](uint32_t) {});
  manager.reset();
  EXPECT_TRUE(is_gone);
}

TEST(TimerManager, LongestTimersKeepRepeatingForMonths) {
  Timers timers;
  int fired = 0;
  timers.Manager.CreateSimTimer(TimerManager::MAX_DELAY, true, [&](uint32_t) { fired++; });
  // 100 days are 8.64 billion ms, about twice what 32 bits hold. A timer of five days fires 20
  // times in them.
  for (int day = 0; day < 100; day++) timers.Manager.OnSimTime(86'400'000);
  EXPECT_EQ(fired, 20);
}

TEST(TimerManager, RefusesInvalidDelays) {
  ViewTimerManager timers;
  const auto nothing = [](uint32_t) {};
  // Passes the conversion to milliseconds but exceeds `MAX_DELAY`. The next two fail in the
  // conversion itself.
  EXPECT_THROW(timers.CreateViewTimer(432000.1F, false, nothing), ArgumentException);
  EXPECT_THROW(timers.CreateViewTimer(-1, false, nothing), ArgumentException);
  EXPECT_THROW(timers.CreateViewTimer(1e9F, false, nothing), ArgumentException);
  EXPECT_THROW(timers.CreateViewTimer(1, false, nullptr), ArgumentException);
  EXPECT_EQ(timers.CreateViewTimer(1, false, nothing), 1U) << "refusals use no ids";
  uint32_t last = 0xFFFFFFFF;
  EXPECT_THROW(TimerId::GetNext(last), InvalidOperationException);
}

}  // namespace
}  // namespace Pellix
