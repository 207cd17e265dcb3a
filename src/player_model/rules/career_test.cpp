#include "testing/career.h"

#include <gtest/gtest.h>

#include <set>

#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

TEST(Career, KeepsTheAccountSoundWhateverPlayersTry) {
  std::map<std::string_view, int> done;
  std::set<std::string> accounts;
  for (const uint32_t seed : {1U, 2U, 3U, 4U, 1U}) {
    TestAccount account;
    Career career(account, seed);
    career.PlayDays(100);
    for (const auto& [move, outcomes] : career.GetOutcomes()) done[move] += outcomes.Done;
    accounts.insert(account.GetJson());
  }
  // The same seed ends in the same account, and only that one does.
  EXPECT_EQ(accounts.size(), 4U);
  for (const auto& [move, count] : done) EXPECT_GT(count, 0) << move;
}

}  // namespace
}  // namespace Vantor::TarvoShared
