// The heroes: how they join, and how the player makes them stronger, by clicks.

#include <gtest/gtest.h>

#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

const TarvoShared::CharacterData& GetHero(std::string_view uid) {
  return *PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
}

/// To the account that the game is about to make.
void Give(const ScriptedPlayer& player,
          std::initializer_list<std::pair<std::string, int32_t>> items) {
  GrowArgs growth;
  growth.Items.emplace();
  for (const auto& [uid, amount] : items) growth.Items->Set(uid, amount);
  player.GetServices().Grow(std::move(growth));
}

TEST(Heroes, LevelUpOnFieldNotes) {
  ScriptedPlayer player;
  const auto look = [&](std::string_view station) {
    player.Pass(1);
    player.Look(station);
  };
  player.WaitForStart();
  player.Click("ui_main_menu/collection");
  look("heroes");
  player.Click("ui_character_collection/charRook");
  player.Pass(2);
  look("Rook");

  player.Click("BtnUseCreditsTemplate");
  look("field notes");
  EXPECT_FALSE(player.Sees("+1"));
  player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/AddTemplate");
  look("level complete");
  EXPECT_TRUE(player.Sees("+1"));
  const int notes = PlayerMetaUtils::GetXpItemAmountOwned();
  const Vector2 use = player.Reach("ui_character_upgrade/ConfirmTemplate");
  player.ClickAt(use);
  player.ClickAt(use);
  EXPECT_EQ(GetHero("charRook").Level, 2);
  EXPECT_EQ(PlayerMetaUtils::GetXpItemAmountOwned(), notes - 2);
  look("level 2");

  player.WaitForBackend();
  player.Restart();
  EXPECT_EQ(GetHero("charRook").Level, 2);
  EXPECT_EQ(PlayerMetaUtils::GetXpItemAmountOwned(), notes - 2);
}

TEST(Heroes, JoinOnceTheirKeepsakesAreThere) {
  ScriptedPlayer player;
  Give(player, {{"shard_tansy", 12}});
  player.WaitForStart();
  player.Click("ui_main_menu/collection");
  const Vector2 card = player.Reach("ui_character_collection/charTansy");
  player.ClickAt(card);
  player.ClickAt(card);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("shard_tansy"), 2);
  player.Pass(1);
  player.Look("lights");
  player.WaitToSee("ui_character_info");
  player.Pass(1);
  player.Look("Tansy");
  player.Click("ui_character_info/BtnConfirmTemplate");
  player.WaitToSee("ui_character_collection");
  player.Pass(1);
  player.Look("joined");
  EXPECT_EQ(GetHero("charTansy").Rank, 1);

  // He who is far from joining has a page, too.
  player.Click("ui_character_collection/charOsric");
  player.Pass(2);
  player.Look("far away");
  player.WaitToSee("Not met yet");
}

}  // namespace
}  // namespace Vantor
