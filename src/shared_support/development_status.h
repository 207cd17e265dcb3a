#pragma once

#include <string_view>

#include "content/schema.h"
#include "content/schema/character_words.h"

namespace Pellix {
class ContentDatabase;
}

namespace Portway::SharedUtils {

// The development status of a row of content. `column`: the column for it in the row's sheet, such
// as `CharactersColumnId::DevelopmentStatus`.

/// `None` if the row is missing or has no status.
Vantor::DevelopmentStatus GetDevelopmentStatus(const Pellix::ContentDatabase& content,
                                               std::string_view uid, Pellix::Column column);
/// Whether players may own what the row describes: it is active, or merely disabled for now.
bool HasValidDevelopmentStatus(const Pellix::ContentDatabase& content, std::string_view uid,
                               Pellix::Column column);

// These call `HasValidDevelopmentStatus` for the account's content.
bool IsCharacterWithValidDevelopmentStatus(std::string_view uid);
bool IsSquadWithValidDevelopmentStatus(std::string_view uid);
bool IsAvatarWithValidDevelopmentStatus(std::string_view uid);
bool IsInventoryItemWithValidDevelopmentStatus(std::string_view uid);

}  // namespace Portway::SharedUtils
