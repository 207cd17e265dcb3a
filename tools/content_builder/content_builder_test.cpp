/*
 * Tests BuildContent on small source folders that the tests write themselves. A test writes tables
 * with Write, runs Build and looks at the returned texts of the problems, where an empty list
 * means that the build succeeded. Some tests then read the output back, as sheets in a
 * ContentDatabase or as plain files, while others expect certain problems. The number behind a
 * table's name in a problem is the line in the written text, counted from 1 and with empty lines,
 * so adding a line to a table shifts the expected numbers.
 */
#include "content_builder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "assets/file_manifest.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/world_sheets.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "testing/test_application.h"
#include "testing/test_content.h"

namespace Vantor {
namespace {

using Pellix::Files;

class ContentBuilderTest : public testing::Test, protected TestContent {};

// Two tables for Characters give one sheet: vesper has its speed from the first and its role from
// the second. The text also has a byte order mark, a remark, a line that ends with a carriage
// return, and escaped separators.
TEST_F(ContentBuilderTest, MergesTheTablesOfASheet) {
  Write("patches/base/heroes.table",
        "\uFEFF# Who fights.\n"
        "[Characters] | Name          | MovementSpeed | Tags\n"
        "rook         | Rook \\| Co.,  | 4.5           | big, slow\\, very\n"
        "             | locks\n"
        "vesper       |               | 6\n"
        "\n"
        "[Characters] | Role | StartingSlotLevels\n"
        "vesper       | sentinel | 1, -2\r\n"
        "[Interactables: entries] | Tags | NotificationTimes\n"
        "lever                    | gate | 90\n"
        "                         | boot\n"
        "\n"
        "[Tags]\nbig\nslow, very\ngate\nboot\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadSheets("patches/assetbundles/android/base.json.qvy")));
  using Columns = CharactersColumnId;
  // A line that starts with an empty cell goes on with the row above, so "Rook | Co.," and "locks"
  // become one text.
  EXPECT_EQ(content.GetString("rook", Columns::Name), "Rook | Co., locks");
  EXPECT_EQ(content.GetStringArray("rook", Columns::Tags)[1], "slow, very");
  EXPECT_EQ(content.GetStringArray("lever", InteractablesColumnId::Tags)[1], "boot");
  // In a table with ": entries", each line adds an entry to the lists of the row. The second line
  // of lever has no NotificationTimes, and its entry becomes 0 instead of shortening the list.
  EXPECT_EQ(content.GetIntArray("lever", InteractablesColumnId::NotificationTimes)[1], 0);
  EXPECT_EQ(content.GetFloat("vesper", Columns::MovementSpeed), 6);
  EXPECT_EQ(content.GetString("vesper", Columns::Role), "sentinel");
  EXPECT_EQ(content.GetIntArray("vesper", Columns::StartingSlotLevels)[1], -2);
}

// fair starts on 2026-06-20 and again every 28 days, before and after that date. Copies get a uid
// with their date, such as fair_20260718, and their end moves along: June 27 becomes July 25.
TEST_F(ContentBuilderTest, RepeatsPeriodicRowsFrom2025To2045) {
  Write("patches/base/shop.table",
        "[ItemContainers]\nbox\n\n[StoreBundles]\ncoin\njam\n\n"
        "[StoreBundles] | StartTime | EndTime\n"
        "fair | 2026-06-20T00:00:00.000 every 28 days | 2026-06-27T00:00:00.000\n"
        "\n[StoreBundles] | Items\nfair | box\n"
        "\n[Stores: entries] | StoreContent | StorePrice\n"
        "stall | jam | 1\n | fair | 2\n | coin | 3\n"
        "\n[Stores: entries] | LimitedTimeStart\n"
        "stall | 0\n | 2026-06-20T00:00:00.000 every 28 days\n | 0\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadSheets("patches/assetbundles/android/base.json.qvy")));
  using Bundles = StoreBundlesColumnId;
  EXPECT_EQ(content.GetString("fair", Bundles::EndTime), "2026-06-27T00:00:00.000");
  EXPECT_EQ(content.GetString("fair_20260718", Bundles::EndTime), "2026-07-25T00:00:00.000");
  EXPECT_EQ(content.GetString("fair_20260718", Bundles::Items), "box");
  const size_t count = content.GetRows(SheetId::StoreBundles).size();
  // From 2025-01-04 to the end of 2045 there are 274 starts, 28 days apart. One of them is fair
  // itself, the others are its 273 copies, and coin and jam make 276 rows.
  EXPECT_EQ(count, 276U);

  // The store's lists have an entry for each repetition, besides the one in the source.
  const auto offers = content.GetStringArray("stall", StoresColumnId::StoreContent);
  const auto prices = content.GetIntArray("stall", StoresColumnId::StorePrice);
  const auto starts = content.GetStringArray("stall", StoresColumnId::LimitedTimeStart);
  ASSERT_EQ(offers.size(), count);
  EXPECT_EQ(offers[0], "jam");
  EXPECT_EQ(offers[1], "fair");
  EXPECT_EQ(offers.back(), "coin");
  EXPECT_EQ(prices.back(), 3);
  // The lists run in parallel: the index of the copy in one list finds its price and its start in
  // the others.
  const auto july = std::ranges::find(offers, "fair_20260718") - offers.begin();
  EXPECT_EQ(prices[july], 2);
  EXPECT_EQ(starts[july], "2026-07-18T00:00:00.000");
}

// Only the group fair has a repeated time. A loot list belongs to it by its name, fair-crate, and
// is copied under the name of each copy of the group.
TEST_F(ContentBuilderTest, RepeatsTheLootListsOfARepeatedGroup) {
  Write("patches/base/loot.table",
        "[ItemContainers]\nbox\n\n[LootListGroups] | StartTime\n"
        "fair | 2026-06-20T00:00:00.000 every 28 days\n"
        "\n[LootLists: entries] | Item | Quantity | Weight\nfair-crate | box | 5 | 1\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadSheets("patches/assetbundles/android/base.json.qvy")));
  EXPECT_TRUE(content.HasUid(SheetId::LootLists, "fair-crate"));
  EXPECT_TRUE(content.HasUid(SheetId::LootLists, "fair_20260718-crate"));
}

TEST_F(ContentBuilderTest, ChangesTheVersionsOfChangedFilesEvenInAFreshBuild) {
  // Deletes the output first, so that a version can't come from an earlier manifest but only from
  // the content. A lambda that returns a value can't use ASSERT_EQ, hence EXPECT_EQ.
  const auto get_versions = [&] {
    std::filesystem::remove_all(GetOutput());
    EXPECT_EQ(Build(), std::vector<std::string>());
    const std::string folder = GetOutput() + "/content/";
    const auto manifest = Pellix::IFileManifest::Parse(Files::ReadAll(folder + "manifest.json"));
    const auto get = [&](const std::string& name) {
      return manifest->Find("patches/assetbundles/android/" + name + ".json.qvy.assetbundle")
          ->Version;
    };
    return std::tuple(Files::ReadAll(folder + "version"), get("base"), get("loot"));
  };
  Write("patches/base/a.table", "[Characters] | Role\nrook | sentinel\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | sentinel\n");
  const auto [old_whole, old_base, old_loot] = get_versions();
  Write("patches/loot/a.table", "[Characters] | Role\nrook | operative\n");
  const auto [whole, base, loot] = get_versions();
  // Only loot has changed: its version and that of the whole content must differ, while base must
  // keep its version.
  EXPECT_NE(whole, old_whole);
  EXPECT_EQ(base, old_base);
  EXPECT_NE(loot, old_loot);
}

TEST_F(ContentBuilderTest, WritesOnlyChangedFiles) {
  namespace fs = std::filesystem;
  Write("patches/base/a.table", "[Characters] | Role\nrook | sentinel\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | sentinel\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  // All files are dated back by an hour. A file that the second build writes then stands out even
  // if both builds fall within one tick of the file system's clock.
  const fs::file_time_type long_ago = fs::file_time_type::clock::now() - std::chrono::hours(1);
  for (const auto& file : fs::recursive_directory_iterator(GetOutput())) {
    fs::last_write_time(file, long_ago);
  }

  // A remark doesn't reach the output, so base comes out with the same content and must not be
  // written, although its source has changed.
  Write("patches/base/a.table", "# Only a remark.\n[Characters] | Role\nrook | sentinel\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | operative\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  std::vector<std::string> written;
  for (const auto& file : fs::recursive_directory_iterator(GetOutput())) {
    // Other files are left out, such as the manifest with the versions, which changes along with
    // loot.
    if (file.path().extension() != ".assetbundle") continue;
    if (file.last_write_time() > long_ago) written.push_back(file.path().filename());
  }
  EXPECT_EQ(written, std::vector<std::string>{"loot.json.qvy.assetbundle"});
}

TEST_F(ContentBuilderTest, ArtCanOnlyUseBundlesListedInItsNeedsSheet) {
  const Pellix::TestApplication application;
  const std::string lamp = "[Objects]\nlamp\n\n[MeshRenderer] | Materials\nlamp | brass\n";
  Write("art/metals/all.table", "[Materials] | Shader\nbrass | Pellix/Lit\n");
  Write("art/lamps/all.table", lamp);
  // The lamp uses a material from another folder. Without [Needs], this is the one problem of the
  // build.
  EXPECT_EQ(Build().size(), 1U);
  Write("art/lamps/all.table", lamp + "\n[Needs]\nmetals\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  // The bundle of dependencies ends with a line for each art bundle, followed by the bundles it
  // needs: lamps needs metals, and metals needs none.
  const Pellix::Bytes list =
      Files::ReadAll(GetOutput() + "/content/assets/assetbundles/android/android");
  EXPECT_TRUE(Pellix::AsText(list).ends_with(
      "lamps.hd.assetbundle\tmetals.hd.assetbundle\nmetals.hd.assetbundle\n"));
}

TEST_F(ContentBuilderTest, ReportsAllProblemsAtOnceAndWritesNothing) {
  Write("patches/base/heroes.table",
        "[Characters] | MovementSpeed | CharacterType | Avatar | DisplayNameStringId\n"
        "             | 1\n"
        "rook         | fast          | Humanoid      | me     | name_rook\n"
        "vesper       | 1             | Human         |        | name_vesper | more\n"
        "vesper       | 2             | Humanoid\n"
        "\n"
        "[Heroes] | Name\n"
        "\n"
        "[Characters] | Nmae  | UsesCover\n"
        "ember        | Ember | yes\n"
        "\n"
        "rook | Rook\n"
        "\n"
        "[Squads] | Characters\n"
        "geese    | ember\n");
  // The patch folder base exists, so Finish crosses base off; no file is made for lost.
  Write("embedded_bundles", "# Shipped.\nbase\nlost\n");
  Write("embedded_strings/en-US/all.table", "[Strings] | Text\nname_geese | Goose\n");
  Write("strings/en-US/all.table",
        "[Strings]   | Text\n"
        "name_rook   | Rook\n"
        "name_vesper | Vesper of {0}\n"
        "name_geese  | {0} geese\n"
        "HELP_URL    |\n");
  // The byte E4 is a letter in Latin-1, but followed by an "n" it is not valid UTF-8.
  Write("strings/de-DE/all.table",
        "[Strings]   | Text\n"
        "name_vesper | Vesper\n"
        "name_geese  | {0,2} G\xE4nse\n");
  // The misspelled ending must be reported, since otherwise the table would silently be missing.
  // The copy of an editor, with its "~", must not be.
  Write("patches/base/squads.tabel", "");
  Write("patches/base/heroes.table~", "What an editor has left.");
  const std::string table = "patches/base/heroes.table:";
  EXPECT_EQ(
      Build(),
      (std::vector<std::string>{
          table + "4: there are more cells than columns",
          table + "12: a table must begin with the name of its sheet in brackets",
          table + "2: the row has no uid",
          table + "3: MovementSpeed of rook in Characters: \"fast\" is no number",
          table + "4: CharacterType of vesper in Characters: \"Human\" is none of Mechoid, "
                  "Humanoid, Walker, Ship",
          table + "5: MovementSpeed of vesper in Characters: the cell has been set before, in " +
              table + "4",
          table + "7: there is no sheet named Heroes",
          table + "9: Characters has no column named Nmae",
          table + "10: UsesCover of ember in Characters: \"yes\" is neither true nor false",
          "strings/de-DE/all.table:3: the text must be UTF-8",
          "strings/en-US/all.table:2: de-DE lacks the text name_rook",
          "strings/en-US/all.table:3: name_vesper takes other arguments than in de-DE",
          "de-DE: the language has strings but no embedded_strings",
          "strings/en-US/all.table:4: name_geese is an embedded text already, which the game "
          "would keep",
          table + "3: Avatar of rook in Characters: there is no \"me\" in Avatars",
          table + "15: geese in Squads: there is no \"description_geese\" in Strings",
          "embedded_bundles: there is no file lost",
          "patches/base/squads.tabel: nothing is built from a file of this kind in this folder"}));
  // BuildContent calls PackContent only without problems, so not even the folder exists.
  EXPECT_FALSE(Files::Exists(GetOutput()));
}

// Both files set the same cells for rook, ember and dart, yet one problem is expected in place of
// one for each cell. It points at the first repeated cell and explains that a copied file needs
// new names for its rows.
TEST_F(ContentBuilderTest, ReportsADuplicateFileOnce) {
  for (const char* name : {"a", "b"}) {
    Write(Pellix::Format("patches/base/{0}.table", name),
          "[Characters] | MovementSpeed\nrook | 1\nember | 2\n\n"
          "[Projectiles] | DamageType\ndart | Scripted\n\n"
          "[Projectiles: entries] | StartRotationAngles\ndart | 0\n | 90\n | 0\n");
  }
  const std::vector<std::string> problems = Build();
  EXPECT_EQ(problems[0],
            "patches/base/b.table:2: MovementSpeed of rook in Characters: the cell has been set "
            "before, in patches/base/a.table:2; if one file is a copy of the other, all its rows "
            "need new names");
  EXPECT_EQ(problems.size(), 1U);
}

TEST_F(ContentBuilderTest, RefusesAMissingFolder) {
  EXPECT_EQ(Build(), std::vector{GetSource() + ": there is no such folder"});
}

TEST_F(ContentBuilderTest, RequiresTheTextsAndConstantsThatTheCodeUses) {
  Write("strings/en-US/a.table", "[Strings] | Text\nOK | Yes\n");
  Write("embedded_strings/en-US/a.table", "[Strings] | Text\nCANCEL | No\n");
  Write("patches/base/a.table", "[GameConstants] | Value\nHEAL_HARD_COST | 3\n");
  Problems problems;
  // Calls BuildContent itself, with is_whole at its default of true, so that AskForRowsOfProgram
  // asks for the rows.
  BuildContent(GetSource(), GetOutput(), problems);
  // True if exactly one problem says that `id` is missing in `sheet`, with a place under "src/",
  // as AskForRowsOfProgram gives it. The id occurs twice in the text: as the row of the place and
  // as the missing uid.
  const auto lacks = [&](const std::string& id, const std::string& sheet) {
    const std::string problem = Pellix::Format(": {0}: there is no \"{0}\" in {1}", id, sheet);
    return std::ranges::count_if(problems.GetTexts(), [&](const std::string& text) {
             return text.starts_with("src/") && text.ends_with(problem);
           }) == 1;
  };
  EXPECT_FALSE(lacks("OK", "Strings"));
  // A text that is only in embedded_strings is enough, since both kinds of strings add their rows
  // to the same references.
  EXPECT_FALSE(lacks("CANCEL", "Strings"));
  EXPECT_TRUE(lacks("RELOAD", "Strings"));
  EXPECT_FALSE(lacks("HEAL_HARD_COST", "GameConstants"));
  EXPECT_TRUE(lacks("HEAL_ENERGY_COST", "GameConstants"));
}

TEST_F(ContentBuilderTest, FindsConstantsThatNameMissingRowsOrHaveBadCounts) {
  Write("patches/base/a.table",
        "[InventoryItems] | Type\ncoin\n\n"
        "[GameConstants] | Value\nPVP_REWARD_UID | coin\nDAILY_RIVAL_REWARD_UID | coyn\n"
        "PLAYER_INIT_RESOURCES_LIST | coin:some, gem:2\nSOFT_CURRENCY |\n");
  std::vector<std::string> problems = Build();
  std::erase_if(problems, [](const std::string& text) {
    return text.find("in GameConstants") == std::string::npos;
  });
  const std::string place = "patches/base/a.table:";
  EXPECT_EQ(
      problems,
      (std::vector{
          place +
              "7: PLAYER_INIT_RESOURCES_LIST in GameConstants: \"coin:some\" has no whole number "
              "behind its colon",
          place + "6: DAILY_RIVAL_REWARD_UID in GameConstants: there is no \"coyn\" in "
                  "InventoryItems",
          place + "7: PLAYER_INIT_RESOURCES_LIST in GameConstants: there is no \"gem\" in "
                  "InventoryItems"}));
}

TEST_F(ContentBuilderTest, RefusesUnreadableConstantsAndNegativeTimes) {
  // Some values must pass: -0.4 is allowed because DAMAGE_TEXT_CRIT is no time by its name,
  // "False" may begin with a capital, and LOGIN_ENERGY_REWARD_TIMES holds two good times.
  Write("patches/base/a.table",
        "[GameConstants] | Value\n"
        "DAILY_RIVAL_REFRESH_SECS | 600s\nDAILY_RIVAL_UNLOCK_LEVEL | 1.5\n"
        "HEALTH_BAR_UPDATE_DELAY | -1\nCRIT_TEXT_DELAY | nan\nBLOOM_ENABLED | yes\n"
        "DAILY_CRATE_REWARD_TIMES | 8:00, noon\n"
        "HEAL_HARD_COST | 3\nDAMAGE_TEXT_CRIT | -0.4\nSHADER_LOD_ENABLED | False\n"
        "LOGIN_ENERGY_REWARD_TIMES | 8:00, 18:00\n");
  std::vector<std::string> problems = Build();
  std::erase_if(problems, [](const std::string& text) { return !text.starts_with("patches/"); });
  EXPECT_EQ(
      std::set(problems.begin(), problems.end()),
      (std::set<std::string>{
          "patches/base/a.table:2: DAILY_RIVAL_REFRESH_SECS in GameConstants: \"600s\" is no "
          "whole number",
          "patches/base/a.table:3: DAILY_RIVAL_UNLOCK_LEVEL in GameConstants: \"1.5\" is no "
          "whole number",
          "patches/base/a.table:4: HEALTH_BAR_UPDATE_DELAY in GameConstants: \"-1\" is below 0",
          "patches/base/a.table:5: CRIT_TEXT_DELAY in GameConstants: \"nan\" is no number",
          "patches/base/a.table:6: BLOOM_ENABLED in GameConstants: \"yes\" is neither true nor "
          "false",
          "patches/base/a.table:7: DAILY_CRATE_REWARD_TIMES in GameConstants: \"8:00, noon\" is "
          "no time of day like 18:00"}));
}

TEST_F(ContentBuilderTest, RefusesRewardsThatNobodyCanUseOrReach) {
  // box is the content of the item chest, while the table below puts chest into box; thus each
  // holds the other. Three heroes are collectible, and a new player has two of them, rook and
  // ember.
  Write(
      "patches/base/a.table",
      "[InventoryItems] | Type | ItemRefUid\ncoin\nchest | Chest | box\n\n"
      "[GameConstants] | Value\nPLAYER_INIT_CHARACTER_LIST | rook, ember\n"
      "ITEM_TYPE_CHEST | Chest\n\n"
      "[Characters] | IsCollectible | Role\nrook | true | sentinel\nember | true\nosric | true\n");
  // Only osric is left to be won, so meet can be fulfilled for 1 but not for 2. rook is the only
  // sentinel and is owned from the start, which leaves 0 for guards. At level 5, the wet rewards
  // cover places 1 to 9 and those from 11 on, so place 10 goes without.
  Write("patches/loot/a.table",
        "[EventMilestone] | ItemUids | ItemCounts\nthird | coin, chest | 1, 1\n\n"
        "[OperationsPersistent] | TaskType | TaskAmounts | RewardItems | RewardAmounts\n"
        "meet | collect_any_characters | 1, 2 | coin, coin | 1, 1\n"
        "guards | collect_character_role:sentinel | 1 | coin | 1\n\n"
        "[AccountLevel] | Level\nfirst | 1\nlast | 9\n\n"
        "[Events] | EventKey\nfair | sunny\nregatta | wet\nmarket | wet\n\n"
        "[EventRewards] | EventKey | Levels | Standings\nbest | wet | 1-4 | 1\n"
        "good | wet | 1-4 | 2-99999\nold | wet | 5 | 1-9\nrest | wet | 5 | 11-99999\n"
        "all | sunny | 1 | -99999\n\n"
        "[ItemContainers] | Items | ItemQuantity\nbox | chest | 1\n\n"
        "[LootListGroups]\nfair\n\n"
        "[LootLists: entries] | Item | Quantity | Weight\nluck | coin | 1 | 9\n | luck | 1 | 1\n"
        "treat | coin | 1 | 1\nfair-treat | treat | 1 | 1\n\n"
        "[Rewards] | ItemUid | Amount\nreward_weekly_7 | chest | 1\n");
  const std::vector<std::string> problems = Build();
  for (const char* expected :
       {"2: third in EventMilestone: there is no \"chest\" in InventoryItems other than crates",
        "5: meet in OperationsPersistent: nobody can reach 2, since only 1 such heroes have to be "
        "won",
        "6: guards in OperationsPersistent: nobody can reach 1, since only 0 such heroes have to "
        "be "
        "won",
        "14: regatta in Events: EventRewards has nothing of wet for place 10 at level 5",
        "25: box contains itself through chest", "32: luck contains itself through luck",
        "34: treat contains itself through treat",
        "37: reward_weekly_7 in Rewards: there is no \"chest\" in InventoryItems other than "
        "crates"}) {
    EXPECT_EQ(std::ranges::count(problems, "patches/loot/a.table:" + std::string(expected)), 1)
        << expected;
  }
}

TEST_F(ContentBuilderTest, RefusesOffersThatAllowEndlessProfit) {
  const std::string constants =
      "[GameConstants] | Value\nITEM_TYPE_CHEST | Chest\nHARD_CURRENCY | gem\n"
      "SOFT_CURRENCY | coin\nENERGY_CURRENCY | soup\nHEAL_HARD_COST | 3\n"
      "STORE_RESTOCK_SCALING_FACTOR | 150\nSTORE_RESTOCK_MAXIMUM_COST | 20\n"
      "SOFT_TO_PREMIUM_CURRENCY_DIV | 100\n";
  // With the exponent 100, the rate is fixed at 10 coins for a gem. The expected 87.85 of the case
  // with 95 fits a price of 0.1 × n^0.95 gems for n coins at the largest int32: there one gem
  // brings 10 × 2147483647^0.05 = 29.28 coins, and three bring 87.85.
  const std::string dear =
      "SOFT_TO_PREMIUM_CURRENCY_MULT | 10\nSOFT_TO_PREMIUM_CURRENCY_EXPO | 100\n";
  // An offer is refused if its best outcome can be worth more than it costs. chest can give 3
  // gems, which buy 30 coins at 10 coins each: a price of 30 passes, 29 doesn't. For gem, a stock
  // of 7 times 3 gems brings 21, while a restock costs 20 at most. The mission's 19 coins buy 19 /
  // 9 = 2.11 soup.
  const struct {
    std::string Conversion;
    /// The store's lines, each with goods, quantity, price, currency, stock and restock price.
    std::string Offers;
    std::string Problem;
  } kCases[] = {
      {dear, "chest | 1 | 30 | coin | 0 | -1\n | coin | 10 | 1 | gem | 0 | -1", ""},
      {dear, "chest | 1 | 29 | coin | 0 | -1\n | coin | 10 | 1 | gem | 0 | -1",
       "loot/a.table:6: chest never runs out, and can bring 30.00 coin for 29, then coin for gem"},
      // The more coins are bought at once, the cheaper they get.
      {"SOFT_TO_PREMIUM_CURRENCY_MULT | 10\nSOFT_TO_PREMIUM_CURRENCY_EXPO | 95\n",
       "chest | 1 | 60 | coin | 0 | -1",
       "loot/a.table:6: chest never runs out, and can bring 87.85 coin for 60, then coin for gem"},
      {dear, "gem | 3 | 1 | coin | 7 | 15",
       "loot/a.table:6: gem never runs out, and can bring 21.00 gem for 20"},
      {dear, "coin | 99 | 1 | gem | 1 | -1", ""},
      {dear, "coin | 99 | 1 | gem | 1 | 0",
       "loot/a.table:6: coin can be filled up for nothing; a RestockPrice of -1 leaves it empty"},
      {dear, "soup | 1 | 9 | gem | 1 | 8",
       "loot/a.table:6: soup costs 9, but only 8 once it is sold out"},
      {dear, "soup | 1 | 0 | gem | 0 | -1",
       "loot/a.table:6: soup never runs out, and costs nothing"},
      {dear, "soup | 1 | 9 | gem | 1 | -1\n\n[GameConstants] | Value\nHEAL_HARD_COST | 0",
       "loot/a.table:9: soup never runs out, and costs nothing"},
      {dear,
       "soup | 1 | 9 | coin | 0 | -1\n\n[CharacterLevelTable] | Level\ntop | 2\n\n"
       "[StoryMissions] | Rewards | RewardQuantity\nraid | coin | 19",
       "loot/a.table:12: coin never runs out, and can bring 2.11 soup for 2, then soup for coin"},
      {dear, "soup | 1 | -5 | gem | 1 | -1",
       "loot/a.table:6: StorePrice of shop in Stores: -5 is below 0"},
  };
  // Each case overwrites both tables, so no case sees the offers of the one before. Offers may go
  // on with further sheets after the store's lines, even with another [GameConstants]: in the loot
  // patch, it overrides a value of base, such as HEAL_HARD_COST.
  for (const auto& [conversion, offers, problem] : kCases) {
    Write("patches/base/a.table",
          "[InventoryItems] | Type | ItemRefUid\ncoin\ngem\nsoup\nchest | Chest | luck\n\n" +
              constants + conversion);
    Write(
        "patches/loot/a.table",
        "[LootLists: entries] | Item | Quantity | Weight\nluck | gem | 3 | 1\n | coin | 5 | 99\n\n"
        "[Stores: entries] | StoreContent | StoreQuantity | StorePrice | StoreCurrency | "
        "StoreStock | RestockPrice\nshop | " +
            offers + "\n");
    const std::vector<std::string> problems = Build();
    // The small content can have other problems too. Cases that must pass are judged by these
    // words alone, while the others need the full text.
    const auto is_about_deals = [](const std::string& text) {
      return text.find("runs out") != text.npos || text.find("sold out") != text.npos ||
             text.find("filled up") != text.npos || text.find("below 0") != text.npos;
    };
    if (problem.empty()) {
      EXPECT_EQ(std::ranges::count_if(problems, is_about_deals), 0) << offers;
    } else {
      EXPECT_EQ(std::ranges::count(problems, "patches/" + problem), 1)
          << offers << "\n"
          << testing::PrintToString(problems);
    }
  }
}

TEST_F(ContentBuilderTest, FindsIncompleteHeroesAndMissions) {
  // The rows contradict each other on purpose: shard_hazel stands for rook, who isn't collectible,
  // shard_osric stands for hazel, whose Shard is shard_hazel, and upgrade_hazel belongs to rook.
  // The missions one and copy depend on each other and share story, number and difficulty; the
  // later row, copy, is reported for that.
  Write("patches/base/a.table",
        "[Characters] | IsCollectible | AssetName | Shard | Role\n"
        "hazel | true | figure | shard_hazel | wizard\nrook\n\n"
        "[InventoryItems] | Type | ItemRefUid\n"
        "shard_hazel | Shard | rook\nshard_osric | Shard | hazel\nupgrade_hazel\n\n"
        "[StoryMissions] | Story | MissionNumber | Difficulty | MissionDependencies\n"
        "one | 1 | 1 | Hard | copy\ncopy | 1 | 1 | Hard | one\ntold | 1 | 1 | Canon\n\n"
        "[StoryMissions] | XpReward\ntold | 5\n\n"
        "[GameConstants] | Value\nITEM_TYPE_SHARD | Shard\nMISSION_DIFFICULTY_CANON | Canon\n\n"
        "[Buffs]\nwarm\n\n"
        "[CharacterUpgrades] | CharacterUid\nupgrade_hazel | rook\n\n"
        "[Stories] | OrderNumber\nbell | 1\nlock | 1\n");
  const std::vector<std::string> problems = Build();
  for (const char* expected :
       {"2: hazel in Characters: there is no \"hazel\" in the atlases",
        "2: hazel in Characters: there is no \"figure\" in Animator",
        "2: hazel in Characters: there is no \"shard_hazel\" in what loot, shops, missions and "
        "tasks give",
        "2: hazel in Characters: it lacks DisplayNameStringId, Rarity, CharacterType, ",
        "2: hazel in Characters: there is no role \"wizard\"",
        "2: hazel in Characters: there is no \"hazel\" in CharacterUid of CharacterUpgrades",
        "6: shard_hazel in InventoryItems: \"rook\" lacks IsCollectible",
        "7: shard_osric in InventoryItems: it is not the Shard of hazel",
        "23: warm in Buffs: it lacks DurationFormula",
        "26: upgrade_hazel in CharacterUpgrades: there is no \"upgrade_hazel\" in what loot, ",
        "11: one in StoryMissions: through its MissionDependencies it depends on itself",
        "11: one in StoryMissions: it lacks MapId, NpcLevel, TitleId, AssetName",
        "11: one in StoryMissions: it lacks XpReward",
        "13: told in StoryMissions: a memory can be won without rest, so it has no XpReward",
        "12: copy in StoryMissions: it has Story, MissionNumber and Difficulty of one",
        "30: lock in Stories: it has the OrderNumber of bell"}) {
    const std::string begin = "patches/base/a.table:" + std::string(expected);
    // Compares beginnings, since some problems go on with longer lists than the test spells out.
    EXPECT_EQ(
        std::ranges::count_if(problems, [&](const std::string& p) { return p.starts_with(begin); }),
        1)
        << begin;
  }
}

TEST_F(ContentBuilderTest, FindsErrorsInRowsChangedByAPatch) {
  const Pellix::TestApplication application;
  // fx_star and sfx/hush exist in the art and the audio, so that references to them hold; the
  // cases then name fx_moon and sfx/bang, which exist nowhere.
  Write("art/effects/a.table", "[Objects]\nfx_star\n");
  Write("audio/audio_main/a.table", "[Objects]\nbank\n\n[AudioEvent] | Event\nbank | sfx/hush\n");
  // This patch has no problems of its own; thus each case shows just what its change in "autumn"
  // causes.
  Write("patches/base/a.table",
        "[ActionVFX] | Vfx\nact_vfx_star | fx_star\n\n[Buffs] | DurationFormula\nwarm | 1\n\n"
        "[Audio] | AudioMiddlewareEventName\nhush | sfx/hush\n\n"
        "[LootLists] | Item | Quantity | Weight\nnothing\nsome | nothing, nothing | 1, 1 | 1, 1\n");
  // The lists of a row are judged with the patch laid over base: some has two items there, so "3,
  // 1" fits and "3" doesn't. Other cases lie at the edge of a rule: 2031 is no leap year,
  // PolygonVerts has only two corners, and 2147483647 is refused like larger numbers.
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[LootLists] | Weight\nsome | 3, 1", ""},
      {"[LootLists] | Weight\nsome | 3",
       "some in LootLists: these lists must have one length: Item (2) Quantity (2) Weight (1)"},
      // Only written entries are counted, not the repetitions of the second entry.
      {"[Stores: entries] | StoreContent | StorePrice | LimitedTimeStart\n"
       "stall | some | 1 | 0\n | some | 1 | 2026-06-20T00:00:00.000 every 28 days\n\n"
       "[Stores: entries] | StoreQuantity\nstall | 1",
       "stall in Stores: these lists must have one length: StoreContent (2) StoreQuantity (1) "
       "StorePrice (2) LimitedTimeStart (2)"},
      {"[ItemContainers] | Items\nbox | some",
       "box in ItemContainers: these lists must have one length: ItemQuantity (0) Items (1)"},
      {"[Projectiles] | DamageType | StartRotationAngles\ndart | Scripted | 0, 90",
       "StartRotationAngles of dart in Projectiles: the list must have 3 entries, not 2"},
      {"[Volumes] | VolumeType | Height | PolygonVerts\nline | Prism | 1 | 0, 0, 1, 1",
       "line in Volumes: PolygonVerts must be x and z of three corners or more"},
      {"[StoreBundles] | Items\nfirst | gold",
       "Items of first in StoreBundles: there is no \"gold\" in InventoryItems or "
       "ItemContainers or LootLists"},
      {"[Characters] | Tags\nrook | big",
       "Tags of rook in Characters: there is no \"big\" in Tags"},
      {"[ActionVFX] | Vfx\nact_vfx_star | fx_moon",
       "Vfx of act_vfx_star in ActionVFX: there is no \"fx_moon\" in Manifest"},
      {"[Audio] | AudioMiddlewareEventName\nhush | sfx/bang",
       "AudioMiddlewareEventName of hush in Audio: there is no \"sfx/bang\" in AudioEvent"},
      {"[ActionVFX]\nact_fx_dart", "act_fx_dart in ActionVFX: the uid must begin with act_vfx_"},
      {"[Buffs] | ValueFormula\nwarm | 1 +",
       "ValueFormula of warm in Buffs: An operand is missing for +"},
      {"[Buffs] | DurationFormula\ncold | 1",
       "cold in Buffs: a new buff belongs in the patch that has the others"},
      {"[Events] | StartTime\nleap | 2031-02-29T00:00:00.000",
       "StartTime of leap in Events: \"2031-02-29T00:00:00.000\" is no date like "
       "2030-12-31T23:59:59.000"},
      {"[AccountLevel] | Xp\n9 | 3000000000",
       "Xp of 9 in AccountLevel: \"3000000000\" does not fit into 32 bits"},
      {"[AccountLevel] | Xp\n9 | 2147483647",
       "Xp of 9 in AccountLevel: \"2147483647\" does not fit into 32 bits"},
      {"[ActionVFX] | RemoveTime\nact_vfx_star | Infinity",
       "RemoveTime of act_vfx_star in ActionVFX: \"Infinity\" is no number"},
  };
  for (const auto& [table, problem] : kCases) {
    // The patch "autumn" is applied over "base", although its name sorts first.
    Write("patches/autumn/a.table", table);
    EXPECT_EQ(Build(), problem.empty() ? std::vector<std::string>()
                                       : std::vector{"patches/autumn/a.table:2: " + problem});
  }
}

}  // namespace
}  // namespace Vantor
