#pragma once

#include <memory>
#include <vector>

#include "platform/system/bytes.h"

namespace Pellix {

class Sheet;

/// Reads a sheet file, the binary form of all tables, such as content, maps, scripts and texts.
///
/// After "QVY" and the version come tables of texts, integers, floats and arrays, then the names of
/// all sheets, then the columns and cells of each sheet, and a final 0. An empty cell is 0. Other
/// cells hold their value plus 1, or its position in a table, counted from 1.
class QvyFile {
 public:
  static constexpr int MAX_SUPPORTED_VERSION = 1;
  /// The first version that has arrays of numbers.
  static constexpr int EXTRA_ARRAYS_VERSION = 1;
  /// The game's largest file has 0.2 MB. Files may come from an untrusted host, and can take 60
  /// times their size in memory.
  static constexpr size_t MAX_BYTES = 4 << 20;

  /// A file that can't be read has no sheets; the reason is logged.
  explicit QvyFile(Bytes file);

  /// Also false for a valid file without sheets.
  bool HasSheets() const { return !sheets_.empty(); }
  /// In the file's order. The sheets share the file's tables and keep them alive.
  const std::vector<std::shared_ptr<const Sheet>>& GetAllSheets() const { return sheets_; }

 private:
  std::vector<std::shared_ptr<const Sheet>> sheets_;
};

}  // namespace Pellix
