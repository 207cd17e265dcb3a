/*
 * Runs small script graphs, written as text, against lists that the test also holds, and compares
 * the list itself with the expected result after a trigger has fired. A `TestWorld` is created
 * first in each test, since scripts, random numbers and entities depend on it. The cases follow
 * one list through filtering and extraction, repeat this for other element types, replay the
 * random selection by hand, and check how entity lists react to destroyed or unplaced entities.
 */
#include <gtest/gtest.h>

#include "core/host/service.h"
#include "core/utils/sim_rand.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

template <class T>
ListValue<T> MakeList(typename ListValue<T>::Items items) {
  ListValue<T> list = ListValue<T>::Create();
  *list = std::move(items);
  return list;
}

TEST(ListQueryNodes, ModifyTheSharedListInsteadOfACopy) {
  const TestWorld world;
  // The graph is circular on purpose: `filter` asks `wanted` for its condition, and `wanted` reads
  // the element that `filter` is just examining.
  TestScript script(R"(
filter: IntFilterOnConditionsNode
  On Condition <- wanted.IsElementInList
wanted: ListContainsIntNode
  Element <- filter.Element
take: ExtractIntFromListNode
  Index = 1
second: GetIntFromListNode
  Index = 1
length: ListLengthQueryNode
)");
  // No list has been set yet. A missing list must lead to "Failure" and a length of 0, not to an
  // error.
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Failure");
  EXPECT_EQ(script.Read("length.Length"), "0");
  const auto list = MakeList<int32_t>({1, 2, 3, 4, 5});
  // All four nodes get the same list, so a change made by one has to show up in the others.
  for (const char* input : {"filter.List", "take.List", "second.List", "length.List"}) {
    script.Set(input, list);
  }
  script.Set("wanted.List", MakeList<int32_t>({4, 2}));

  // The wanted values are given as {4, 2}, but the result keeps the order of the filtered list,
  // {2, 4}.
  EXPECT_EQ(script.Fire("filter.Trigger"), "filter.Out");
  EXPECT_EQ(*list, (std::vector{2, 4}));
  EXPECT_EQ(script.Read("second.Element"), "4");
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Success");
  // Only {2} is left, so index 1 is now out of range. The failed attempt must leave the 4 in
  // "Element", while a fresh read at that index gives the default 0.
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Failure");
  EXPECT_EQ(script.Read("take.Element"), "4");
  EXPECT_EQ(script.Read("second.Element"), "0");
  EXPECT_EQ(script.Read("length.Length"), "1");
}

TEST(ListQueryNodes, SupportListsOfAllTypes) {
  const TestWorld world;
  struct Case {
    const char* Type;
    const char* First;
    const char* Second;
    const char* Shown;
  };
  for (const auto& [type, first, second, shown] : std::initializer_list<Case>{
           {"Float", "0.5", "2", "[0.5, 2]"},
           {"String", "salt", "tar", "[salt, tar]"},
           {"Bool", "false", "true", "[False, True]"},
           {"Vector", "1, 0, 2", "0, 3, 0", "[(1.0, 0.0, 2.0), (0.0, 3.0, 0.0)]"}}) {
    TestScript script(Format(R"(
both: {0}ListValueNode(2)
  Value 1 = {1}
  Value 2 = {2}
kept: {0}ListRegisterNode
  Input <- both.list
is_second: ListContains{0}Node
  List <- only_second.list
  Element <- filter.Element
only_second: {0}ListValueNode(1)
  Value 1 = {2}
filter: {0}FilterOnConditionsNode
  List <- kept.List
  On Condition <- is_second.IsElementInList
first: Get{0}FromListNode
  List <- kept.List
take: Extract{0}FromListNode
  List <- kept.List
length: ListLengthQueryNode
  List <- kept.List
)",
                             type, first, second));
    // The register has to be filled first. From then on all nodes read the saved list, so the
    // filter's change is visible to the later steps.
    script.Fire("kept.Save");
    EXPECT_EQ(script.Read("kept.List"), shown);
    EXPECT_EQ(script.Fire("filter.Trigger"), "filter.Out") << type;
    EXPECT_EQ(script.Read("length.Length"), "1") << type;
    const std::string rest = script.Read("first.Element");
    // Compares with the printed one-element list, so the test needn't know how each type is
    // written.
    EXPECT_EQ("[" + rest + "]", script.Read("only_second.list"));
    EXPECT_EQ(script.Fire("take.Trigger"), "take.Success") << type;
    EXPECT_EQ(script.Read("take.Element"), rest);
    // The index is left at its default, 0. The first extraction removed the single remaining
    // element, so a second one has to fail.
    EXPECT_EQ(script.Fire("take.Trigger"), "take.Failure") << type;
  }
}

TEST(ListQueryNodes, SelectTheSameRandomElementsOnBothPeersWithoutRepetition) {
  const TestWorld world;
  TestScript script("n: RandomFilterBySelectionNode");
  // Covers a negative amount, a part of the list, exactly its 5 elements, and more than it has.
  for (const int32_t amount : {-1, 2, 5, 9}) {
    std::vector<int32_t> left = {10, 20, 30, 40, 50};
    const auto list = MakeList<int32_t>(left);
    // A copy taken before the trigger fires, so it yields the numbers the node is about to draw
    // without advancing the real generator.
    SimRand same = Service::GetSim().GetSimRand();
    std::vector<int32_t> drawn;
    while (std::ssize(drawn) < amount && !left.empty()) {
      // The last element replaces the drawn one and is then removed from the end, the same gap
      // filling as in `SelectAtRandom`. A different way of closing the gap would give other
      // elements from the second draw on.
      drawn.push_back(std::exchange(left[same.Range(0, std::ssize(left))], int32_t{left.back()}));
      left.pop_back();
    }
    script.Set("n.List", list);
    script.Set("n.Amount", amount);
    script.Fire("n.Trigger");
    EXPECT_EQ(*list, drawn);
  }
}

TEST(ListQueryNodes, ForgetDestroyedEntities) {
  TestWorld world;
  Entity& doomed = world.AddBody({});
  const auto list = MakeList<Entity*>({&doomed});
  const AnyValue value = &doomed;
  world.Destroy(doomed);
  // The new entity must sit at the old address; only then do the checks below show that the list
  // and the value don't mistake it for the destroyed one.
  ASSERT_EQ(&world.AddBody({}), &doomed) << "the memory must be reused";
  EXPECT_FALSE(list->front());
  EXPECT_TRUE(value.IsNull());
}

TEST(ListQueryNodes, SortEntitiesOnlyIfAllHaveALocation) {
  TestWorld world;
  Entity* near = &world.AddBody({0, 0, 1});
  Entity* beside = &world.AddBody({-4, 0, 1});
  Entity* far = &world.AddBody({0, 0, 7});
  const auto list = MakeList<Entity*>({near, beside, far});
  TestScript script("n: SortEntitiesAlongDirectionNode");
  script.Set("n.List", list);
  // The scores are -2 for `near` and `beside` and -14 for `far`. So `far` comes first, and the
  // tied pair stays in its order.
  script.Set("n.Direction", Vector3{0, 0, -2});
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  EXPECT_EQ(*list, (ListValue<Entity*>::Items{far, near, beside}));
  *list = {near, far, nullptr};
  // The null entry has no location, so the node throws and no output fires. The list must not be
  // left half sorted.
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_EQ(*list, (ListValue<Entity*>::Items{near, far, nullptr}));
}

}  // namespace
}  // namespace Vantor
