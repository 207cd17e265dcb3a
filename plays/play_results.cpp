// What a player sees when a battle is decided: the banner, then the results.

#include <gtest/gtest.h>

#include "battle/flow/campaign_battle_manager.h"
#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "entities/characters/model_locator_component.h"
#include "game/game_service.h"
#include "game/game_view.h"
#include "platform/input/key_code.h"
#include "player_model/model/battle_result.h"
#include "screens/results/battle_end_pve_screen.h"
#include "screens/results/battle_end_pvp_screen.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

// Taps that are meant only to skip an animation go here, so no screen may place a button under
// this point.
constexpr Vector2 kBesideAllButtons = {60, 400};

// Follows one won battle through the banner, the results and the way home. The checks depend on
// that order: each screen is examined first before and then after its animation has run.
TEST(Results, AVictoryShowsItsStarsAndCountsUpStatisticsAndRewards) {
  ScriptedPlayer player;
  player.GetServices().Grow({.CharacterLevel = 8});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  std::vector<int32_t> stars;
  EventObservers events;
  // Registered before the battle is decided, so that the event cannot be missed. Appending rather
  // than assigning makes a second event visible: the list would then hold two entries and differ
  // from the one expected below.
  events.OnClient(EventId::MissionResults, [&](const Boxed<TarvoShared::BattleResult>& battle) {
    stars.push_back(battle.Value.Stars);
  });
  pilot.WaitUntilDecided();

  player.WaitToSee("ui_battle_endvfx/Victory");
  player.Look("banner", 1.4);
  // In a running battle this key opens a dialog with `btn_no`. Here the outcome is fixed, so the
  // dialog must stay closed.
  player.Press(KeyCode::ESCAPE);
  EXPECT_FALSE(player.Sees("btn_no")) << "nothing is left to give up";
  // The comparison counts as 0 or 1. With two or three stars exactly one `star_2` must be on
  // screen, and with one star none.
  EXPECT_EQ(player.Count("ui_battle_endvfx/star_2"),
            pilot.GetBattle().GetBattleResult()->Stars >= 2);
  EXPECT_EQ(stars, std::vector{pilot.GetBattle().GetBattleResult()->Stars}) << "told once";
  player.WaitToSee("ui_battle_end_pve/Victory");
  EXPECT_FALSE(player.Sees("ui_battle_endvfx"));
  // Read before the count starts. The same label must show 6 once the animation is over, so a
  // screen that filled in its final numbers at once would fail here.
  EXPECT_EQ(player.Read("TeamStat1ValueLabel"), "0");
  EXPECT_FALSE(player.Sees("EndRewardsListBox/0")) << "as if he had won nothing";
  player.Look("reveal", 1);
  player.Press(KeyCode::ESCAPE);
  EXPECT_FALSE(player.Sees("btn_no"));
  player.WaitToSee("TextFlyupLabel");
  player.Look("experience", 0.4);

  // Both the results and their first character are dereferenced unchecked, so this needs a decided
  // mission with at least one character update.
  const auto& result = *pilot.GetBattle().GetMissionResults();
  const auto& hero = *result.CharacterUpdates->front();
  EXPECT_EQ(player.Read("TeamStat1ValueLabel"), "6");
  // `std::to_string` writes no thousands separator, while the screen shows 1250 as "1,250". The
  // comparison therefore holds only for rewards below 1000.
  EXPECT_EQ(player.Read("RewardCountLabel#1"), std::to_string(hero.RewardAmountEarned));
  EXPECT_TRUE(player.Sees("CharFullImage"));
  // Registered only now, so that it judges the wipe that leaves the results and not an earlier
  // one.
  events.OnClient(EventId::WipeOutStarted, [] {
    EXPECT_FALSE(GameService::Get().CameraManager->MainWorldCamera.IsEnabled())
        << "the results are wiped away, not the battle";
  });
  pilot.WaitUntilHome();
}

TEST(Results, LeadToTheNextMission) {
  ScriptedPlayer player;
  player.GetServices().Grow(
      {.Level = 20, .HasAllCharacters = true, .CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  player.WaitToSee("ui_main_menu/campaign");
  player.Pass(1);
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  // The first mission is really fought to its end, because its completion is what moves the
  // details screen on. The next one is simulated instead.
  pilot.WaitUntilHome();
  player.Click("BtnChooseTemplate");
  player.Click("ui_mission_details/charVesper/Vesper");
  player.Click("ui_mission_details/BtnSimTemplate");
  // The test starts only `mission_bell_1` by its ID, so the 2 in this title shows that the game
  // itself offered the following mission.
  player.WaitToSee("ui_battle_end_pve/2. Interest on the bridge");
  player.Look("simulated", 3);
  player.Click(MissionPilot::CONTINUE_BUTTON);
  player.Click("ui_dialog_nav_top/HomeButton");
  player.WaitToSee("ui_main_menu/campaign");
}

TEST(Results, ADefeatGivesNoRewards) {
  ScriptedPlayer player;
  player.GetServices().Grow({.CharacterLevel = 3, .HasAllMissions = true});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_demand_3");
  pilot.WaitUntilFighting();
  // From here on the pilot no longer flies, and the battle is left to end in the defeat that the
  // banner confirms.
  pilot.IsFlying = false;
  pilot.WaitUntilDecided();

  player.WaitToSee("ui_battle_endvfx/Defeat");
  player.Look("banner", 1);
  const Entity& fallen = *GameService::GetView().LocalPlayerCharacter.Get();
  const Vector3 feet = EntityUtils::GetEntitySceneObject(fallen)->GetPosition();
  const Vector3 chest = EntityUtils::GetEntityLocators(fallen)->Get("targetChest")->GetPosition();
  // Measuring from the feet makes the height of the ground irrelevant. With feet at 10 and the
  // chest at 10.3 he lies down, but a chest at 11.3 would mean that he is still upright.
  EXPECT_LT(chest.Y - feet.Y, 0.5F) << "he hangs in the air";
  player.WaitToSee("ui_battle_end_pve/Defeat");
  player.Look("results", 8);
  EXPECT_TRUE(player.Sees("TeamStat3ValueLabel")) << "it has a boss";
  // The label is passed again as the message, because a failed `starts_with` would report only
  // "false" and not the text that was shown.
  EXPECT_TRUE(player.Read("SimLabel").starts_with("0 of 2 Auditors.")) << player.Read("SimLabel");
  EXPECT_TRUE(player.Read("RewardTitleLabel").starts_with("Rested in "));
  EXPECT_FALSE(player.Sees("RewardCountLabel"));
  pilot.WaitUntilHome();
  // The expected power is read from the content, so that new balancing does not break the test.
  // The row is the `_hard` one although the plain mission was played.
  const int32_t power = Service::GetContentDatabase().GetInt("mission_demand_3_hard",
                                                             StoryMissionsColumnId::SuggestedPower);
  EXPECT_EQ(player.Read("ui_mission_details/RequiredPowerLabel"), std::to_string(power))
      << "the hardest that is unlocked";
}

TEST(Results, ATapSkipsTheAnimationOfAllLevels) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Pass(2);
  using TarvoShared::MissionEndCharacterUpdates;
  // These initializers go by position, so their order must stay that of the struct's fields. The
  // hero rises two levels, from 3 to 5, to let the tap below skip more than one level-up.
  const auto hero = std::make_shared<MissionEndCharacterUpdates>(MissionEndCharacterUpdates{
      "charEmber", "item_cur_soft", 1250, /*FromXp=*/5, /*ToXp=*/12, /*FromLevel=*/3, 5});
  const auto result = std::make_shared<TarvoShared::MissionEndResult>(
      TarvoShared::MissionEndResult{"mission_bell_2", {{hero}}, "shard_ember", 5});
  int closings = 0;
  // No battle result is passed, as for a mission that was simulated, and the screen then says that
  // the heroes managed alone. The last argument selects victory; the defeat test below passes
  // false.
  const OwnedScreen<BattleEndPveScreen> screen =
      CreateScreen<BattleEndPveScreen>([&] { ++closings; }, nullptr, result, true);
  screen->Open();
  player.WaitToSee("CharFullImage");
  // Opening the screen does not start its animations. Until `TryStartAnimations` is called, the
  // player must not be able to continue.
  EXPECT_FALSE(
      screen->GetElements().GetBtnContinueTemplate().GetInstance().GetPrimaryButton().IsEnabled());

  screen->TryStartAnimations();
  player.WaitToSee("They managed without you.");
  // The first tap ends only the part about the battle, so the level must still be the old one
  // afterwards. The pause gives the next part time to begin before the second tap.
  player.ClickAt(kBesideAllButtons);
  player.Pass(ScriptedPlayer::REACTION_SECONDS);
  EXPECT_EQ(player.Read("ui_battle_end_pve/LevelLabel"), "Level 3") << "that was for the battle";
  // This one tap has to jump over level 4 as well and land on the final values of the levels, the
  // experience and both rewards.
  player.ClickAt(kBesideAllButtons);
  player.Look("simulated", 0.5);
  EXPECT_EQ(player.Read("ui_battle_end_pve/LevelLabel"), "Level 5");
  EXPECT_EQ(player.Read("ui_battle_end_pve/XpLabel"), "+12");
  EXPECT_EQ(player.Read("RewardCountLabel#1"), "1,250");
  EXPECT_EQ(player.Read("RewardCountLabel#2"), "5");

  player.Click(MissionPilot::CONTINUE_BUTTON);
  // The second click reaches a screen that is already closing. It must not run the callback again,
  // so `closings` stays at 1.
  player.Click(MissionPilot::CONTINUE_BUTTON);
  EXPECT_EQ(closings, 1);
}

TEST(Results, ShowABonusInItsOwnRow) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Pass(2);
  const auto hero = std::make_shared<TarvoShared::MissionEndCharacterUpdates>();
  hero->CharacterUid = "charEmber";
  hero->RewardUidEarned = "shard_ember";
  hero->RewardAmountEarned = 3;
  const auto result = std::make_shared<TarvoShared::MissionEndResult>(
      TarvoShared::MissionEndResult{"mission_bell_2", {{hero}}, "shard_ember", 5});
  const OwnedScreen<BattleEndPveScreen> screen =
      CreateScreen<BattleEndPveScreen>([] {}, nullptr, result, true);
  screen->Open();
  screen->TryStartAnimations();
  player.WaitToSee("RewardCountLabel");
  player.Pass(ScriptedPlayer::REACTION_SECONDS);
  player.ClickAt(kBesideAllButtons);
  player.Pass(1);
  // Hero and mission both give `shard_ember` here. The amounts must stay apart as 3 and 5 and not
  // be merged into 8.
  EXPECT_EQ(player.Read("RewardCountLabel#1"), "3");
  EXPECT_EQ(player.Read("RewardCountLabel#2"), "5");
}

TEST(Results, ADefeatShowsHowLongTheHeroRestsUnlessTheMissionProvidedHim) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Pass(2);
  const auto hero = std::make_shared<TarvoShared::MissionEndCharacterUpdates>();
  hero->CharacterUid = "charRook";
  // Only the mission differs between the two rounds. The `_canon` one provides the hero itself, so
  // the player's own hero does not need to rest.
  for (const bool is_lent : {false, true}) {
    const auto result = std::make_shared<TarvoShared::MissionEndResult>();
    result->MissionUid = is_lent ? "mission_bell_1_canon" : "mission_bell_1";
    result->CharacterUpdates = {{hero}};
    // An empty battle result is passed instead of a null one, because this mission counts as
    // fought and not as simulated.
    const OwnedScreen<BattleEndPveScreen> screen = CreateScreen<BattleEndPveScreen>(
        [] {}, std::make_shared<TarvoShared::BattleResult>(), result, false);
    screen->Open();
    screen->TryStartAnimations();
    player.WaitToSee("ui_battle_end_pve/Defeat");
    // In the second round the title must be absent, and that says something only after it has had
    // time to appear.
    player.Pass(3);
    EXPECT_EQ(player.Sees("RewardTitleLabel"), !is_lent);
  }
}

TEST(Results, ShowTheGainsOfEachHeroOfAnArenaTeam) {
  ScriptedPlayer player;
  player.GetServices().Grow({.HasAllCharacters = true});
  player.WaitForStart();
  player.Pass(2);
  using TarvoShared::ArenaEndCharacterUpdates;
  using TarvoShared::BattleCharacterStats;
  const auto own = std::make_shared<TarvoShared::BattleResult>();
  own->Stars = 1;
  own->Stats.emplace();
  for (const char* uid : {"charEmber", "charTansy"}) {
    own->Stats->push_back(
        std::make_shared<BattleCharacterStats>(BattleCharacterStats{.CharacterUid = uid}));
  }
  // Lists the heroes in another order than `own`.
  const auto arena = std::make_shared<TarvoShared::ArenaEndResult>();
  arena->CharacterUpdates.emplace();
  for (const auto& [uid, level] : {std::pair("charTansy", 7), std::pair("charEmber", 4)}) {
    // Only the hero at level 7 is eligible, which is why exactly one "Bonus" is expected at the
    // end.
    arena->CharacterUpdates->push_back(std::make_shared<ArenaEndCharacterUpdates>(
        ArenaEndCharacterUpdates{.CharacterUid = uid,
                                 .FromLevel = level,
                                 .ToLevel = level,
                                 .RewardEligible = level == 7}));
  }
  arena->CurrencyEarned = 30;
  // Players can lose rating without a defeat: by a draw with a weaker opponent.
  arena->TrophiesEarned = -5;
  arena->IsBeyondLimit = true;
  const auto other = std::make_shared<TarvoShared::BattleResult>();
  // This flag makes the screen add "has left" to the opponent's name.
  other->PlayerQuit = true;
  const auto opponent = std::make_shared<TarvoShared::OpponentMatchmakingInfoResult>();
  opponent->OpponentName = "Mrs Thimble";
  const OwnedScreen<BattleEndPvpScreen> screen =
      CreateScreen<BattleEndPvpScreen>([] {}, own, other, opponent, arena);
  screen->Open();
  screen->TryStartAnimations();
  player.WaitToSee("ui_battle_end_pvp/Victory");
  player.Look("arena", 1);
  EXPECT_TRUE(player.Read("RewardTitleLabel").starts_with("You have won so often"));
  const BattleEndPvpElements& elements = screen->GetElements();
  EXPECT_EQ(elements.GetOpponentNameLabel().GetText(), "Mrs Thimble has left");
  // The cards follow the order of `own`, Ember before Tansy, and find their gains by
  // `CharacterUid`. Matching by position would show level 7 first and level 4 second.
  EXPECT_EQ(elements.GetLevel1Label().GetText(), "Level 4");
  EXPECT_EQ(elements.GetTeamCardsTeamMember2Xp2XpStats3Level3Label().GetText(), "Level 7");
  player.WaitToSee("Bonus");
  player.Look("bonus", 0.5);
  EXPECT_EQ(player.Count("Bonus"), 1);
  EXPECT_TRUE(player.Sees("BattleRewardsListBox/-5"));
}

}  // namespace
}  // namespace Vantor
