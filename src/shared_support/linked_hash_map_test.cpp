/*
 * Checks the map's order, its errors, its behaviour under many random changes, its iterators and
 * its copies. The smaller tests start from the same three entries and compare the whole content as
 * one short text, such as "a1b2c3", so that a wrong position shows as well as a wrong value. The
 * random test uses a standard map as its model instead, which says nothing about order.
 */
#include "shared_support/linked_hash_map.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "testing/error_of.h"

namespace Portway {
namespace {

using Pellix::ErrorOf;
using Map = LinkedHashMap<std::string, int>;

std::string Show(const Map& map) {
  std::string text;
  for (const auto& [key, value] : map) text += key + std::to_string(value);
  return text;
}

Map MakeAbc() {
  Map map;
  map.Add("a", 1);
  map.Add("b", 2);
  map.Add("c", 3);
  return map;
}

TEST(LinkedHashMap, KeepsTheOrderOfAdding) {
  Map map = MakeAbc();
  map.Set("b", 5);
  EXPECT_EQ(Show(map), "a1b5c3");
  EXPECT_TRUE(map.Remove("b"));
  EXPECT_FALSE(map.Remove("b"));
  // The key was removed above, so `Set` now appends it; the earlier `Set` found the key and left
  // it in the middle.
  map.Set("b", 6);
  EXPECT_EQ(Show(map), "a1c3b6");
  map.AddFirst("z", 0);
  map.AddAfter("a", "x", 9);
  EXPECT_EQ(Show(map), "z0a1x9c3b6");
  EXPECT_EQ(*map.GetPreviousKey("a"), "z");
  EXPECT_EQ(map.GetPreviousKey("z"), nullptr);
  EXPECT_EQ(map.ToText(), "[z=0,a=1,x=9,c=3,b=6]");
  EXPECT_EQ(map.GetFirst()->first + map.GetLast()->first, "zb");
  EXPECT_TRUE(map.ContainsValue(9));
  EXPECT_FALSE(map.ContainsValue(5));
  map.Clear();
  EXPECT_TRUE(map.IsEmpty());
  EXPECT_EQ(map.GetLast(), nullptr);
  EXPECT_EQ(map.Find("a"), nullptr);
}

TEST(LinkedHashMap, ThrowsForDuplicateAndMissingKeys) {
  Map map = MakeAbc();
  EXPECT_EQ(ErrorOf([&] { map.Add("a", 7); }), "The key is there already: a");
  EXPECT_EQ(ErrorOf([&] { map.AddAfter("q", "x", 7); }), "The key is missing: q");
  EXPECT_EQ(ErrorOf([&] { map.Get("q"); }), "The key is missing: q");
  // The key checks come before the map creates or links a node, so the failed calls leave no
  // trace.
  EXPECT_EQ(Show(map), "a1b2c3");
}

TEST(LinkedHashMap, AgreesWithAStandardMapAfterManyChanges) {
  std::mt19937 random(1);
  LinkedHashMap<int, int> map;
  std::map<int, int> expected;
  constexpr int kKeys = 60;
  for (int step = 0; step < 5000; step++) {
    const int number = static_cast<int>(random() % kKeys);
    // Cubes are distinct but unevenly spread. Where the hash of an integer is the integer itself,
    // cubes of even numbers are multiples of 8 and share one of the first 8 buckets, which
    // exercises the chains.
    const int key = number * number * number;
    if (random() % 2 == 0) {
      map.Set(key, expected[key] = step);
    } else {
      ASSERT_EQ(map.Remove(key), expected.erase(key) == 1) << step;
    }
    ASSERT_EQ(map.GetCount(), std::ssize(expected));
    // Together with the equal counts, finding all expected keys proves that the map holds no
    // others.
    for (const auto& [left, value] : expected) ASSERT_EQ(map.Get(left), value) << step;
  }
}

TEST(LinkedHashMap, ThrowsIfItIsChangedDuringAnIteration) {
  const struct {
    const char* name;
    void (*change)(Map&);
    bool ends;
  } cases[] = {
      {"remove the current one", [](Map& map) { map.Remove("a"); }, true},
      {"remove nothing", [](Map& map) { map.Remove("q"); }, false},
      {"add", [](Map& map) { map.Add("d", 4); }, true},
      {"set to the same", [](Map& map) { map.Set("a", 1); }, true},
      {"change in place", [](Map& map) { map.Get("a") = 5; }, false},
      {"assign", [](Map& map) { map = Map(); }, true},
  };
  for (const auto& c : cases) {
    Map map = MakeAbc();
    const std::string error = ErrorOf([&] {
      // The step after the change compares versions before it reads the node, so even the removed
      // current entry ends in an exception. "add" therefore runs once, while the harmless changes
      // run for all three entries.
      for ([[maybe_unused]] const auto& entry : map) c.change(map);
    });
    EXPECT_EQ(error, c.ends ? "Enumerator was modified" : "") << c.name;
  }
}

TEST(LinkedHashMap, CanBeCopiedAndMoved) {
  Map map = MakeAbc();
  Map copy = map;
  copy.Set("a", 8);
  EXPECT_EQ(map.Get("a"), 1);
  const Map moved = std::move(map);
  EXPECT_EQ(moved.Get("c"), 3);
  // Moving swapped the contents with those of a new map, so `map` is empty here and must be usable
  // again.
  map = copy;
  EXPECT_EQ(Show(map), "a8b2c3");
  EXPECT_EQ(map.Get("b"), 2);
}

}  // namespace
}  // namespace Portway
