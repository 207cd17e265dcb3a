#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Vantor {

/// News for the front page. Its strings live as long as the content. Texts are string ids.
struct NewspaperModel {
  bool IsCurrent(int64_t now) const { return StartTime <= now && now < EndTime; }

  std::string_view Uid;
  // Milliseconds since 1970.
  int64_t StartTime = 0;
  int64_t EndTime = 0;
  int32_t Priority = 0;
  int32_t TextStyle = 0;
  /// Shows the time left, and removes the news at its end even while the hub is visible.
  bool ShowTimer = false;
  std::string_view TagText;
  std::string_view Text1;
  std::string_view Text2;
  std::string_view Deeplink;
  // Names of sprites, and of the bundle with the character's sprite.
  std::string_view Background;
  std::string_view FeaturedCharAssetName;
  std::string_view FeaturedCharBundleName;
  std::string_view FeaturedCrateAssetName;
};

/// All current news, the most important first. News with a malformed date is logged and left out.
std::vector<NewspaperModel> GetCurrentNews();

}  // namespace Vantor
