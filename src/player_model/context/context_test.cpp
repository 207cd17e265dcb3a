/*
 * Checks the shared random numbers, the weighted choice and shuffle built on them, the constants
 * read from content, and the delivery of model events. The random tests need no account, as each
 * seeds its own generator. The constant tests change rows through a `TestAccount` and read them
 * back with the `Get` overload that takes its content from the current context. The event test
 * records what a listener hears, so one string shows both the order and the number of deliveries.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "player_model/context/game_constants.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_random.h"
#include "testing/error_of.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Pellix::ErrorOf;

// These draws are fixed by contract: a change to the seeding or the scaling that alters one of
// them would make client and backend disagree. The constructor drops the sign of the seed, which
// is why 12345 and -12345 share their draws.
TEST(SharedRandom, GeneratesTheSameNumbersAsTheBackend) {
  const struct {
    int32_t seed;
    std::vector<int32_t> draws;
  } cases[] = {
      {0, {92, 25, 99, 15, 12}},
      {1, {36, 20, 95, 25, 90}},
      {12345, {61, 84, 72, 45, 16}},
      {-12345, {61, 84, 72, 45, 16}},
  };
  for (const auto& c : cases) {
    SharedRandom random(c.seed);
    for (const int32_t draw : c.draws) EXPECT_EQ(random.NextInt(0, 100), draw) << c.seed;
  }
}

TEST(SharedRandom, StaysInItsRangeWhateverTheSeed) {
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  // The seeds surround the places where the arithmetic changes sign or wraps: 161803398 makes the
  // constructor's first difference 0, the next seed makes it -1, and the smallest integer has no
  // positive counterpart.
  for (const int32_t seed : {-kMax - 1, -kMax, 161803398, 161803399, 2000000000, kMax}) {
    SharedRandom random(seed);
    for (int i = 0; i < 1000; i++) {
      const int32_t draw = random.NextInt(-5, 5);
      ASSERT_TRUE(draw >= -5 && draw < 5) << seed;
    }
    // The upper bound is exclusive, so equal bounds leave nothing to draw.
    EXPECT_EQ(ErrorOf([&] { random.NextInt(5, 5); }), "max >= min expected");
  }
}

// The weights 3, -1, 0 and 1 count as 3, 0, 0 and 1, with a sum of 4. Draws 0 to 2 choose index 0
// and draw 3 chooses index 3, hence about 750 and 250 of 1000 seeds.
TEST(RandomUtils, ChoosesByWeight) {
  const auto choose = [](std::vector<int32_t> weights, int32_t seed) {
    SharedRandom random(seed);
    return RandomUtils::ChooseIndexFromWeightedList(weights, random);
  };
  std::vector<int> counts(4);
  for (int seed = 0; seed < 1000; seed++) counts[choose({3, -1, 0, 1}, seed)]++;
  EXPECT_NEAR(counts[0], 750, 50);
  EXPECT_NEAR(counts[3], 250, 50);
  EXPECT_EQ(ErrorOf([&] { choose({}, 0); }), "Cannot choose random from empty list.");
  // The sum is 0, so the error comes from `NextInt(0, 0)` rather than from the choice itself.
  EXPECT_EQ(ErrorOf([&] { choose({0, 0}, 0); }), "max >= min expected");
}

// Index 1 draws 'b' and moves 'c' there, index 0 draws 'a' and moves 'c' there, and the last index
// 0 draws 'c'. 'd' can't appear, because indexes stay below the count of 3.
TEST(RandomUtils, ShuffleListReturnsTheFirstElementsShuffled) {
  // With seed 1, the random indexes are 1, 0 and 0. The last element fills the gap after each pick.
  EXPECT_EQ(RandomUtils::ShuffleList<char>({'a', 'b', 'c', 'd'}, 3, 1),
            (std::vector{'b', 'a', 'c'}));
}

TEST(GameConstants, AreReadFromContent) {
  TestAccount account;
  // Counts the entries of `game_constants.inc` plus `EXAMPLE_MANUAL_VALUE`, so it changes with
  // each constant added or removed there.
  EXPECT_EQ(GameConstants::GetAllRules().size(), 314U);
  EXPECT_EQ(ConstantUtils::Get(GameConstants::EXAMPLE_MANUAL_VALUE), 123);
  EXPECT_EQ(ConstantUtils::Get(GameConstants::SOFT_CURRENCY), "item_cur_soft");
  account.SetConstant("EXAMPLE_MANUAL_VALUE", " -7");
  EXPECT_EQ(ConstantUtils::Get(GameConstants::EXAMPLE_MANUAL_VALUE), -7);
  // A 0 can't be told from a missing value, so the default of 123 returns.
  account.SetConstant("EXAMPLE_MANUAL_VALUE", "0");
  EXPECT_EQ(ConstantUtils::Get(GameConstants::EXAMPLE_MANUAL_VALUE), 123);
  account.SetConstant("BLOOM_ENABLED", "TRUE");
  EXPECT_TRUE(ConstantUtils::Get(GameConstants::BLOOM_ENABLED));
  EXPECT_EQ(ConstantUtils::Get(GameConstants::EXIT_UI_DURATION), 2);
}

TEST(GameConstants, InvalidValuesCountAsMissingAndAreListed) {
  TestAccount account;
  const auto is_listed = [&](std::string_view line) {
    return std::ranges::count(GameConstants::FindFaults(account.Content), line) > 0;
  };
  account.SetConstant("EXAMPLE_MANUAL_VALUE", "600s");
  account.SetConstant("BLOOM_ENABLED", "yes");
  account.SetConstant("EXIT_UI_DURATION", "nan");
  account.SetConstant("CAM_DEFAULT_FOV", "");
  EXPECT_EQ(ConstantUtils::Get(GameConstants::EXAMPLE_MANUAL_VALUE), 123);
  EXPECT_FALSE(ConstantUtils::Get(GameConstants::BLOOM_ENABLED));
  EXPECT_EQ(ConstantUtils::Get(GameConstants::EXIT_UI_DURATION), 0);
  // Reading an invalid value reports nothing; only `FindFaults` tells about it.
  EXPECT_TRUE(account.Application.GetErrors().empty());
  EXPECT_TRUE(is_listed(
      "Sheet GameConstants Row EXAMPLE_MANUAL_VALUE Column Value: \"600s\" is no whole number"));
  EXPECT_TRUE(is_listed(
      "Sheet GameConstants Row BLOOM_ENABLED Column Value: \"yes\" is neither true nor false"));
  EXPECT_TRUE(
      is_listed("Sheet GameConstants Row EXIT_UI_DURATION Column Value: \"nan\" is no number"));
  EXPECT_TRUE(is_listed("Sheet GameConstants Row CAM_DEFAULT_FOV Column Value: \"\" is no number"));
}

class Recorder : public IModelEventListener {
 public:
  void HandleEvent(const ModelEvent& event) override {
    // The cast to a reference throws if an event of another type arrives in this group.
    const auto& update = dynamic_cast<const PlayerModelUpdatedEvent&>(event);
    Heard += update.Uid + " ";
    // Runs after the uid is recorded, so events that the callback flushes are heard behind the one
    // that caused them.
    if (OnEvent) OnEvent(update);
  }

  std::string Heard;
  std::function<void(const PlayerModelUpdatedEvent&)> OnEvent;
};

// The second "gold" is dropped because the first still waits. "first" is posted last but heard
// first, since ordinary events go before unique ones.
TEST(ModelEventManager, DeliversUniqueEventsOnceAndLast) {
  ModelEventManager manager;
  const auto recorder = std::make_shared<Recorder>();
  manager.AddListener(PlayerModelUpdatedEvent::GROUP, recorder);
  const auto make = [](std::string_view uid) {
    return std::make_shared<PlayerModelUpdatedEvent>(PlayerModelUpdateType::ResourceUpdated, uid);
  };
  for (const char* uid : {"gold", "gold", "amber"}) manager.PostUniqueEvent(make(uid));
  EXPECT_EQ(ErrorOf([&] { manager.PostEvent(nullptr); }), "event");
  EXPECT_EQ(ErrorOf([&] { manager.PostUniqueEvent(nullptr); }), "event");
  manager.PostEvent(make("first"));
  // A listener may post and flush, which delivers its event before the remaining ones.
  recorder->OnEvent = [&](const PlayerModelUpdatedEvent& event) {
    // Without this condition, "nested" would post and flush itself again without end.
    if (event.Uid != "gold") return;
    manager.PostUniqueEvent(make("nested"));
    manager.Flush();
  };
  EXPECT_EQ(recorder->Heard, "");
  manager.Flush();
  EXPECT_EQ(recorder->Heard, "first gold nested amber ");
  manager.Flush();
  EXPECT_EQ(recorder->Heard, "first gold nested amber ");
}

}  // namespace
}  // namespace Vantor::TarvoShared
