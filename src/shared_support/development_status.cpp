#include "shared_support/development_status.h"

#include "content/content_database.h"
#include "core/utils/string_utils.h"

namespace Portway::SharedUtils {

using Pellix::Column;
using Pellix::ContentDatabase;
using Vantor::DevelopmentStatus;

DevelopmentStatus GetDevelopmentStatus(const ContentDatabase& content, std::string_view uid,
                                       Column column) {
  return Pellix::StringUtils::ParseEnum<DevelopmentStatus>(content.GetString(uid, column, ""));
}

bool HasValidDevelopmentStatus(const ContentDatabase& content, std::string_view uid,
                               Column column) {
  const DevelopmentStatus status = GetDevelopmentStatus(content, uid, column);
  return status == DevelopmentStatus::Active || status == DevelopmentStatus::Disabled;
}

}  // namespace Portway::SharedUtils
