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
/// with a misspelt extension is not left out of the game in silence.
///
/// Lists are in the order of names, so that every machine builds the same. They lack what editors
/// leave behind and documents for people, and are empty for a folder that is not there.
class SourceTree {
 public:
  using Path = std::filesystem::path;

  /// `problems` must outlive this.
  SourceTree(Path root, Problems* problems) : root_(std::move(root)), problems_(problems) {}

  Pellix::Bytes ReadBytes(const Path& file);
  /// Invalid UTF-8 is a problem.
  std::string ReadText(const Path& file);
  /// The lines of a text, without blanks around them, comments and empty ones.
  std::vector<std::string> ReadList(const Path& file);
  /// Of all files in a folder.
  std::vector<SourceTable> ReadTablesOf(const Path& folder);
  /// Adds a problem for each unused file.
  void ReportUnread() const;

  const Path& GetRoot() const { return root_; }
  /// Those in the folder of the root that has this name.
  std::vector<Path> ListFolders(std::string_view name) const;
  static std::vector<Path> ListFiles(const Path& folder, std::string_view extension);

 private:
  void ReportUnread(const Path& folder) const;

  Path root_;
  Problems* problems_;
  std::set<Path> read_;
};

}  // namespace Vantor
