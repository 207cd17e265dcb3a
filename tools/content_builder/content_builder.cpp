#include "content_builder.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "content/schema/game_schema.h"
#include "parallel_lists.h"
#include "platform/files.h"
#include "platform/format.h"
#include "sheet_builder.h"

namespace Vantor {

PELLIX_ENUM(StringsSheetId, Strings);
PELLIX_SHEET(StringsSheetId::Strings, StringsColumnId, (Text, String));

namespace {

namespace fs = std::filesystem;
using Pellix::Bytes;
using Pellix::Files;

struct SheetFile {
  std::string Path;
  Bytes Content;
};

class Builder {
 public:
  Builder(const std::string& source, Problems* problems) : source_(source), problems_(problems) {}

  void Build() {
    for (const fs::path& patch : List("patches")) {
      SheetBuilder sheets(GetGameSchema(), &references_, problems_);
      for (const fs::path& table : List("patches" / patch.filename())) AddTables(table, sheets);
      CheckParallelLists(sheets, *problems_);
      Finish(sheets, "resources/patches/" + patch.filename().string() + ".json.qvy");
    }
    BuildStrings("strings", "resources/strings/strings_");
    BuildStrings("embedded_strings", "resources/strings/embedded_strings_");
    references_.Check(*problems_);
  }

  const std::vector<SheetFile>& GetFiles() const { return files_; }

 private:
  /// In the order of names, so that every machine builds the same.
  std::vector<fs::path> List(const fs::path& folder) const {
    std::vector<fs::path> paths;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(source_ / folder, missing)) {
      paths.push_back(entry.path());
    }
    std::ranges::sort(paths);
    return paths;
  }

  void AddTables(const fs::path& path, SheetBuilder& sheets) {
    const Bytes text = Files::ReadAll(path.string());
    for (const SourceTable& table : ReadTables(Pellix::AsText(text), path.string(), *problems_)) {
      sheets.Add(table);
    }
  }

  void BuildStrings(const std::string& folder, const std::string& output) {
    std::map<std::string, std::set<std::string>> files_by_id;
    const std::vector<fs::path> files = List(folder);
    for (const fs::path& file : files) {
      SheetBuilder sheets(Pellix::GetSchemaOf<StringsSheetId>(), &references_, problems_);
      AddTables(file, sheets);
      for (const Pellix::SheetSource& sheet : sheets.GetSheets()) {
        for (const auto& row : sheet.Rows) {
          files_by_id[std::get<std::string>(row[0])].insert(file.string());
        }
      }
      Finish(sheets, output + file.stem().string() + ".json.qvy");
    }
    for (const auto& [id, having] : files_by_id) {
      for (const fs::path& file : files) {
        if (having.contains(file.string())) continue;
        problems_->Add(file.string(), Pellix::Format("the text \"{0}\" is missing", id));
      }
    }
  }

  void Finish(const SheetBuilder& sheets, std::string path) {
    files_.push_back({std::move(path), Pellix::WriteSheetFile(sheets.GetSheets())});
  }

  fs::path source_;
  Problems* problems_;
  References references_;
  std::vector<SheetFile> files_;
};

}  // namespace

void BuildContent(const std::string& source, const std::string& output, Problems& problems) {
  Builder builder(source, &problems);
  builder.Build();
  if (!problems.IsEmpty()) return;
  for (const SheetFile& file : builder.GetFiles()) {
    const std::string path = output + "/" + file.Path;
    if (Files::Exists(path) && Files::ReadAll(path) == file.Content) continue;
    Files::CreateFolder(fs::path(path).parent_path().string());
    Files::WriteAll(path, file.Content);
  }
}

}  // namespace Vantor
