#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <string_view>
#include <vector>

#include "content/row.h"

namespace Pellix {

/// One sheet's rows of a database, from all files that have it. References to rows stay valid.
class RowTable {
 public:
  using Rows = std::deque<Row>;

  /// Applies the sheet's rows to those with the same uids, and adds the others. If the sheet has a
  /// uid twice, the first row counts, with a warning.
  void Patch(BoundSheet sheet);

  /// All rows, in the order in which files have added them.
  const Rows& GetRows() const { return rows_; }
  /// `Row::GetMissing()` if no row has this uid.
  const Row& Find(std::string_view uid) const;

 private:
  /// A slot of a hash table with open addressing: the nodes of a map would double the time to load.
  struct Slot {
    uint32_t Hash = 0;
    uint32_t Row = 0;  // From 1; 0 while the slot is free.
  };

  /// The index of the uid's slot, or of the free slot where it belongs.
  size_t FindSlot(std::string_view uid, uint32_t hash) const;
  void Reserve(size_t row_count);

  Rows rows_;
  std::vector<Slot> slots_ = {Slot()};  // The size is a power of two; at least half are free.
  std::deque<BoundSheet> sheets_;
  std::deque<Row::Layer> older_layers_;
};

}  // namespace Pellix
