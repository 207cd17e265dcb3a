// The growth of accounts: a year of three simulated players, whose battles have random results, and
// the campaign of a new player, battle by battle, without purchases.

#include <gtest/gtest.h>

#include <algorithm>
#include <iostream>
#include <ranges>

#include "backend/client/connection/tarvo_context.h"
#include "battle/flow/campaign_battle_manager.h"
#include "content/configs/pref_constants.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/utils/sim_rand.h"
#include "game/game_service.h"
#include "platform/system/preferences.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/rest_rules.h"
#include "testing/deal_search.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/simulated_player.h"

namespace Vantor {
namespace {

using TarvoShared::CharacterData;

int GetPower(const std::string& hero) {
  return PlayerMetaUtils::GetTotalMissionCharacterPower(hero);
}

/// Spends what the account has on one hero, as the popups of his page do.
void Improve(const std::string& hero) {
  const auto get = [&] { return PlayerMetaUtils::GetCharacterDataIfUnlocked(hero); };
  const auto can_pay_for_rank = [&] {
    using namespace TarvoShared::CharacterStatsUtils;
    return PlayerMetaUtils::HasEnoughResources("item_cur_soft",
                                               GetRankCurrencyCost(GetRankUid(get()->Rank + 1)));
  };
  while (CharacterDataUtils::CanRankUp(get().get()) && can_pay_for_rank() &&
         PlayerMetaUtils::RankUpCharacter(hero)) {
  }
  int32_t next_level_xp = 0;
  while (CharacterDataUtils::HasNextLevel(get().get(), next_level_xp) &&
         PlayerMetaUtils::HasEnoughXpItems(1)) {
    PlayerMetaUtils::ApplyXPItemsToCharacter(hero, 1);
  }
  for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
    while (true) {
      const int tier = get()->GetSlotTier(slot);
      const std::string item = PlayerMetaUtils::GetOwnedCharacterUpgradeItem(hero, slot);
      if (tier == 0 || tier >= get()->Level || item.empty() ||
          !PlayerMetaUtils::HasEnoughResources(
              "item_cur_soft", PlayerMetaUtils::GetCharacterSlotUpgradeCost(hero, slot)) ||
          !PlayerMetaUtils::UpgradeCharacterSlot(hero, slot, item)) {
        break;
      }
    }
  }
}

/// A player who fights with one hero, and repeats older missions only when necessary.
class Newcomer {
 public:
  Newcomer(ScriptedPlayer& player, std::string hero)
      : player_(player), pilot_(player), hero_(std::move(hero)) {}

  /// Plays until the mission is won; false if the player gets stuck. Prints the details for
  /// balancing.
  bool Win(const std::string& mission) {
    const int needed =
        Service::GetContentDatabase().GetInt(mission, StoryMissionsColumnId::SuggestedPower);
    int errands = 0;
    for (int tries = 0; tries < 40; tries++) {
      Collect();
      Improve(hero_);
      if (PlayerMetaUtils::IsMissionUnlocked(mission) && GetPower(hero_) >= needed &&
          Play(mission)) {
        std::cout << Format(
            "{0}: power {1} of {2}, level {3}, {4} errands, day {5:F1}\n", mission, GetPower(hero_),
            needed, PlayerMetaUtils::GetCharacterDataIfUnlocked(hero_)->Level, errands, days_);
        errands_ += errands;
        won_.push_back(mission);
        return true;
      }
      if (won_.empty()) return false;
      errands++;
      Play(FindErrand(mission));
    }
    std::cout << Format("{0}: power {1} of {2} after {3} errands\n", mission, GetPower(hero_),
                        needed, errands);
    return false;
  }

  /// How many other missions the player had to play to win those given to `Win`.
  int GetErrands() const { return errands_; }

 private:
  /// A mission that unlocks `mission`, or else one to repeat for its rewards.
  std::string FindErrand(const std::string& mission) const {
    const auto needed = Service::GetContentDatabase().GetStringArray(
        mission, StoryMissionsColumnId::MissionDependencies);
    const auto stars = Service::GetContentDatabase().GetIntArray(
        mission, StoryMissionsColumnId::MissionStarDependencies);
    for (size_t i = 0; i < needed.size(); i++) {
      if (PlayerMetaUtils::GetMissionStars(needed[i]) < stars[i]) return std::string(needed[i]);
    }
    // The last mission won that gave keepsakes of the player's hero, if any.
    const auto found = std::ranges::find_if(won_ | std::views::reverse, [&](const auto& won) {
      return Service::GetContentDatabase().GetString(
                 won, StoryMissionsColumnId::RecommendedCharacterId) == hero_;
    });
    return found == won_.rend() ? won_.back() : *found;
  }

  void Collect() {
    PlayerMetaUtils::TryClaimDailyCrate();
    for (const auto& [uid, progress] : PlayerMetaUtils::GetAvailablePersistentOperations()) {
      if (PlayerMetaUtils::IsOperationReadyToCollect(uid)) {
        PlayerMetaUtils::ClaimPersistentOperations(uid);
      }
    }
    for (const auto& [uid, progress] : PlayerMetaUtils::GetAvailableDailyOperations()) {
      if (PlayerMetaUtils::IsOperationReadyToCollect(uid)) {
        PlayerMetaUtils::ClaimDailyOperations(uid);
      }
    }
  }

  /// Returns whether the player has won. A tired hero first gets broth, or rests for half a day.
  bool Play(const std::string& mission) {
    const auto hero = PlayerMetaUtils::GetCharacterDataIfUnlocked(hero_);
    if (!PlayerMetaUtils::IsCharacterRewardEligible(hero.get())) {
      if (PlayerMetaUtils::GetEnergy() >= TarvoShared::GetCharacterHealCost(*hero)) {
        PlayerMetaUtils::HealCharacter(hero_, "curve");
      } else {
        days_ += 0.5;
        // Minute by minute, so that the clocks of game and services stay close.
        for (int minute = 0; minute < 12 * 60; minute++) player_.Step(60);
      }
    }
    // Each run of the test has the same fights, but a repeated mission gets a new one.
    Service::GetSim().GetSimRand().SetSeed({7, ++fights_});
    MissionPilot::Start(mission, {hero_});
    pilot_.WaitUntilFighting();
    pilot_.WaitUntilDecided();
    const TarvoShared::BattleResult result = *pilot_.GetBattle().GetBattleResult();
    const int stars = result.Stars;
    pilot_.WaitUntilHome();
    std::cout << Format(
        "  {0}: {1} stars, power {2}, tiers {3}, {4} s left after {5:F0} s, {6} defeated\n",
        mission, stars, GetPower(hero_),
        PlayerMetaUtils::GetCharacterDataIfUnlocked(hero_)->GetTotalUpgradeValue(),
        result.TimeRemaining, result.ElapsedTime / 1000.0, result.UnitsDefeated);
    return stars > 0;
  }

  ScriptedPlayer& player_;
  MissionPilot pilot_;
  const std::string hero_;
  std::vector<std::string> won_;
  int errands_ = 0;
  uint32_t fights_ = 0;
  double days_ = 0;
};

/// Completes the campaign with one hero, in an order that suits his growth.
void PlayThrough(const std::string& hero, int most_errands) {
  // The contents of crates depend on the time, which is the same in each run, and on the player's
  // id, which is set here.
  const TemporaryFolder folder;
  TestServices services(folder.GetPath(), {.Arguments = {"--adopt-unknown"}});
  ScriptedPlayer player({.TakesPictures = false, .Services = &services});
  player.Step();  // The settings exist now, but the account has not been requested yet.
  Preferences::SetText(PrefConstants::GetPlayerIdPref(), "newcomer");
  Preferences::SetText(PrefConstants::GetPlayerSecretPref(), "secret");
  player.WaitForStart();
  ASSERT_EQ(GameService::Get().TarvoContext->PlayerId, "newcomer");
  Newcomer newcomer(player, hero);
  for (const char* mission :
       {"mission_bell_1", "mission_bell_2", "mission_bell_3", "mission_demand_1",
        "mission_demand_2", "mission_bell_1_hard", "mission_demand_3", "mission_bell_2_hard",
        "mission_bell_3_hard", "mission_demand_1_hard", "mission_demand_2_hard",
        "mission_demand_3_hard"}) {
    ASSERT_TRUE(newcomer.Win(mission)) << mission;
  }
  EXPECT_LE(newcomer.GetErrands(), most_errands);
}

TEST(Curve, NoPlayerIsStuckOnAnyDayOfAYear) {
  using namespace TarvoShared;
  for (const PlayStyle& style : {PlayStyle::BEGINNER, PlayStyle::REGULAR, PlayStyle::EAGER}) {
    SimulatedPlayer player(style);
    std::cout << "\n" << SimulatedPlayer::GetTitles() << "\n";
    for (const int day : {1, 3, 7, 14, 30, 60, 90, 180, 365}) {
      while (player.GetDay() < day) player.PlayDay();
      std::cout << player.Describe() << "\n";
    }
    EXPECT_EQ(player.GetDaysStuck(), 0);
  }
}

TEST(Curve, ADayWithBattlesPaysMoreThanOneWithout) {
  for (const int day : {1, 7, 30, 90, 180}) {
    const auto money = TarvoShared::MoneyOfADay::Compare(day, /*moments=*/300);
    std::cout << Format(
        "after {0,3} days a day brings {1:F0} pennies by play, {2:F0} by clicking\n", day,
        money.ByPlaying, money.ByClicking);
    EXPECT_EQ(money.EndlessGain, "");
    EXPECT_LT(money.ByClicking, money.ByPlaying);
  }
}

TEST(Curve, EmberCompletesTheCampaignWithoutPurchases) { PlayThrough("charEmber", 24); }
TEST(Curve, RookCompletesTheCampaignWithoutPurchases) { PlayThrough("charRook", 24); }

}  // namespace
}  // namespace Vantor
