/*
 * Plays careers on test accounts to check how an account is saved and loaded. Saving must lose
 * nothing over many days, must allocate only the returned string, and a damaged text must throw
 * instead of yielding an account. `Load` is the counterpart of `PlayerModelSerializer::Serialize`
 * in these tests.
 */
#include "backend/player_model_serializer.h"

#include <gtest/gtest.h>

#include <vector>

#include "backend/json/generic_serializer.h"
#include "shared_support/hashes.h"
#include "testing/allocation_counter.h"
#include "testing/career.h"
#include "testing/error_of.h"
#include "testing/test_account.h"

namespace Vantor::Tarvo {
namespace {

using namespace TarvoShared;
using Corvane::Tarvo::GenericDeserializer;
using Corvane::Tarvo::JsonDeserializationException;
using Pellix::ErrorOf;
using Portway::SharedUtils::PlayerModelHash;

constexpr int kDays = 100;

std::shared_ptr<PlayerModel> Load(std::string_view text) {
  return GenericDeserializer::Deserialize<std::shared_ptr<PlayerModel>>(text);
}

TEST(PlayerModelSerializer, SavingAndLoadingAnAccountEachDayDoesNotChangeIt) {
  for (const uint32_t seed : {1U, 2U, 3U}) {
    // The first career runs without saving and keeps a copy of each day. The second repeats it
    // with the same seed, but goes on each day from the loaded account. A loss in saving thus
    // shows on the same day or in what follows from it, provided that a career depends only on its
    // seed and account.
    std::vector<PlayerModel> never_saved;
    {
      TestAccount account;
      Career career(account, seed);
      for (int day = 0; day < kDays; day++) {
        career.PlayDay();
        never_saved.push_back(account.Player->Clone());
      }
    }
    TestAccount account;
    Career career(account, seed);
    for (int day = 0; day < kDays; day++) {
      SCOPED_TRACE(testing::Message() << "seed " << seed << ", day " << day);
      career.PlayDay();
      const std::string saved = PlayerModelSerializer::Serialize(*account.Player);
      account.Player = Load(saved);
      ASSERT_EQ(PlayerModelHash(PlayerModelSerializer::Serialize(*account.Player)),
                PlayerModelHash(saved));
      ASSERT_EQ(saved, PlayerModelSerializer::Serialize(never_saved[day]));
      // Compares field by field, since texts may round values.
      ASSERT_TRUE(*account.Player == never_saved[day]);
    }
  }
}

TEST(PlayerModelSerializer, AllocatesMemoryOnlyForItsText) {
  TestAccount account;
  Career(account, 1).PlayDays(10);
  // This first call lets the serializer remember the text's size for this thread. The second call
  // can then reserve enough at once; without it, a growing buffer could add to the count.
  PlayerModelSerializer::Serialize(*account.Player);
  const Pellix::AllocationCounter allocations;
  PlayerModelSerializer::Serialize(*account.Player);
  EXPECT_EQ(allocations.GetCount(), 1);
}

TEST(PlayerModelSerializer, ADamagedTextIsRefusedAndKeepsTheOldAccount) {
  TestAccount account;
  Career(account, 1).PlayDays(10);
  const std::string saved = PlayerModelSerializer::Serialize(*account.Player);
  // `Load` throws before the assignment takes place, so the old account stays.
  const auto load = [&](const std::string& text) { account.Player = Load(text); };

  // Tries each proper prefix, from the empty text to the one that lacks just the last character.
  for (size_t size = 0; size < saved.size(); size++) {
    ASSERT_THROW(load(saved.substr(0, size)), JsonDeserializationException) << size;
  }
  // `level` is inserted unquoted after the key, so it can also bring further keys: `1,"level":2`
  // makes the key come twice.
  const struct {
    std::string level;
    const char* error;
  } cases[] = {
      {"2147483648", "An integer of 32 bits is expected. (in characters.charRook.level)"},
      {"1e999", "value '1e999' is too large. (in characters.charRook.level)"},
      {"[]", "An integer is expected. (in characters.charRook.level)"},
      {R"(1,"level":2)", "The key comes twice. (in characters.charRook.level)"},
      {R"(1,"new":)" + std::string(100'000, '['),
       "Nested deeper than 128 levels. (in characters.charRook.new[0][0]"},
  };
  for (const auto& c : cases) {
    // The valid "spendMod" precedes the damage, so the last check would notice if a half-read
    // account were kept.
    const std::string error = ErrorOf(
        [&] { load(R"({"spendMod":7,"characters":{"charRook":{"level":)" + c.level + "}}}"); });
    // Only the beginning is compared, since the path of the deeply nested case goes on.
    EXPECT_TRUE(error.starts_with(c.error)) << error;
  }
  EXPECT_EQ(PlayerModelSerializer::Serialize(*account.Player), saved);
}

}  // namespace
}  // namespace Vantor::Tarvo
