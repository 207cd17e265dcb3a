#include "content_builder.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <set>

#include "art/art_builder.h"
#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "content/schema/game_schema.h"
#include "content/schema/map_sheets.h"
#include "content_packer.h"
#include "core/utils/string_utils.h"
#include "map_checks.h"
#include "parallel_lists.h"
#include "platform/bundle_writer.h"
#include "platform/files.h"
#include "platform/format.h"
#include "script_source.h"
#include "sheet_builder.h"
#include "translations.h"

namespace Vantor {

namespace {

namespace fs = std::filesystem;
using Pellix::Bytes;
using Pellix::Files;

/// What a map needs, as a table of the maps' manifest.
SourceTable ListContents(const fs::path& map, const SheetBuilder& sheets) {
  std::set<std::string> art;
  for (const std::string& uid : sheets.GetUids(MapSheetId::LevelObjects)) {
    const auto asset = sheets.Get<std::string>(uid, MapObjectColumnId::MongoId);
    if (!asset.empty()) art.insert(asset);
  }
  std::vector<std::string> scripts = sheets.GetUids(MapSheetId::Scripts);
  const auto level_script = sheets.Get<std::string>("0", MetadataColumnId::Script);
  if (!level_script.empty()) scripts.push_back(level_script);
  const auto join = [](const auto& names) {
    std::string list;
    for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
    return list;
  };
  const std::vector<std::string> cells = {map.filename().string(), join(art), join(scripts),
                                          join(sheets.GetUids(MapSheetId::DynamicTypes))};
  return {.Sheet = "MapsManifest",
          .Place = map.string(),
          .Columns = {"ArtAssets", "Scripts", "DynamicObjects"},
          .Rows = {{map.string(), cells}}};
}

class Builder {
 public:
  Builder(const std::string& source, Problems* problems) : source_(source), problems_(problems) {}

  void Build() {
    ReadEmbeddedNames();
    for (const fs::path& patch : List(source_ / "patches")) {
      const SheetBuilder sheets = ReadFolder(patch, GetGameSchema(), references_);
      CheckLengths(sheets, GetPatchLists(), *problems_);
      AddNamedTexts(sheets, references_);
      Finish(sheets, Constants::PATCHES_SUBDIR, patch.filename().string());
    }
    SheetBuilder shapes = ReadFolder(source_ / "shapes", GetSimDataSchema(), references_);
    CompleteLists(shapes, GetShapeLists());
    Finish(shapes, Constants::ASSETS_SUBDIR, Constants::ASSET_SIM_DATA_FILE);
    Finish(ReadFolder(source_ / "scripts", GetScriptContentsManifestSchema(), references_),
           Constants::SCRIPTS_SUBDIR, Constants::SCRIPT_CONTENTS_MANIFEST);
    Finish(ReadFolder(source_ / "behaviors", GetBehaviorContentsManifestSchema(), references_),
           Constants::BEHAVIORS_SUBDIR, Constants::BEHAVIOR_CONTENTS_MANIFEST);
    BuildMaps();
    BuildStrings("strings");
    BuildStrings("embedded_strings");
    BuildScripts();
    BuildArt();
    BuildUi();
    BuildAudio();
    references_.Check(*problems_);
    for (const References& references : map_references_) references.Check(*problems_);
    for (const std::string& name : embedded_names_) {
      problems_->Add((source_ / "embedded_bundles").string(), "there is no file " + name);
    }
  }

  const std::vector<SheetFile>& GetFiles() const { return files_; }
  const std::vector<BundleFile>& GetBundles() const { return bundles_; }

 private:
  void ReadEmbeddedNames() {
    const std::string path = (source_ / "embedded_bundles").string();
    if (!Files::Exists(path)) return;
    const Bytes text = Files::ReadAll(path);
    for (const std::string& line : Pellix::StringUtils::StringToList(Pellix::AsText(text), "\n")) {
      if (!line.empty() && line[0] != '#') embedded_names_.insert(line);
    }
  }

  /// In the order of names, so that every machine builds the same.
  static std::vector<fs::path> List(const fs::path& folder, std::string_view extension = "") {
    std::vector<fs::path> paths;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(folder, missing)) {
      if (extension.empty() || entry.path().extension() == extension) paths.push_back(entry);
    }
    std::ranges::sort(paths);
    return paths;
  }

  /// All tables of a folder make one file.
  SheetBuilder ReadFolder(const fs::path& folder, Pellix::Schema schema, References& references) {
    SheetBuilder sheets(schema, &references, problems_);
    for (const fs::path& table : List(folder, ".table")) AddTables(table, sheets);
    return sheets;
  }

  std::vector<SourceTable> ReadTablesOf(const fs::path& path) {
    const Bytes text = Files::ReadAll(path.string());
    return ReadTables(Pellix::AsText(text), path.string(), *problems_);
  }

  void AddTables(const fs::path& path, SheetBuilder& sheets) {
    for (const SourceTable& table : ReadTablesOf(path)) sheets.Add(table);
  }

  /// The bundle of a folder; the names of what is in it.
  std::vector<std::string> BuildBundle(const fs::path& folder, const std::string& path,
                                       bool is_shipped) {
    ArtBuilder builder(problems_);
    std::vector<SourceTable> tables;
    for (const fs::path& file : List(folder)) {
      if (file.extension() == ".png") {
        builder.AddPicture(file.stem().string(), Files::ReadAll(file.string()));
        continue;
      }
      for (SourceTable& table : ReadTablesOf(file)) tables.push_back(std::move(table));
    }
    bundles_.push_back({is_shipped, path, builder.Build(tables)});
    CheckArt(folder.string(), bundles_.back().Content, *problems_);
    return builder.GetNames();
  }

  void BuildArt() {
    SourceTable manifest{.Sheet = "Manifest",
                         .HasEntries = false,
                         .Place = source_.string(),
                         .Columns = {"BundleName"},
                         .Rows = {}};
    std::string dependencies;  // None: each bundle has all that it needs.
    for (const fs::path& folder : List(source_ / "art")) {
      const std::string name = folder.filename().string();
      const std::string path = ContentLoadingUtils::GetQualityBundlePath(name, false);
      dependencies += path.substr(path.rfind('/') + 1) + "\n";
      for (const std::string& object : BuildBundle(folder, path, false)) {
        manifest.Rows.push_back({folder.string(), {object, name}});
      }
    }
    Pellix::BundleWriter bundle;
    bundle.Add(Pellix::AssetManager::MANIFEST_ASSET_NAME, Pellix::ToBytes(dependencies));
    bundles_.push_back(
        {false, ContentLoadingUtils::GetEngineBinaryManifestPath(Constants::ASSETBUNDLE_TARGET),
         bundle.Write()});
    SheetBuilder sheets(GetAssetManifestSchema(), &references_, problems_);
    sheets.Add(manifest);
    Finish(sheets, Constants::ASSETS_SUBDIR, Constants::ASSET_MANIFEST_FILE);
  }

  /// Screens and atlases ship with the program.
  void BuildUi() {
    for (const fs::path& folder : List(source_ / "ui")) {
      BuildBundle(folder, folder.filename().string() + Constants::ASSETBUNDLE_EXT, true);
    }
  }

  /// Only the main bank is too large to ship.
  void BuildAudio() {
    for (const fs::path& folder : List(source_ / "audio")) {
      const std::string name = folder.filename().string();
      const bool is_shipped = name != Constants::AUDIO_MAIN_FILE;
      BuildBundle(
          folder,
          is_shipped ? name + Constants::ASSETBUNDLE_EXT : ContentLoadingUtils::GetAudioPath(name),
          is_shipped);
    }
  }

  void CompleteLists(SheetBuilder& sheets, std::span<const ParallelLists> groups) {
    CheckLengths(sheets, groups, *problems_);
    for (const ParallelLists& lists : groups) sheets.FillUp(lists);
  }

  void BuildMaps() {
    SheetBuilder manifest(GetMapContentsManifestSchema(), &references_, problems_);
    for (const fs::path& map : List(source_ / "maps")) {
      References& references = map_references_.emplace_back(&references_);
      SheetBuilder sheets = ReadFolder(map, GetMapSchema(), references);
      CompleteLists(sheets, GetMapLists());
      CheckMap(sheets, references, *problems_);
      manifest.Add(ListContents(map, sheets));
      Finish(sheets, Constants::MAPS_SUBDIR, map.filename().string());
    }
    Finish(manifest, Constants::MAPS_SUBDIR, Constants::MAP_CONTENTS_MANIFEST);
  }

  void BuildStrings(const std::string& kind) {
    std::vector<Translation> translations;
    for (const fs::path& folder : List(source_ / kind)) {
      const std::string locale = folder.filename().string();
      translations.push_back(
          {locale, ReadFolder(folder, Pellix::GetSchemaOf<StringsSheetId>(), references_)});
      Finish(translations.back().Strings, kind, Pellix::Format("{0}_{1}", kind, locale));
    }
    CheckTranslations(translations, *problems_);
  }

  void BuildScripts() {
    for (const fs::path& file : List(source_ / "scripts", ".script")) {
      const Bytes text = Files::ReadAll(file.string());
      const ScriptSource script = ReadScript(Pellix::AsText(text), file.string(), *problems_);
      files_.push_back({"scripts", ContentLoadingUtils::GetScriptPath(file.stem().string()).Name,
                        Pellix::WriteSheetFile(script.Sheets)});
    }
  }

  void Finish(const SheetBuilder& sheets, const std::string& kind, const std::string& name) {
    files_.push_back({kind, name + ".json.qvy", Pellix::WriteSheetFile(sheets.GetSheets()),
                      embedded_names_.erase(name) > 0});
  }

  fs::path source_;
  Problems* problems_;
  References references_;
  std::deque<References> map_references_;  // Each map has points and zones of its own.
  std::vector<SheetFile> files_;
  std::vector<BundleFile> bundles_;
  std::set<std::string> embedded_names_;
};

}  // namespace

void BuildContent(const std::string& source, const std::string& output, Problems& problems) {
  Builder builder(source, &problems);
  builder.Build();
  if (problems.IsEmpty()) PackContent(builder.GetFiles(), builder.GetBundles(), output);
}

}  // namespace Vantor
