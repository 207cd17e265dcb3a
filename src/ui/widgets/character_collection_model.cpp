/*
 * Builds the list of characters for a collection grid by filtering the content's uids and sorting
 * those that pass all three checks.
 */
#include "ui/widgets/character_collection_model.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/host/service.h"
#include "player_model/rules/character_stats.h"
#include "shared_support/development_status.h"
#include "teams/character_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

std::vector<std::string> CharacterCollectionModel::GetReleasedCharacters() {
  std::vector<std::string> uids;
  for (const std::string_view uid : Service::GetContentDatabase().GetAllUids(SheetId::Characters)) {
    if (CharacterUtils::IsPlayerCharacterUid(uid) &&
        TarvoShared::CharacterStatsUtils::IsCharacterReleased(uid) &&
        Portway::SharedUtils::IsCharacterWithValidDevelopmentStatus(uid)) {
      uids.emplace_back(uid);
    }
  }
  // The comparison is three-way while a sort needs "less than", hence the `< 0`. Characters that
  // compare as equal may end up in either order.
  std::ranges::sort(uids, [](const std::string& first, const std::string& second) {
    return UIUtils::CollectionGridCompareCharacters(first, second) < 0;
  });
  return uids;
}

}  // namespace Vantor
