#include "content_builder.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "assets/content_loading_utils.h"
#include "content/schema/game_schema.h"
#include "content_packer.h"
#include "parallel_lists.h"
#include "platform/files.h"
#include "platform/format.h"
#include "script_source.h"
#include "sheet_builder.h"

namespace Vantor {

PELLIX_ENUM(StringsSheetId, Strings);
PELLIX_SHEET(StringsSheetId::Strings, StringsColumnId, (Text, String));

namespace {

namespace fs = std::filesystem;
using Pellix::Bytes;
using Pellix::Files;

class Builder {
 public:
  Builder(const std::string& source, Problems* problems) : source_(source), problems_(problems) {}

  void Build() {
    for (const fs::path& patch : List("patches")) {
      SheetBuilder sheets(GetGameSchema(), &references_, problems_);
      for (const fs::path& table : List("patches" / patch.filename())) AddTables(table, sheets);
      CheckParallelLists(sheets, *problems_);
      Finish(sheets, "patches", patch.filename().string());
    }
    BuildStrings("strings");
    BuildStrings("embedded_strings");
    BuildScripts();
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

  void BuildStrings(const std::string& folder) {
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
      Finish(sheets, folder, folder + "_" + file.stem().string());
    }
    for (const auto& [id, having] : files_by_id) {
      for (const fs::path& file : files) {
        if (having.contains(file.string())) continue;
        problems_->Add(file.string(), Pellix::Format("the text \"{0}\" is missing", id));
      }
    }
  }

  void BuildScripts() {
    for (const fs::path& file : List("scripts")) {
      const Bytes text = Files::ReadAll(file.string());
      const ScriptSource script = ReadScript(Pellix::AsText(text), file.string(), *problems_);
      files_.push_back({"scripts", ContentLoadingUtils::GetScriptPath(file.stem().string()).Name,
                        Pellix::WriteSheetFile(script.Sheets)});
    }
  }

  void Finish(const SheetBuilder& sheets, const std::string& kind, const std::string& name) {
    files_.push_back({kind, name + ".json.qvy", Pellix::WriteSheetFile(sheets.GetSheets())});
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
  if (problems.IsEmpty()) PackContent(builder.GetFiles(), output);
}

}  // namespace Vantor
