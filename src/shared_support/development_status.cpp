#include "shared_support/development_status.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "core/utils/string_utils.h"
#include "player_model/context/shared_context.h"

namespace Portway::SharedUtils {

using Pellix::Column;
using Pellix::ContentDatabase;
using Vantor::DevelopmentStatus;
using Vantor::TarvoShared::GetContent;

DevelopmentStatus GetDevelopmentStatus(const ContentDatabase& content, std::string_view uid,
                                       Column column) {
  return Pellix::StringUtils::ParseEnum<DevelopmentStatus>(content.GetString(uid, column, ""));
}

bool HasValidDevelopmentStatus(const ContentDatabase& content, std::string_view uid,
                               Column column) {
  const DevelopmentStatus status = GetDevelopmentStatus(content, uid, column);
  return status == DevelopmentStatus::Active || status == DevelopmentStatus::Disabled;
}

bool IsCharacterWithValidDevelopmentStatus(std::string_view uid) {
  return HasValidDevelopmentStatus(GetContent(), uid,
                                   Vantor::CharactersColumnId::DevelopmentStatus);
}

bool IsSquadWithValidDevelopmentStatus(std::string_view uid) {
  return HasValidDevelopmentStatus(GetContent(), uid, Vantor::SquadsColumnId::DevelopmentStatus);
}

bool IsAvatarWithValidDevelopmentStatus(std::string_view uid) {
  return HasValidDevelopmentStatus(GetContent(), uid, Vantor::AvatarsColumnId::DevelopmentStatus);
}

bool IsInventoryItemWithValidDevelopmentStatus(std::string_view uid) {
  return HasValidDevelopmentStatus(GetContent(), uid,
                                   Vantor::InventoryItemsColumnId::DevelopmentStatus);
}

}  // namespace Portway::SharedUtils
