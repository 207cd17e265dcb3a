#include <gtest/gtest.h>

#include <string>

#include "screens/shop/chest_redeem_screen.h"

namespace Vantor {
namespace {

/// "1m 0l2r" for the second card of three, and then the other two.
std::string Describe(int cards, int rows) {
  std::string text;
  for (const auto& step : GetRevealOrder(cards, rows)) {
    if (!text.empty()) text += ' ';
    for (const CardReveal& card : step) {
      const std::string_view trigger = card.Trigger;
      text += std::to_string(card.Index);
      text += trigger == "showMiddle" ? 'm' : trigger == "showLeft" ? 'l' : 'r';
    }
  }
  return text;
}

TEST(ChestRedeem, RevealsCardsFromTheMiddleOfEachRow) {
  EXPECT_EQ(Describe(0, 1), "");
  EXPECT_EQ(Describe(1, 1), "0m");
  EXPECT_EQ(Describe(3, 1), "1m 0l2r");
  EXPECT_EQ(Describe(4, 1), "1l2r 0l3r");
  EXPECT_EQ(Describe(5, 2), "1m4m 0l2r3l");
  EXPECT_EQ(Describe(8, 2), "1l2r5l6r 0l3r4l7r");
}

}  // namespace
}  // namespace Vantor
