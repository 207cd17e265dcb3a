#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <string_view>
#include <vector>

#include "content/row.h"

namespace Pellix {

/// The rows of one sheet of a database, from all files that have it. No row ever moves.
class RowTable {
 public:
  using Rows = std::deque<Row>;

  /// Lays the sheet's rows over those of the same uids, and adds the others. Where it has a uid
  /// twice the first row counts, with a warning.
  void Patch(BoundSheet sheet);

  /// In the order of arrival.
  const Rows& GetRows() const { return rows_; }
  /// The missing row if there is none.
  const Row& Find(std::string_view uid) const;

 private:
  /// Of a hash table with open addressing: a map's node for each row would double the time to load.
  struct Slot {
    uint32_t Hash = 0;
    uint32_t Row = 0;  // From 1; 0 while the slot is free.
  };

  /// Where the uid stands, or the free slot where it would.
  size_t FindSlot(std::string_view uid, uint32_t hash) const;
  void Reserve(size_t row_count);

  Rows rows_;
  std::vector<Slot> slots_ = {Slot()};  // A power of two, and at least half of them free.
  std::deque<BoundSheet> sheets_;
  std::deque<Row::Layer> older_layers_;
};

}  // namespace Pellix
