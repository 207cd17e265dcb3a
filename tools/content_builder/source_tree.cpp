/*
 * Reads source files and notes their paths in `read_`. ReadText, ReadList and ReadTablesOf all end
 * up in ReadBytes, the one place that notes a path. ReportUnread then walks the whole root and
 * reports what is not in that set, so it must run after the reading is done. All listings go
 * through List, which filters and sorts.
 */
#include "source_tree.h"

#include <algorithm>

#include "core/utils/string_utils.h"
#include "platform/system/files.h"
#include "platform/text/text.h"

namespace Vantor {

namespace fs = std::filesystem;

static std::vector<fs::path> List(const fs::path& folder) {
  std::vector<fs::path> paths;
  if (!fs::is_directory(folder)) return paths;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    const std::string name = entry.path().filename().string();
    // This holds for folders too: ReportUnread doesn't descend into one whose name begins with a
    // dot.
    const bool is_editors = name.starts_with('.') || name.starts_with('#') || name.ends_with('~');
    if (!is_editors && !name.ends_with(".md")) paths.push_back(entry.path());
  }
  // A directory iterator promises no order.
  std::ranges::sort(paths);
  return paths;
}

Pellix::Bytes SourceTree::ReadBytes(const Path& file) {
  // Paths are compared as they are spelt, so a file must be read by the path that List gives for
  // it. Another spelling of the same file would still be reported as unread.
  read_.insert(file);
  return Pellix::Files::ReadAll(file.string());
}

std::string SourceTree::ReadText(const Path& file) {
  std::string text(Pellix::AsText(ReadBytes(file)));
  Pellix::StringUtils::RemovePrefix(text, "\uFEFF");  // Some editors mark UTF-8 like this.
  int number = 1;
  // Checks line by line so that the report can name the line. The text is returned even if a line
  // is invalid.
  for (const std::string& line : Pellix::StringUtils::StringToList(text, "\n")) {
    if (!Pellix::Text::IsSound(line)) {
      problems_->Add(file.string() + ":" + std::to_string(number), "the text must be UTF-8");
    }
    number++;
  }
  return text;
}

std::vector<std::string> SourceTree::ReadList(const Path& file) {
  std::vector<std::string> entries;
  for (const std::string& line : Pellix::StringUtils::StringToList(ReadText(file), "\n")) {
    const std::string_view entry = Pellix::Text::Trim(line);
    if (!entry.empty() && !entry.starts_with('#')) entries.emplace_back(entry);
  }
  return entries;
}

std::vector<SourceTable> SourceTree::ReadTablesOf(const Path& folder) {
  std::vector<SourceTable> tables;
  for (const Path& file : ListFiles(folder, ".table")) {
    std::ranges::move(ReadTables(ReadText(file), file.string(), *problems_),
                      std::back_inserter(tables));
  }
  return tables;
}

void SourceTree::ReportUnread() const {
  // List returns nothing for a missing folder, so without this check a wrong root would pass
  // without a report.
  if (!fs::is_directory(root_)) problems_->Add(root_.string(), "there is no such folder");
  ReportUnread(root_);
}

void SourceTree::ReportUnread(const Path& folder) const {
  for (const Path& path : List(folder)) {
    if (fs::is_directory(path)) {
      ReportUnread(path);
    } else if (!read_.contains(path)) {
      problems_->Add(path.string(), "nothing is built from a file of this kind in this folder");
    }
  }
}

std::vector<fs::path> SourceTree::ListFolders(std::string_view name) const {
  std::vector<Path> paths = List(root_ / name);
  std::erase_if(paths, [](const Path& path) { return !fs::is_directory(path); });
  return paths;
}

std::vector<fs::path> SourceTree::ListFiles(const Path& folder, std::string_view extension) {
  std::vector<Path> paths = List(folder);
  // The extension includes its dot and is the last one of the name: "a.b.table" has ".table".
  std::erase_if(paths, [&](const Path& path) { return path.extension() != extension; });
  return paths;
}

}  // namespace Vantor
