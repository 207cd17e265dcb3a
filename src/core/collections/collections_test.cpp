/*
 * Exercises the collections through their public methods, mostly with small fixed cases whose
 * results can be traced by hand. The observer list tests change a list while it is dispatching and
 * compare the string of names that were called. The priority queue test instead runs random
 * operations beside a plain vector that mirrors the queue's contents. The pool tests follow
 * objects through being handed out, returned and cleared, and tell failed returns apart by their
 * messages.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <random>

#include "core/collections/bit_flags.h"
#include "core/collections/equatable_item_queue.h"
#include "core/collections/observer_list.h"
#include "core/collections/pool.h"
#include "core/collections/priority_list.h"
#include "core/collections/priority_queue.h"
#include "core/collections/ref_count.h"
#include "core/collections/tuples.h"
#include "testing/error_of.h"

namespace Pellix {
namespace {

struct Listener {
  char Name;
};

/// Calls the listeners a, b and c, and applies `change` while `at` is called. Returns the names of
/// those called.
std::string DispatchWith(char at,
                         const std::function<void(ObserverList<Listener>&, Listener*)>& change) {
  // The fourth listener starts outside the list, so that `change` can add it during the pass.
  Listener listeners[] = {{'a'}, {'b'}, {'c'}, {'d'}};
  ObserverList<Listener> list;
  for (int i = 0; i < 3; i++) list.Add(&listeners[i]);
  std::string called;
  list.Dispatch([&](Listener& listener) {
    // The name is recorded before the change, so a listener that throws or removes itself still
    // shows up in the result.
    called += listener.Name;
    if (listener.Name == at) change(list, listeners);
  });
  return called;
}

// Each case makes one change from inside a call. Where entries at or before the cursor move, the
// cursor must move along: when a removes itself at index 0, the cursor drops to -1 and the next
// step lands on b, now at 0. An insertion at index 0 during b shifts the cursor from 1 to 2, so c
// follows and b isn't called twice.
TEST(ObserverList, CallsEachObserverOnceEvenIfTheListChanges) {
  using List = ObserverList<Listener>;
  const struct {
    const char* name;
    char at;
    std::function<void(List&, Listener*)> change;
    const char* called;
  } cases[] = {
      {"nothing", 'a', [](List&, Listener*) {}, "abc"},
      {"removes itself", 'a', [](List& l, Listener* o) { l.Remove(&o[0]); }, "abc"},
      {"removes an earlier one", 'b', [](List& l, Listener* o) { l.Remove(&o[0]); }, "abc"},
      {"removes a later one", 'a', [](List& l, Listener* o) { l.Remove(&o[2]); }, "ab"},
      {"adds one", 'a', [](List& l, Listener* o) { l.Add(&o[3]); }, "abc"},
      {"adds one at the front", 'b', [](List& l, Listener* o) { l.Add(&o[3], 1); }, "abc"},
      {"adds and removes one", 'a',
       [](List& l, Listener* o) {
         // The new entry gets index 3, which is past the pass's count of 3, so neither the
         // insertion nor the removal may alter that count.
         l.Add(&o[3]);
         l.Remove(&o[3]);
       },
       "abc"},
      {"throws", 'a', [](List&, Listener*) { throw Exception("broken"); }, "abc"},
      {"clears", 'b', [](List& l, Listener*) { l.Clear(); }, "ab"},
  };
  for (const auto& c : cases) EXPECT_EQ(DispatchWith(c.at, c.change), c.called) << c.name;
}

// Both running passes must learn of a removal. When the inner pass removes a, both cursors go from
// 0 to -1 and both counts from 3 to 2, so the inner pass goes on with B and C, and the outer one
// later with b and c. The dispatch at the end shows that the list still works once both passes are
// over.
TEST(ObserverList, AnObserverMayStartANestedDispatch) {
  Listener listeners[] = {{'a'}, {'b'}, {'c'}};
  ObserverList<Listener> list;
  for (Listener& listener : listeners) list.Add(&listener);
  std::string called;
  list.Dispatch([&](Listener& outer) {
    called += outer.Name;
    if (outer.Name != 'a') return;
    list.Dispatch([&](Listener& inner) {
      called += static_cast<char>(std::toupper(inner.Name));
      if (inner.Name == 'a') list.Remove(&listeners[0]);
    });
  });
  EXPECT_EQ(called, "aABCbc");
  list.Remove(&listeners[1]);
  called.clear();
  list.Dispatch([&](Listener& listener) { called += listener.Name; });
  EXPECT_EQ(called, "c");
}

// The order becomes y, x, z, w: y goes in front with 10, while z and w line up behind x, their
// equal at 5. The duplicate w is offered with 99, so its place would come before its existing
// entry; the search for duplicates must cover the whole list first.
TEST(PriorityList, OrdersByPriorityThenByInsertion) {
  Listener x{'x'};
  Listener y{'y'};
  Listener z{'z'};
  Listener w{'w'};
  PriorityList<Listener> list;
  EXPECT_EQ(list.Add(&x, 5), 0);
  EXPECT_EQ(list.Add(&y, 10), 0);
  EXPECT_EQ(list.Add(&z, 5), 2);
  EXPECT_EQ(list.Add(&w, 5), 3);
  EXPECT_EQ(list.Add(&x, 7), -1);
  EXPECT_EQ(list.Add(&w, 99), -1) << "held further down";
  EXPECT_EQ(list.Add(nullptr, 5), -1);
  list.GetElementPriorityPair(0).Priority = 1;
  EXPECT_EQ(list.GetElement(0), &y) << "a new priority moves nothing";
  EXPECT_THROW(list.RemoveAt(4), std::out_of_range);
}

// A lower cost means a higher priority. The comparison is strict, as `HasPriority` demands.
struct Job : PriorityElement {
  explicit Job(int cost) : Cost(cost) {}
  bool IsHigherPriority(const Job& other) const { return Cost < other.Cost; }
  int Cost;
};

// The fixed seed makes failures repeatable. `jobs` owns every job until the end, including removed
// and rejected ones, because the queue holds bare pointers.
TEST(PriorityQueue, DequeuesTheHighestPriorityFirst) {
  std::mt19937 random(1);
  std::vector<std::unique_ptr<Job>> jobs;
  PriorityQueue<Job> queue;
  std::vector<Job*> queued;
  for (int i = 0; i < 2000; i++) {
    const auto choice = random() % 4;
    if (choice == 0 && !queued.empty()) {
      Job* job = queued[random() % queued.size()];
      queue.Remove(*job);
      EXPECT_FALSE(queue.Contains(*job));
      std::erase(queued, job);
    } else if (choice == 1 && !queued.empty()) {
      jobs.push_back(std::make_unique<Job>(static_cast<int>(random() % 100)));
      Job* old = queued[random() % queued.size()];
      const bool is_better = jobs.back()->IsHigherPriority(*old);
      // `TryUpdateNode` must refuse a job of equal cost, so the expected result comes from the
      // same strict comparison.
      EXPECT_EQ(queue.TryUpdateNode(*jobs.back(), old->HeapIndex), is_better);
      if (is_better) std::ranges::replace(queued, old, jobs.back().get());
    } else {
      jobs.push_back(std::make_unique<Job>(static_cast<int>(random() % 100)));
      queue.Enqueue(*jobs.back());
      queued.push_back(jobs.back().get());
    }
    ASSERT_TRUE(queue.IsValidQueue());
  }
  std::ranges::sort(queued, {}, &Job::Cost);
  // Only costs are compared, since the heap may return jobs of equal cost in another order than
  // the sort.
  for (const Job* job : queued) EXPECT_EQ(queue.Dequeue()->Cost, job->Cost);
  EXPECT_EQ(queue.Dequeue(), nullptr);
  EXPECT_THROW(PriorityQueue<Job>(0), ArgumentException);
}

// The requested capacity of 1 is raised to 4. After two removals c sits in slot 2, d takes slot 3,
// and e and f wrap around to 0 and 1, so start and end meet at 2 with the ring full. Adding g
// rotates c to slot 0 before the ring doubles; otherwise the wrapped items would be out of order.
TEST(EquatableItemQueue, KeepsItsOrderWhenItGrows) {
  EquatableItemQueue<std::string> queue(1);
  for (const char* item : {"a", "b", "c"}) queue.Enqueue(item);
  queue.Dequeue();
  queue.Dequeue();
  for (const char* item : {"d", "e", "f"}) queue.Enqueue(item);
  EXPECT_EQ(queue.GetStartIndex(), 2);
  EXPECT_EQ(queue.GetEndIndex(), 2);
  EXPECT_TRUE(queue.Contains("f"));
  EXPECT_FALSE(queue.Contains("a"));
  queue.Enqueue("g");
  EXPECT_EQ(queue.GetStartIndex(), 0);
  std::string order;
  while (queue.GetCount() > 0) order += queue.Dequeue();
  EXPECT_EQ(order, "cdefg");
  EXPECT_THROW(queue.Dequeue(), InvalidOperationException);
}

// Bit 100 needs word 3, so one word doubles to two and then four, or 128 bits. Bit 68 has the same
// mask as 100 but lies in word 2, so it must stay unset. Negative bits and unsetting beyond the
// end don't grow the set.
TEST(BitFlags, GrowByDoubling) {
  BitFlags flags(1);
  flags.Set(-1);
  flags.Unset(1000);
  EXPECT_EQ(flags.GetSize(), 32);
  flags.Set(100);
  EXPECT_EQ(flags.GetSize(), 128);
  EXPECT_TRUE(flags.IsSet(100));
  EXPECT_FALSE(flags.IsSet(68));
  EXPECT_FALSE(flags.IsSet(-1));
  BitFlags empty(0);
  empty.Set(5);
  EXPECT_TRUE(empty.IsSet(5));
}

TEST(RefCount, NeverFallsBelowZero) {
  RefCount count(1);
  EXPECT_EQ(count.AddRef(), 2);
  EXPECT_EQ(count.Release(), 1);
  EXPECT_EQ(count.Release(), 0);
  EXPECT_EQ(count.Release(), 0);
}

// Counts its living instances, which shows when a pool really destroys objects.
class Shell : public IPoolable {
 public:
  static inline int alive = 0;
  Shell() { alive++; }
  ~Shell() override { alive--; }
};

// The pool starts with ids 0 to 2 and hands out from the back, so `second` has id 2 and `first`
// has id 1. The rejected returns must leave the two idle objects as they were.
TEST(Pool, ReusesTheLastReturnedObjectAndRejectsObjectsOfOtherPools) {
  ObjectPool<Shell> pool(3);
  ObjectPool<Shell> other;
  Pair<int, std::string> pair(1, "a");
  Shell* second = pool.GetFromPool();
  Shell* first = pool.GetFromPool();
  EXPECT_EQ(second->GetIdInPool(), 2);
  pool.ReturnToPool(first);
  pool.ReturnToPool(second);
  EXPECT_EQ(pool.GetFromPool(), second);
  EXPECT_EQ(ErrorOf([&] { pool.ReturnToPool(nullptr); }), "Cannot return null to pool");
  EXPECT_EQ(ErrorOf([&] { pool.ReturnToPool(&pair); }), "Cannot return different type to pool");
  EXPECT_EQ(ErrorOf([&] { pool.ReturnToPool(other.GetFromPool()); }),
            "Cannot return object from another pool");
  EXPECT_EQ(ErrorOf([&] { pool.ReturnToPool(first); }), "Cannot return object to pool repeatedly");
  EXPECT_EQ(pool.GetSize(), 2);

  pool.Clear();
  EXPECT_EQ(Shell::alive, 2) << "one is handed out, one belongs to the other pool";
  Shell* next = pool.GetFromPool();
  EXPECT_EQ(next->GetIdInPool(), 0);
  next->GetPool()->ReturnToPool(next);
  EXPECT_EQ(ErrorOf([&] { pool.ReturnToPool(second); }), "") << "handed out before the clearing";
}

// Clearing one object makes it return another to the same pool. That one must survive as idle,
// neither destroyed by the running `Clear` nor lost.
TEST(Pool, KeepsObjectsThatAreReturnedDuringClear) {
  struct Magazine : IPoolable {
    void OnClearedFromPool() override { GetPool()->ReturnToPool(std::exchange(last, nullptr)); }
    Magazine* last = nullptr;
  };
  ObjectPool<Magazine> pool(2);
  Magazine* last = pool.GetFromPool();
  Magazine* cleared = pool.GetFromPool();
  cleared->last = last;
  pool.ReturnToPool(cleared);
  pool.Clear();
  EXPECT_EQ(pool.GetUsedCount(), 0);
  EXPECT_EQ(pool.GetFromPool(), last);
}

TEST(Pool, ResetsReturnedTuples) {
  ObjectPool<Pair<int, std::string>> pool;
  Pair<int, std::string>* pair = pool.GetFromPool();
  pair->Item1 = 5;
  pair->Item2 = "text";
  pool.ReturnToPool(pair);
  EXPECT_EQ(pair->Item1, 0);
  EXPECT_EQ(pair->Item2, "");
  EXPECT_EQ((EquatablePair<int, std::string>{1, "a"}), (EquatablePair<int, std::string>{1, "a"}));
}

}  // namespace
}  // namespace Pellix
