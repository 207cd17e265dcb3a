/*
 * Tests how the queue shares turns between addresses and players, how it drops work whose
 * subscription has ended, and that a new address goes ahead of busy ones. Promises hold a step in
 * place while a test arranges or examines the queue.
 */
#include "services/command_server/work_queue.h"

#include <gtest/gtest.h>

#include <ctime>
#include <future>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {
namespace {

TEST(WorkQueue, AlternatesBetweenClientAddressesAndBetweenPlayersOfOneAddress) {
  WorkQueue queue;
  std::promise<void> begin;
  std::promise<void> end;
  // Occupies the queue's thread until all four players have work waiting. Otherwise the first ones
  // could take turns before the others are added.
  queue.Add({}, [&] {
    begin.get_future().wait();
    return true;
  });
  std::string turns;
  for (const char* name : {"a1", "a2", "a3", "b1"}) {
    queue.Add({std::string(name, 1), name}, [&, name, steps = 0]() mutable {
      turns += std::string(name) + " ";
      // Four players with two steps each make 8 turns, and each adds 3 characters, such as "a1 ".
      if (turns.size() == 8 * 3) end.set_value();
      return ++steps == 2;
    });
  }
  begin.set_value();
  end.get_future().wait();
  EXPECT_EQ(turns, "a1 b1 a2 b1 a3 a1 a2 a3 ");
}

TEST(WorkQueue, TheEndOfASubscriptionRemovesItsWork) {
  WorkQueue queue;
  const auto memory = std::make_shared<int>();
  std::promise<void> is_running;
  std::promise<void> go_on;
  std::promise<void> end;
  std::vector<Pellix::Subscription> requests;
  requests.push_back(queue.Begin({"a"}, [&, memory, step = 0]() mutable {
    // `Begin` runs the first step on this thread.
    if (++step == 2) {
      is_running.set_value();
      go_on.get_future().wait();
    }
    EXPECT_LE(step, 2);
    return step > 2;
  }));
  is_running.get_future().wait();
  // The second step still runs, so the queue isn't idle and `Begin` only adds these.
  for (const WorkQueue::Owner& owner : {WorkQueue::Owner{"a"}, {"a"}, {"a", "player"}, {"b"}}) {
    requests.push_back(queue.Begin(owner, [memory] {
      ADD_FAILURE();
      return true;
    }));
  }
  queue.Add({"a"}, [&] {
    end.set_value();
    return true;
  });
  requests.clear();
  // The two owners are the variable above and the capture of the running step.
  EXPECT_EQ(memory.use_count(), 2) << "only the running step still needs it";
  go_on.set_value();
  end.get_future().wait();
}

TEST(WorkQueue, LongWorkForManyAddressesDoesNotDelayANewAddress) {
  constexpr int kAddresses = 40;
  WorkQueue queue;
  std::promise<int> steps_meanwhile;
  int steps = 0;
  for (int i = 0; i < kAddresses; i++) {
    queue.Add({std::to_string(i)}, [&] {
      // Uses 5 ms of CPU time per step.
      const std::clock_t begin = std::clock();
      while (std::clock() - begin < CLOCKS_PER_SEC / 200) {
      }
      if (++steps == kAddresses) {
        queue.Add({"50"}, [&] {
          steps_meanwhile.set_value(steps - kAddresses);
          return true;
        });
      }
      return false;
    });
  }
  EXPECT_EQ(steps_meanwhile.get_future().get(), 0);
}

}  // namespace
}  // namespace Vantor
