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

TEST(ListQueryNodes, ChangeTheListThatEverybodyHolds) {
  const TestWorld world;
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
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Failure");
  EXPECT_EQ(script.Read("length.Length"), "0");
  const auto list = MakeList<int32_t>({1, 2, 3, 4, 5});
  for (const char* input : {"filter.List", "take.List", "second.List", "length.List"}) {
    script.Set(input, list);
  }
  script.Set("wanted.List", MakeList<int32_t>({4, 2}));

  EXPECT_EQ(script.Fire("filter.Trigger"), "filter.Out");
  EXPECT_EQ(*list, (std::vector{2, 4}));
  EXPECT_EQ(script.Read("second.Element"), "4");
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Success");
  EXPECT_EQ(script.Fire("take.Trigger"), "take.Failure");
  EXPECT_EQ(script.Read("take.Element"), "4");
  EXPECT_EQ(script.Read("second.Element"), "0");
  EXPECT_EQ(script.Read("length.Length"), "1");
}

TEST(ListQueryNodes, DrawWithoutRepetitionAsTheOtherEndOfAMatchDoes) {
  const TestWorld world;
  TestScript script("n: RandomFilterBySelectionNode");
  for (const int32_t amount : {-1, 2, 5, 9}) {
    std::vector<int32_t> left = {10, 20, 30, 40, 50};
    const auto list = MakeList<int32_t>(left);
    SimRand same = Service::GetSim().GetSimRand();
    std::vector<int32_t> drawn;
    while (std::ssize(drawn) < amount && !left.empty()) {
      drawn.push_back(std::exchange(left[same.Range(0, std::ssize(left))], int32_t{left.back()}));
      left.pop_back();
    }
    script.Set("n.List", list);
    script.Set("n.Amount", amount);
    script.Fire("n.Trigger");
    EXPECT_EQ(*list, drawn);
  }
}

TEST(ListQueryNodes, SortEntitiesOrLeaveTheListAsItWas) {
  TestWorld world;
  Entity* near = &world.AddBody({0, 0, 1});
  Entity* beside = &world.AddBody({-4, 0, 1});
  Entity* far = &world.AddBody({0, 0, 7});
  const auto list = MakeList<Entity*>({near, beside, far});
  TestScript script("n: SortEntitiesAlongDirectionNode");
  script.Set("n.List", list);
  script.Set("n.Direction", Vector3{0, 0, -2});
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  EXPECT_EQ(*list, (std::vector{far, near, beside}));
  *list = {near, far, nullptr};
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_EQ(*list, (std::vector<Entity*>{near, far, nullptr}));
}

}  // namespace
}  // namespace Vantor
