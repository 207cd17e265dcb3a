/*
 * Merges the sheets of several files into one list of rows, found by uid through a hash table.
 * Patch must get the files from oldest to newest, as each new layer goes before those it finds.
 * Rows, sheets and older layers lie in deques, since layers point at them and growth must not move
 * them.
 */
#include "content/row_table.h"

#include <bit>
#include <functional>
#include <utility>

#include "content/sheet.h"
#include "core/logging/debug.h"

namespace Pellix {

static uint32_t Hash(std::string_view uid) {
  return static_cast<uint32_t>(std::hash<std::string_view>()(uid));
}

void RowTable::Patch(BoundSheet sheet) {
  const BoundSheet& added = sheets_.emplace_back(std::move(sheet));
  const Sheet& cells = *added.Cells;
  // Counts every row as new, so that the slots don't move during the loop.
  Reserve(rows_.size() + static_cast<size_t>(cells.GetRowCount()));
  for (int i = 0; i < cells.GetRowCount(); i++) {
    const std::optional<std::string_view> uid = cells.GetUid(i);
    if (!uid) continue;
    const uint32_t hash = Hash(*uid);
    Slot& slot = slots_[FindSlot(*uid, hash)];
    if (slot.Row == 0) {
      rows_.emplace_back(*uid, static_cast<int>(rows_.size()), Row::Layer{&added, i});
      // The size now includes the new row: the first row has order 0 and slot value 1.
      slot = {hash, static_cast<uint32_t>(rows_.size())};
      continue;
    }
    Row::Layer& newest = rows_[slot.Row - 1].newest_;
    if (newest.Sheet == &added) {
      Debug::LogWarningFormat("Ignoring duplicate row {0} uid {1} in sheet {2}",
                              static_cast<size_t>(i) * cells.GetColumns().size(), *uid,
                              cells.GetName());
    } else {
      // The old layer is copied to the deque before it is overwritten here.
      newest = {&added, i, &older_layers_.emplace_back(newest)};
    }
  }
}

const Row& RowTable::Find(std::string_view uid) const {
  const Slot& slot = slots_[FindSlot(uid, Hash(uid))];
  return slot.Row == 0 ? Row::GetMissing() : rows_[slot.Row - 1];
}

size_t RowTable::FindSlot(std::string_view uid, uint32_t hash) const {
  const size_t mask = slots_.size() - 1;
  // Ends at a free slot at the latest, which Reserve guarantees.
  for (size_t i = hash & mask;; i = (i + 1) & mask) {
    const Slot& slot = slots_[i];
    if (slot.Row == 0 || (slot.Hash == hash && rows_[slot.Row - 1].GetUid() == uid)) return i;
  }
}

void RowTable::Reserve(size_t row_count) {
  if (2 * row_count <= slots_.size()) return;
  // For 5 rows, 10 is rounded up to 16 slots.
  const std::vector<Slot> old =
      std::exchange(slots_, std::vector<Slot>(std::bit_ceil(2 * row_count)));
  for (const Slot& slot : old) {
    if (slot.Row != 0) slots_[FindSlot(rows_[slot.Row - 1].GetUid(), slot.Hash)] = slot;
  }
}

}  // namespace Pellix
