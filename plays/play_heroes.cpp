// The heroes: how they join, and how the player makes them stronger, by clicks.

#include <gtest/gtest.h>

#include "platform/input/key_code.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/image.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "screens/characters/ability_upgrade_popup_screen.h"
#include "screens/characters/character_rank_up_popup_screen.h"
#include "testing/play/scripted_player.h"
#include "ui/framework/screen_manager.h"
#include "ui/widgets/ui_colors.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {
namespace {

// Plays the hero screens through a ScriptedPlayer and compares what they show with the account
// data behind PlayerMetaUtils. A test that needs items hands them to the services first, then
// calls WaitForStart, and from there on moves by UI paths. Several purchases are confirmed with
// two clicks on one spot, and the amounts left over prove that the price was taken once. Progress
// that must last is read again after WaitForBackend and Restart, in that order. GetHero
// dereferences the lookup directly, so it is meant for heroes whom the account already has.
const TarvoShared::CharacterData& GetHero(std::string_view uid) {
  return *PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
}

/// Gives items to the account that the game is about to create.
void Give(const ScriptedPlayer& player,
          std::initializer_list<std::pair<std::string, int32_t>> items) {
  // Items starts out without a value, so emplace must come before the first Set.
  GrowArgs growth;
  growth.Items.emplace();
  for (const auto& [uid, amount] : items) growth.Items->Set(uid, amount);
  player.GetServices().Grow(std::move(growth));
}

// Follows the field notes through two levels: 2 notes lift charRook from level 1 to 2, then 3 + 1
// more lift the hero to 3, which makes the 6 notes missing at the end.
TEST(Heroes, LevelUpWithFieldNotes) {
  ScriptedPlayer player;
  Give(player, {{"item_cur_xp", 10}});
  player.WaitForStart();
  player.Click("ui_main_menu/collection");
  player.Look("heroes", 1);
  player.Click("ui_character_collection/charRook");
  player.Look("Rook", 3);

  player.Press(KeyCode::RETURN);
  player.Look("field notes", 1);
  // The "+1" stands for a level that the added notes would complete, so it must be absent before
  // any are added and present after two.
  EXPECT_FALSE(player.Sees("+1"));
  EXPECT_EQ(player.Read("ui_character_upgrade/LevelLabel"), "Level 1");
  player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/AddTemplate");
  player.Look("level complete", 1);
  EXPECT_TRUE(player.Sees("+1"));
  // The two notes are added but not spent yet, so this count still includes them. Both later
  // checks subtract from it.
  const int notes = PlayerMetaUtils::GetXpItemAmountOwned();
  const Vector2 use = player.Reach("ui_character_upgrade/ConfirmTemplate");
  player.ClickAt(use);
  // The second click lands where the button was and must not spend any more notes.
  player.ClickAt(use);
  EXPECT_EQ(GetHero("charRook").Level, 2);
  EXPECT_EQ(PlayerMetaUtils::GetXpItemAmountOwned(), notes - 2);
  player.Look("level 2", 1);

  // Only a part of the last field note's experience is needed.
  for (const int count : {3, 1}) {
    player.Click("BtnUseCreditsTemplate");
    for (int i = 0; i < count; i++) player.Click("ui_character_upgrade/AddTemplate");
    player.Click("ui_character_upgrade/ConfirmTemplate");
  }
  // The restart comes after the backend has caught up, so the checks below read what was kept and
  // not what was still in memory.
  player.WaitForBackend();
  player.Restart();
  EXPECT_EQ(GetHero("charRook").Level, 3);
  EXPECT_EQ(PlayerMetaUtils::GetXpItemAmountOwned(), notes - 6);
}

TEST(Heroes, RiseInRankForKeepsakesAndPennies) {
  ScriptedPlayer player;
  // The 20 keepsakes are exactly the price of rank 2, which leaves 0 below. The 100 pennies fall
  // short, so amethyst has to cover the rest.
  Give(player, {{"shard_rook", 20}, {"item_cur_soft", 100}, {"item_cur_hard", 500}});
  player.WaitForStart();
  // Works from the main menu only. Once the popup is closed, the details page is still there, so
  // later openings need just the last of these clicks.
  const auto open_popup = [&] {
    player.Click("ui_main_menu/collection");
    player.Click("ui_character_collection/charRook");
    player.Click("ui_character_details/BtnRankUpTemplate");
  };
  open_popup();
  player.Look("price", 1);
  // The gain appears with an animation at each opening, so it must be hidden in between.
  const Ref<SceneObject> gain =
      Service::GetScreenManager().GetScreen<CharacterRankUpPopupScreen>()->GetRoot()->FindBelow(
          "rank_gain");
  EXPECT_TRUE(gain->IsActive());
  player.Click("ui_template_popup/CloseButton");
  // Gives the popup a moment to close before the same object, held since the first opening, is
  // checked again.
  player.Pass(1);
  EXPECT_FALSE(gain->IsActive());
  player.Click("ui_character_details/BtnRankUpTemplate");
  // Some pennies are missing, and can be bought with amethyst.
  player.Click("ui_character_upgrade/ConfirmIconTemplate");
  player.WaitToSee("ui_generic_alert");
  player.Look("amethyst instead", 1);
  // The alert only asks. Until it is answered, the rank must stay as it was.
  EXPECT_EQ(GetHero("charRook").Rank, 1);
  const Vector2 yes = player.Reach("ui_generic_alert/BtnPrimaryIconTemplate");
  player.ClickAt(yes);
  player.ClickAt(yes);
  player.WaitToSee("ui_celebration_character_rank_up");
  player.Look("rank 2", 1);
  EXPECT_EQ(GetHero("charRook").Rank, 2);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("shard_rook"), 0);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_soft"), 0);
  // The amethyst price is not fixed here, only that something was paid. The exact rest is kept, to
  // be compared after the restart.
  const int amethyst = PlayerMetaUtils::GetInventoryQuantity("item_cur_hard");
  EXPECT_LT(amethyst, 500);
  player.Click("ui_celebration_character_rank_up/ContinueTemplate");
  player.WaitToSee("ui_character_details");

  player.Click("ui_character_details/BtnRankUpTemplate");
  player.Look("no keepsakes", 1);
  player.WaitToSee("You have 0");
  player.WaitForBackend();
  player.Restart();
  EXPECT_EQ(GetHero("charRook").Rank, 2);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_hard"), amethyst);
}

TEST(Heroes, CanImproveTheirAbilitiesUpToTheirLevel) {
  ScriptedPlayer player;
  // Give cannot set a hero's level, so the growth is built by hand. Level 3 is the limit that the
  // weapon will reach, going from tier 1 to 2 to 3.
  GrowArgs growth = {.CharacterLevel = 3};
  growth.Items.emplace();
  growth.Items->Set("upgrade_weapon", 3);
  growth.Items->Set("item_cur_soft", 1000);
  player.GetServices().Grow(std::move(growth));
  player.WaitForStart();
  player.Click("ui_main_menu/collection");
  player.Click("ui_character_collection/charRook");
  // At level 3, this slot is still closed and must name the level that opens it.
  player.Click("ui_character_details/slot_rook_destiny");
  player.WaitToSee("Comes at level 10");

  player.Click("ui_character_details/slot_rook_weapon");
  EXPECT_EQ(player.Read("ui_character_upgrade/SetAmntLabel"),
            "To level 2\nFew shots, and each of them holds. Each level hits harder.");
  player.Click("ui_character_upgrade/AddTemplate");
  player.Look("hammer", 1);
  const int pennies = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
  const Vector2 confirm = player.Reach("ui_character_upgrade/ConfirmIconTemplate");
  player.ClickAt(confirm);
  // One upgrade costs one item and 160 pennies. A second purchase by this click would show in all
  // three checks below.
  player.ClickAt(confirm);
  EXPECT_EQ(GetHero("charRook").GetSlotTier(0), 2);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("upgrade_weapon"), 2);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_soft"), pennies - 160);
  // The popup stays open after an upgrade, so the next one starts right here. It brings tier 3,
  // equal to the hero's level, and a further one must be refused. Of the 3 items, 1 is left.
  player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/ConfirmIconTemplate");
  player.WaitToSee("The hero needs a higher level first");
  player.Look("as high as the level", 1);
  player.Click("ui_template_popup/CloseButton");
  player.Look("improved", 1);
  player.WaitForBackend();
  player.Restart();
  EXPECT_EQ(GetHero("charRook").GetSlotTier(0), 3);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("upgrade_weapon"), 1);
}

TEST(Heroes, TheUpgradePopupShowsTheHerosRoleAndAPalePriceIfItemsAreMissing) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Click("ui_main_menu/collection");
  player.Click("ui_character_collection/charEmber");
  // The second visit shows that the role and the price colour are also right when the popup is
  // opened again.
  for (int visit = 1; visit <= 2; visit++) {
    player.Click("ui_character_details/slot_ember_weapon");
    player.WaitToSee("You have 0");
    player.Pass(1);
    const Ref<SceneObject> popup =
        Service::GetScreenManager().GetScreen<AbilityUpgradePopupScreen>()->GetRoot();
    EXPECT_EQ(popup->FindBelow("CharClassImage")->Get<Image>()->GetSprite()->GetName(),
              "IconRoleCommando");
    const auto confirm = popup->FindBelow("PrimaryIconLargeButton")->Get<VantorButton>();
    // Only the red channel is compared. The visit number in the message tells which opening
    // failed.
    EXPECT_EQ(confirm->Text->GetColor().R, UIUtils::REAL_CURRENCY_COST_COLOR.R) << visit;
    player.Click("ui_template_popup/CloseButton");
    // The next visit must not find the old popup while it is still closing.
    player.WaitUntilGone("ui_character_upgrade");
  }
}

TEST(Heroes, AreNotUpgradedWithoutTheNecessaryItems) {
  ScriptedPlayer player({.TakesPictures = false});
  Give(player, {{"shard_rook", 20}, {"item_cur_soft", 1}, {"item_cur_hard", 1}});
  player.WaitForStart();
  // Another hero uses up all field notes, so that charRook has none to spend. This needs the
  // started account, hence its place after WaitForStart.
  ASSERT_TRUE(PlayerMetaUtils::ApplyXPItemsToCharacter("charEmber",
                                                       PlayerMetaUtils::GetXpItemAmountOwned()));
  player.Click("ui_main_menu/collection");
  player.Click("ui_character_collection/charRook");
  player.Click("BtnUseCreditsTemplate");
  player.WaitToSee("You have no field notes. Missions bring some.");
  player.Click("ui_template_popup/CloseButton");
  player.Click("ui_character_details/slot_rook_weapon");
  player.WaitToSee("You have 0");
  player.Click("ui_template_popup/CloseButton");

  // Pennies are missing, and so is the amethyst for them. The shop sells both.
  player.Click("ui_character_details/BtnRankUpTemplate");
  player.Click("ui_character_upgrade/ConfirmIconTemplate");
  // The first alert offers amethyst for the missing pennies. As 1 amethyst is not enough, a second
  // alert follows, and its button leads to the shop.
  player.Click("ui_generic_alert/BtnPrimaryIconTemplate");
  player.Click("ui_generic_alert/BtnPrimaryTemplate");
  player.WaitToSee("ui_shop");
  EXPECT_FALSE(player.Sees("ui_character_upgrade"));
  EXPECT_EQ(GetHero("charRook").Rank, 1);
  EXPECT_EQ(GetHero("charRook").Level, 1);
  // The whole attempt must be free of charge: the 20 keepsakes would have been enough, yet none
  // may be taken when the pennies cannot be paid.
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("shard_rook"), 20);
}

TEST(Heroes, JoinForEnoughKeepsakes) {
  ScriptedPlayer player;
  Give(player, {{"shard_tansy", 12}});
  player.WaitForStart();
  player.Click("ui_main_menu/collection");
  const Vector2 card = player.Reach("ui_character_collection/charTansy");
  player.ClickAt(card);
  // Joining costs 10 of the 12 keepsakes. The second click must neither pay again nor skip the
  // scene that introduces the hero.
  player.ClickAt(card);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("shard_tansy"), 2);
  player.Look("lights", 1);
  player.WaitToSee("ui_character_info");
  player.Look("Tansy", 1);
  player.Click("ui_character_info/BtnConfirmTemplate");
  player.WaitToSee("ui_character_collection");
  player.Look("joined", 1);
  EXPECT_EQ(GetHero("charTansy").Rank, 1);

  // A hero who is far from joining has a page, too.
  player.Click("ui_character_collection/charOsric");
  player.Look("far away", 2);
  player.WaitToSee("Not met yet");

  // The arrows of the page lead to the next and the previous hero.
  const std::string name = player.Read("ui_character_details/CharNameLabel");
  player.Click("ui_character_details/NextCharButton");
  player.Look("the next", 1);
  EXPECT_NE(player.Read("ui_character_details/CharNameLabel"), name);
  player.Click("ui_character_details/PrevCharButton");
  EXPECT_EQ(player.Read("ui_character_details/CharNameLabel"), name);
}

}  // namespace
}  // namespace Vantor
