#include "screens/hub/newspaper_model.h"

#include <algorithm>
#include <set>

#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/vantor.h"
#include "player_meta/player_meta_utils.h"
#include "shared_support/dates.h"

namespace Vantor {
namespace {

NewspaperModel ReadNews(const Row& row) {
  using Id = NewspaperColumnId;
  const auto read_time = [&](Column column) {
    return Portway::DateTimeExtensions::GetTime(
        Portway::SharedUtils::ParseDate(row.GetString(column)));
  };
  return {.Uid = row.GetUid(),
          .StartTime = read_time(Id::StartTime),
          .EndTime = read_time(Id::EndTime),
          .Priority = row.GetInt(Id::Priority),
          .TextStyle = row.GetInt(Id::TextStyle),
          .ShowTimer = row.GetBool(Id::ShowTimer),
          .TagText = row.GetString(Id::TagText, ""),
          .Text1 = row.GetString(Id::Text1, ""),
          .Text2 = row.GetString(Id::Text2, ""),
          .Deeplink = row.GetString(Id::Deeplink, ""),
          .Background = row.GetString(Id::BackgroundAsset, ""),
          .FeaturedCharAssetName = row.GetString(Id::FeaturedCharAssetName, ""),
          .FeaturedCharBundleName = row.GetString(Id::FeaturedCharBundleName, ""),
          .FeaturedCrateAssetName = row.GetString(Id::FeaturedCrateAssetName, "")};
}

}  // namespace

std::vector<NewspaperModel> GetCurrentNews() {
  const int64_t now = PlayerMetaUtils::GetTime();
  std::vector<NewspaperModel> current;
  std::set<int32_t> priorities;
  for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::Newspaper)) {
    try {
      const NewspaperModel news = ReadNews(row);
      if (!news.IsCurrent(now)) continue;
      if (!priorities.insert(news.Priority).second) {
        Debug::LogErrorFormat("[MainMenuScreen] Duplicate priority ID exists for newspaper: {0}",
                              news.Priority);
      }
      current.push_back(news);
    } catch (const Exception& error) {
      Debug::LogErrorFormat("News {0} is left out: {1}", row.GetUid(), error.what());
    }
  }
  std::ranges::stable_sort(current, {}, &NewspaperModel::Priority);
  return current;
}

}  // namespace Vantor
