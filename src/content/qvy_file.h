#pragma once

#include <memory>
#include <vector>

#include "platform/system/bytes.h"

namespace Pellix {

class Sheet;

/// Reads a sheet file, the binary form of all tables: content, patches, maps, scripts and texts.
///
/// After "QVY" and the version come tables of all texts, integers, floats and arrays that the file
/// uses, then the names of its sheets, then the columns and cells of each, and a final 0. An
/// empty cell is 0. Others hold their value plus 1, or the value's position in a table, from 1 on.
class QvyFile {
 public:
  static constexpr int MAX_SUPPORTED_VERSION = 1;
  /// The first version that has arrays of numbers.
  static constexpr int EXTRA_ARRAYS_VERSION = 1;
  /// The game's largest file has 0.2 MB. Files may come from an untrusted host, and take up to 60
  /// times their size in memory.
  static constexpr size_t MAX_BYTES = 4 << 20;

  /// A file that can't be read has no sheets; the reason is logged.
  explicit QvyFile(Bytes file);

  /// Also false for a valid file without sheets.
  bool HasSheets() const { return !sheets_.empty(); }
  /// In the file's order. They share its tables and keep them alive.
  const std::vector<std::shared_ptr<const Sheet>>& GetAllSheets() const { return sheets_; }

 private:
  std::vector<std::shared_ptr<const Sheet>> sheets_;
};

}  // namespace Pellix
