/*
 * Checks how reward uids turn into items: quantities, random choice, release times, seasonal lists
 * and refusals. A test writes lists, containers and crates into content cells through the
 * fixture's account, and the loot rules then look these uids up without being handed the account.
 * Resolve flattens the result into one line of text, so an expectation covers the items, their
 * quantities and their order at once. Fixed seeds make the random choices repeatable, and
 * PassSeconds moves the time for content that depends on it.
 */
#include "player_model/rules/loot_rules.h"

#include <gtest/gtest.h>

#include <numeric>

#include "content/schema/economy_sheets.h"
#include "testing/error_of.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Pellix::ErrorOf;
using Numbers = std::vector<int32_t>;
using Texts = std::vector<std::string>;

class LootTest : public testing::Test {
 protected:
  // The three columns are parallel: entry i has item i, quantity i and weight i. Their lengths are
  // not compared here, so tests can also write lists that do not match.
  void AddList(const char* uid, Texts items, Numbers quantities, Numbers weights) {
    account_.SetCell(uid, LootListsColumnId::Item, std::move(items));
    account_.SetCell(uid, LootListsColumnId::Quantity, std::move(quantities));
    account_.SetCell(uid, LootListsColumnId::Weight, std::move(weights));
  }
  void AddContainer(const char* uid, Texts items, Numbers quantities) {
    account_.SetCell(uid, ItemContainersColumnId::Items, std::move(items));
    account_.SetCell(uid, ItemContainersColumnId::ItemQuantity, std::move(quantities));
  }
  // A crate is an inventory item of type Chest whose ItemRefUid names the list or container with
  // its contents.
  void AddCrate(const char* uid, std::string content) {
    account_.SetCell(uid, InventoryItemsColumnId::Type, std::string("Chest"));
    account_.SetCell(uid, InventoryItemsColumnId::ItemRefUid, std::move(content));
  }
  /// Formats the loot as "item*3 other*1".
  static std::string Resolve(std::string_view uid, int32_t quantity = 1, int32_t seed = 1) {
    // Each call starts a new generator, so a result does not depend on what was resolved before.
    SharedRandom random(seed);
    std::string text;
    for (const Loot& loot : RewardUtils::ResolveLootItems(uid, quantity, random)) {
      text += (text.empty() ? "" : " ") + *loot.Uid + "*" + std::to_string(loot.Quantity);
    }
    return text;
  }

  TestAccount account_;
};

TEST_F(LootTest, QuantitiesOfNestedLootAreMultiplied) {
  // The weight of 0 keeps item_cur_hard from being drawn. In the box, pick gives 3 * 2 * 50 = 300.
  // The crate gives 50 times a single 3 = 150, where using both threes would give 450.
  AddList("pick", {"item_cur_soft", "item_cur_hard"}, {50, 1}, {1, 0});
  AddContainer("box", {"pick", "crate", "item_cur_xp"}, {2, 3, 1});
  AddCrate("crate", "pick");
  EXPECT_EQ(Resolve("item_cur_soft", 7), "item_cur_soft*7");
  EXPECT_EQ(Resolve("pick", 3), "item_cur_soft*150");
  // Only one crate is opened, whatever its quantity says.
  EXPECT_EQ(Resolve("box", 3), "item_cur_soft*300 item_cur_soft*150 item_cur_xp*3");
  EXPECT_EQ(RewardUtils::GetAllPossibleChestRewardItems("crate"),
            (Texts{"item_cur_soft", "item_cur_hard"}));
}

TEST_F(LootTest, NestedListsAreResolvedDepthFirstWithOneRandomGenerator) {
  // The quantity of each entry is the random number that selects it. Seed 1 gives 36, 20, 95.
  Numbers numbers(100);
  std::iota(numbers.begin(), numbers.end(), 0);
  AddList("inner", Texts(100, "item_cur_xp"), numbers, Numbers(100, 1));
  AddList("outer", Texts(100, "inner"), numbers, Numbers(100, 1));
  AddContainer("box", {"outer", "inner"}, {1, 1});
  // The outer list draws 36 and its inner list 20, so 36 * 20 = 720; the second entry of the box
  // then draws 95. Going level by level would spend the 20 on that second entry instead.
  EXPECT_EQ(Resolve("box"), "item_cur_xp*720 item_cur_xp*95");

  // The seed is the sum of the time's lower half, the index, and the hash of the player's id.
  SharedRandom random = RewardUtils::GetStoreItemRandom("ab", (int64_t{7} << 32) + 9238, 2);
  // The hash of the id adds 3105, so 9238 + 2 + 3105 = 12345. The 7 in the upper half of the time
  // is dropped.
  EXPECT_EQ(random.NextInt(0, 100), 61) << "as of seed 12345";
}

TEST_F(LootTest, PossibleItemsAreListedEvenIfAContainerContainsItself) {
  // Twenty references back to the container would multiply at each level if the search followed
  // them again. The one real item still has to be found behind them.
  Texts entries(20, "circle");
  entries.emplace_back("item_cur_xp");
  AddContainer("circle", entries, Numbers(entries.size(), 1));
  AddCrate("crate", "circle");
  EXPECT_EQ(RewardUtils::GetAllPossibleChestRewardItems("crate"), Texts{"item_cur_xp"});
}

TEST_F(LootTest, NeverContainsUnreleasedItems) {
  AddList("pick", {"item_cur_soft", "item_cur_hard"}, {1, 1}, {100, 1});
  account_.SetCell("item_cur_soft", InventoryItemsColumnId::ReleaseTime,
                   std::string("2026-06-22T12:00:00.000"));
  // The unreleased item holds 100 of the 101 shares of weight, so if it still counted, some of the
  // 20 seeds would almost surely pick it.
  for (int seed = 0; seed < 20; seed++) EXPECT_EQ(Resolve("pick", 1, seed), "item_cur_hard*1");
  account_.PassSeconds(1);
  EXPECT_EQ(Resolve("pick"), "item_cur_soft*1");
}

TEST_F(LootTest, UsesTheSeasonsVariantOfAList) {
  AddList("pick", {"item_cur_soft"}, {1}, {1});
  // The variant's uid is the group's uid, a hyphen and the list's uid. The expectations probe both
  // ends of the group's time: not yet at the start of the test, still after 60 seconds, no longer
  // after 61.
  AddList("fair-pick", {"item_cur_hard"}, {1}, {1});
  account_.SetCell("fair", LootListGroupsColumnId::StartTime,
                   std::string("2026-06-22T12:00:00.000"));
  account_.SetCell("fair", LootListGroupsColumnId::EndTime, std::string("2026-06-22T12:01:00.000"));
  EXPECT_EQ(Resolve("pick"), "item_cur_soft*1");
  account_.PassSeconds(60);
  EXPECT_EQ(Resolve("pick"), "item_cur_hard*1");
  account_.PassSeconds(1);
  EXPECT_EQ(Resolve("pick"), "item_cur_soft*1");
}

TEST_F(LootTest, RefusesInvalidOrRecursiveContent) {
  AddList("self", {"self"}, {1}, {1});
  AddContainer("circle", {"circle"}, {1});
  AddCrate("endless", "endless");
  for (char box = 'a'; box < 'l'; box++) {
    const char next = static_cast<char>(box + 1);
    // Eleven containers from a to k with ten entries each would unfold into 10^11 items, so a
    // limit has to stop the work early.
    AddContainer(std::string(1, box).c_str(), Texts(10, std::string(1, next)), Numbers(10, 1));
  }
  AddContainer("l", {"item_cur_soft"}, {1});
  AddList("short", {"item_cur_soft"}, {}, {1});
  AddContainer("uneven", {"item_cur_soft"}, {1, 2});
  AddContainer("thief", {"item_cur_soft"}, {-5});
  // Fits into 32 bits alone, but not when doubled by the quantity of 2 that the loop below passes.
  AddContainer("flood", {"item_cur_soft"}, {2'000'000'000});
  AddList("weightless", {"item_cur_soft"}, {1}, {});
  // The weights add up to 4,000,000,000, more than a signed 32-bit number holds.
  AddList("heavy", {"item_cur_soft", "item_cur_xp"}, {1, 1}, {2'000'000'000, 2'000'000'000});
  AddList("nothing", {"item_cur_soft"}, {1}, {0});
  const struct {
    const char* uid;
    const char* error;
  } cases[] = {
      {"unknown", "MetaNotFound: Reward not found unknown"},
      {"self", "MetaInconsistent: Recursive loot list detected self"},
      {"circle", "MetaInconsistent: Recursive item container detected circle"},
      {"endless", "MetaInconsistent: Recursive item container detected endless"},
      {"a", "MetaInconsistent: Too many nested rewards at item_cur_soft"},
      {"short", "MetaInconsistent: Item or Quantity list is inconsistent with Weights in short"},
      {"uneven", "MetaInconsistent: ItemContainer has inconsistent quantity list."},
      {"thief", "MetaInconsistent: Invalid reward quantity for item_cur_soft"},
      {"flood", "MetaInconsistent: Invalid reward quantity for item_cur_soft"},
      {"weightless", "MetaInconsistent: No weights provided in weightless"},
      {"heavy", "MetaInconsistent: Could not get random index for heavy"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(account_.RefusalOf([&] { Resolve(c.uid, 2); }), c.error) << c.uid;
  }
  // A total weight of 0 leaves nothing to draw. This is an ArgumentException and not a rule's
  // refusal, hence ErrorOf.
  EXPECT_EQ(ErrorOf([] { Resolve("nothing"); }), "max >= min expected");
}

TEST(Loot, IsAddedUpByItem) {
  const LootItems loot = RewardUtils::AggregateDuplicateLoot({{.Uid = "gold", .Quantity = 5},
                                                              {.Uid = "amber", .Quantity = 1},
                                                              {.Uid = "gold", .Quantity = 7}});
  ASSERT_EQ(loot.size(), 2U);
  // 5 + 7, at the place of the first gold entry and so ahead of amber.
  EXPECT_EQ(loot[0].Quantity, 12);
  EXPECT_EQ(loot[1].Uid, "amber");
}

}  // namespace
}  // namespace Vantor::TarvoShared
