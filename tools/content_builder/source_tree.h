#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/bytes.h"
#include "problems.h"
#include "source_table.h"

namespace Vantor {

/// The folder of sources. It remembers what has been read, so that a file in the wrong place or
/// with a misspelt extension is not silently left out of the game.
///
/// Lists of files and folders are sorted by name, so that every machine builds the same. They omit
/// documentation and temporary files of editors, and are empty for a missing folder.
class SourceTree {
 public:
  using Path = std::filesystem::path;

  /// `problems` must outlive this.
  SourceTree(Path root, Problems* problems) : root_(std::move(root)), problems_(problems) {}

  Pellix::Bytes ReadBytes(const Path& file);
  /// Reports invalid UTF-8 as a problem.
  std::string ReadText(const Path& file);
  /// The trimmed lines of a text, without comments and empty lines.
  std::vector<std::string> ReadList(const Path& file);
  /// Reads the tables of all ".table" files in a folder.
  std::vector<SourceTable> ReadTablesOf(const Path& folder);
  /// Reports files that were not read, except for documentation and files of editors.
  void ReportUnread() const;

  const Path& GetRoot() const { return root_; }
  /// The subfolders of the root's folder `name`.
  std::vector<Path> ListFolders(std::string_view name) const;
  static std::vector<Path> ListFiles(const Path& folder, std::string_view extension);

 private:
  void ReportUnread(const Path& folder) const;

  Path root_;
  Problems* problems_;
  std::set<Path> read_;
};

}  // namespace Vantor
