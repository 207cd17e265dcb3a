#include "screens/home/home_routes.h"

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/device_sheets.h"
#include "screens/hub/news_feed.h"
#include "testing/test_screens.h"

namespace Vantor {
namespace {

TEST(HomeRoutes, EachLinkInTheContentLeadsToAScreen) {
  const TestScreens screens;
  const ContentDatabase& content = Service::GetContentDatabase();
  for (const Row& news : content.GetRows(SheetId::Newspaper)) {
    const std::string_view link = news.GetString(NewspaperColumnId::Deeplink, "");
    if (link.empty() || link.starts_with("https://")) continue;
    const NewsDeeplink* place = FindNewsDeeplink(link);
    EXPECT_TRUE(place && std::ranges::count(GetHomeRoutes(), place->Event, &HomeRoute::Event))
        << news.GetUid() << " leads to " << link;
  }
  for (const Row& target : content.GetRows(SheetId::UIDeepLinkNavStack)) {
    EXPECT_TRUE(EnumTable<ScreenTypes>::Find(target.GetUid())) << target.GetUid();
    for (const auto name : target.GetStringArray(UIDeepLinkNavStackColumnId::OrderedMenuNavList)) {
      EXPECT_TRUE(EnumTable<ScreenTypes>::Find(name)) << name;
    }
  }
}

}  // namespace
}  // namespace Vantor
