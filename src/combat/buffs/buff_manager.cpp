/*
 * Maps row indices to buff uids, in a map that is filled once from the loaded content and only
 * read afterwards.
 */
#include "combat/buffs/buff_manager.h"

#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/vantor.h"

namespace Vantor {

BuffManager::BuffManager() {
  for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::Buffs)) {
    // `emplace` leaves an existing entry unchanged, so `known` then refers to the earlier row,
    // which the message names first.
    const auto [known, is_new] =
        uids_by_index_.emplace(static_cast<uint32_t>(row.GetOrder()), row.GetUid());
    if (is_new) continue;
    Debug::LogErrorFormat(
        "The buffs {0} and {1} have the same place in their files: peers cannot "
        "be told of the second",
        known->second, row.GetUid());
  }
}

std::string_view BuffManager::GetBuffUid(uint32_t index) const {
  const auto found = uids_by_index_.find(index);
  return found == uids_by_index_.end() ? "" : found->second;
}

}  // namespace Vantor
