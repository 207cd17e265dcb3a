#pragma once

#include <string_view>

#include "content/schema.h"
#include "content/schema/character_words.h"

namespace Pellix {
class ContentDatabase;
}

namespace Portway::SharedUtils {

// How far a row of content has come. `column` is the one of its sheet that says so, such as
// `CharactersColumnId::DevelopmentStatus`.

/// `None` for rows that are missing or don't say.
Vantor::DevelopmentStatus GetDevelopmentStatus(const Pellix::ContentDatabase& content,
                                               std::string_view uid, Pellix::Column column);
/// Whether players may own what the row describes: it is active, or merely disabled for now.
bool HasValidDevelopmentStatus(const Pellix::ContentDatabase& content, std::string_view uid,
                               Pellix::Column column);

// The same in the account's content.
bool IsCharacterWithValidDevelopmentStatus(std::string_view uid);
bool IsSquadWithValidDevelopmentStatus(std::string_view uid);
bool IsAvatarWithValidDevelopmentStatus(std::string_view uid);
bool IsInventoryItemWithValidDevelopmentStatus(std::string_view uid);

}  // namespace Portway::SharedUtils
