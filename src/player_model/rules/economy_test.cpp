#include <gtest/gtest.h>

#include "testing/deal_search.h"
#include "testing/simulated_player.h"

namespace Vantor::TarvoShared {
namespace {

// "./test play_curve" prints a whole year of three players, and searches more moments for
// profitable deals.

TEST(Economy, RewardsStayUsefulToARegularPlayerForThreeMonths) {
  SimulatedPlayer player(PlayStyle::REGULAR);
  for (int day = 1; day <= 90; day++) {
    player.PlayDay();
    ASSERT_EQ(player.DescribeSurplus(), "") << SimulatedPlayer::GetTitles() << "\n"
                                            << player.Describe();
  }
  EXPECT_EQ(player.CountUselessGifts(), 0);
  EXPECT_EQ(player.GetDaysStuck(), 0);
}

TEST(Economy, PaysMoreForADayWithBattlesThanForOneWithout) {
  const MoneyOfADay money = MoneyOfADay::Compare(/*days=*/30, /*moments=*/30);
  EXPECT_EQ(money.EndlessGain, "");
  EXPECT_LT(money.ByClicking, money.ByPlaying);
}

}  // namespace
}  // namespace Vantor::TarvoShared
