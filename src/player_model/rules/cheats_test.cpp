#include "player_model/rules/cheats.h"

#include <gtest/gtest.h>

#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/team_rules.h"
#include "testing/error_of.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using namespace PlayerCheatsUtils;
using Pellix::ErrorOf;

TEST(Cheats, GiveAndTakeEverything) {
  TestAccount account;
  PlayerModel& player = *account.Player;
  ResetPlayer(player);
  const std::string fresh = account.GetJson();
  EXPECT_EQ(GetSoftCurrency(player), 1000);
  EXPECT_EQ(player.Characters.GetCount(), 2);
  EXPECT_EQ(player.AccountDetails->UnlockedAvatars, (TextList{"avatar_rook", "avatar_ember"}));

  GrantLotsOfEverything(player);
  EXPECT_EQ(GetHardCurrency(player), 1'234'567);
  SetCharacterLevel(player, ALL, 20);
  SetCharacterLevel(player, OWN, 999);
  SetCharacterSlot(player, "charRook", "slot_rook_weapon", 7);
  EXPECT_EQ(player.Characters.GetCount(), 6);
  EXPECT_EQ(GetCharacter(player, "charVesper").Level, 20);
  EXPECT_EQ(GetCharacter(player, "charRook").GetSlotTier(0), 7);
  EXPECT_EQ(GetCharacter(player, "charRook").GetSlotTier(4), 1);
  TryForceUnlockSquad(player, ALL);
  ForceUnlockAllMissions(player);
  EXPECT_TRUE(HasMissionBeenCompleted(*player.Campaign, "mission_bell_3_hard"));
  EXPECT_EQ(ErrorOf([&] { TryForceUnlockCharacter(player, "nobody"); }),
            "Character doesn't exist nobody");

  LockCharacter(player, ALL);
  EXPECT_EQ(player.Characters.GetCount(), 2);
  ResetPlayer(player);
  EXPECT_EQ(account.GetJson(), fresh);
}

}  // namespace
}  // namespace Vantor::TarvoShared
