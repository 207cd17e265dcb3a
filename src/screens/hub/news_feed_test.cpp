#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "screens/home/home_menus_manager.h"
#include "screens/hub/main_menu_screen.h"
#include "screens/hub/newspaper_model.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

std::string ReadFeed() {
  const auto hub =
      GameService::Get().HomeMenusManager->GetScreen<MainMenuScreen>(ScreenTypes::MainMenu);
  const IListBox& list = hub->GetElements().GetNewspaperListBox();
  std::string names;
  for (int i = 0; i < list.GetItemCount(); i++) names += list.GetItem(i)->GetName() + " ";
  return names;
}

TEST(NewsFeed, ReplacesExpiredNews) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}, .TakesPictures = false});
  player.WaitForStart();
  player.WaitToSee("ui_main_menu/NewspaperListBox");
  std::vector<std::string> seen = {ReadFeed()};
  const std::vector<NewspaperModel> news = GetCurrentNews();
  const auto regatta = std::ranges::find(news, "news_regatta", &NewspaperModel::Uid);
  ASSERT_NE(regatta, news.end());
  constexpr int64_t kLastMinute = 60'000;
  const int64_t wait = regatta->EndTime - PlayerMetaUtils::GetTime() - kLastMinute;
  player.Step(static_cast<double>(wait) / 1000);
  for (int second = 0; second < 70; second++) {
    player.Pass(1);
    if (ReadFeed() != seen.back()) seen.push_back(ReadFeed());
  }
  EXPECT_EQ(seen, (std::vector<std::string>{
                      "news_welcome news_arena news_geese news_regatta news_crates ",
                      "news_welcome news_arena news_geese news_lanterns news_crates "}));
}

}  // namespace
}  // namespace Vantor
