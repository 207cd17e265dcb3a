/*
 * Turns a folder of sources into the game's files. BuildContent sets up one Builder, which keeps
 * its results in memory, and calls PackContent only if there are no problems. Each step of the
 * build reads its own folder, adds the names it defines to shared References, and appends to the
 * lists of files or bundles. References are checked after the last step, so a table may name a row
 * that a later step adds. The steps still depend on each other: shapes come before patches,
 * patches and maps before scripts, and art before UI.
 */
#include "content_builder.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "art/art_builder.h"
#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "bundle_checks.h"
#include "camera_input/rendering/component_types.h"
#include "combat_checks.h"
#include "content/configs/constants.h"
#include "content/schema/game_schema.h"
#include "content/schema/map_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/shared_names.h"
#include "content/schema/strings_sheets.h"
#include "content/string_id.h"
#include "content_packer.h"
#include "core/utils/string_utils.h"
#include "map_checks.h"
#include "network/replication/network_start_position.h"
#include "patch_checks.h"
#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_manifest.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "repeated_rows.h"
#include "script/nodes/tutorials/open_screens.h"
#include "script_contents.h"
#include "script_source.h"
#include "shape_checks.h"
#include "sheet_builder.h"
#include "source_tree.h"
#include "studio/studio.h"
#include "translations.h"
#include "tree_source.h"
#include "ui/bindings/all_bindings.h"
#include "ui/ui_builder.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

namespace {

namespace fs = std::filesystem;
using Pellix::StringUtils;

/// All scripts that a map names.
std::vector<std::string> ListScripts(const SheetBuilder& map) {
  std::vector<std::string> scripts = map.GetUids(MapSheetId::Scripts);
  // The level's own script stands in the metadata, in the row "0", apart from the list above.
  const auto level_script = map.Get<std::string>("0", MetadataColumnId::Script);
  if (!level_script.empty()) scripts.push_back(level_script);
  return scripts;
}

/// Lists the art, scripts and objects that a map needs, as a table for the maps' manifest.
SourceTable ListContents(const fs::path& map, const SheetBuilder& sheets) {
  // A set, since many objects can share one asset: each is listed once, and in sorted order
  // whatever the order of the objects.
  std::set<std::string> art;
  for (const std::string& uid : sheets.GetUids(MapSheetId::LevelObjects)) {
    const auto asset = sheets.Get<std::string>(uid, MapObjectColumnId::MongoId);
    if (!asset.empty()) art.insert(asset);
  }
  const auto join = [](const std::vector<std::string>& names) {
    return StringUtils::ListToString(names, ", ");
  };
  // The first cell is the uid of the row, here the map's folder name. The others follow the order
  // of Columns, so three columns take four cells.
  const std::vector<std::string> cells = {map.filename().string(), join({art.begin(), art.end()}),
                                          join(ListScripts(sheets)),
                                          join(sheets.GetUids(MapSheetId::DynamicTypes))};
  return {.Sheet = "MapsManifest",
          .Place = map.string(),
          .Columns = {"ArtAssets", "Scripts", "DynamicObjects"},
          .Rows = {{map.string(), cells}}};
}

/// Makes all files in memory, and finds problems on the way.
class Builder {
 public:
  // The builder keeps `problems` as a pointer, so it must outlive the builder.
  Builder(const std::string& source, Problems* problems)
      : sources_(source, problems), problems_(problems) {}

  /// Requires the texts and constants that the program names. Instead of a missing text, players
  /// would see an error message; a missing limit would be 0.
  void AskForRowsOfProgram() {
    for (const char* id : StringId::ALL_IDS) {
      // This only notes a reference under a place in the program's source; Build checks it at its
      // end, so this method must run before Build.
      references_.Add({"src/content/string_id_list.inc", id},
                      Pellix::ColumnTypes::RowOf(StringsSheetId::Strings), id);
    }
    for (const auto& constant : TarvoShared::GameConstants::GetAllRules()) {
      const std::string key =
          std::visit([](const auto& c) { return std::string(c.Key); }, constant);
      references_.Add({"src/player_model/context/game_constants.inc", key},
                      Pellix::ColumnTypes::RowOf(SheetId::GameConstants), key);
    }
  }

  // The order of the steps matters. The names in embedded_names_ must be read before the first
  // Finish, which crosses them off. Patches need the shapes for CheckCombat. Scripts need
  // patches_, map_scripts_ and map_references_, which patches and maps fill. The UI takes the art
  // bundles and the scenery of the maps; audio follows it, because BuildUi would otherwise hand
  // the sound bundles to the Studio as well.
  void Build() {
    AddNamesOfProgram();
    ReadEmbeddedNames();
    BuildPatches(BuildShapes());
    BuildTrees();
    BuildMaps();
    BuildStrings();
    BuildCensoredWords();
    BuildScripts();
    BuildArt();
    BuildUi();
    BuildAudio();
    references_.Check(*problems_);
    // Each map is checked against its own references first. Its rows then go into any_map_, which
    // can only be checked once the loop has gathered the rows of all maps.
    for (const auto& [map, references] : map_references_) {
      references.Check(*problems_);
      any_map_.AddRowsOf(references);
    }
    any_map_.Check(*problems_);
    // Finish has erased each name for which it made a file, so the names left here have none.
    for (const std::string& name : embedded_names_) {
      problems_->Add(GetPath("embedded_bundles").string(), "there is no file " + name);
    }
    // Comes after all steps, since a file counts as unread until one of them has read it.
    sources_.ReportUnread();
    CheckBundles(bundles_, *problems_);
  }

  const std::vector<SheetFile>& GetFiles() const { return files_; }
  const std::vector<BuiltBundle>& GetBundles() const { return bundles_; }

 private:
  fs::path GetPath(std::string_view name) const { return sources_.GetRoot() / name; }

  /// Adds the screens, templates, buttons and columns that scripts may name.
  void AddNamesOfProgram() {
    for (const std::string_view screen : GetScreenNames()) {
      references_.AddRow(kScreen.Refers[0], screen);
    }
    for (const Pellix::TemplateDescription* binding : GetAllBindings()) {
      references_.AddRow(kTemplate.Refers[0], binding->AssetName);
      for (const Pellix::ElementDescription& element : binding->Elements) {
        if (element.Type != Pellix::ElementType::Button) continue;
        references_.AddRow(kButton.Refers[0], element.Name);
      }
    }
    for (const Pellix::SheetSpec& sheet : GetGameSchema()) {
      // Each sheet gets a list of its own for its columns, so a column's name is looked up within
      // the sheet that has it.
      const std::string columns = Pellix::Format(kColumnOfSheet.Refers[0], sheet.Name);
      for (const Pellix::ColumnSpec& column : sheet.Columns) {
        references_.AddRow(columns, column.Name);
      }
    }
  }

  void ReadEmbeddedNames() {
    const fs::path path = GetPath("embedded_bundles");
    if (!fs::exists(path)) return;
    for (const std::string& name : sources_.ReadList(path)) embedded_names_.insert(name);
  }

  /// All tables of a folder make one file.
  SheetBuilder ReadFolder(const fs::path& folder, Pellix::Schema schema, References& references) {
    SheetBuilder sheets(schema, &references, problems_);
    std::vector<SourceTable> tables = sources_.ReadTablesOf(folder);
    // Rows with a time like "2026-06-20T00:00:00.000 every 28 days" are multiplied here, while all
    // tables of the folder are at hand and before they are added to the sheets.
    RepeatRows(tables, *problems_);
    for (SourceTable& table : tables) sheets.Add(std::move(table));
    // Waits for the last table, since the cells of one row can be spread over several tables.
    sheets.CheckFixedLengths();
    return sheets;
  }

  /// The default patches are applied in their order. Any other patch is applied on top of all of
  /// them.
  void BuildPatches(const SheetBuilder& shapes) {
    // The rank is the position in DEFAULT_PATCHES. Folders that aren't listed get its end and sort
    // last; the stable sort leaves them in the order of ListFolders. So "base" goes before
    // "autumn" if only "base" is listed.
    const auto get_rank = [](const fs::path& folder) {
      const std::string file = folder.filename().string() + Constants::JSON_EXT;
      return std::ranges::find(Constants::DEFAULT_PATCHES, file);
    };
    std::vector<fs::path> folders = sources_.ListFolders("patches");
    std::ranges::stable_sort(folders, {}, get_rank);
    for (const fs::path& folder : folders) {
      SheetBuilder patch = ReadFolder(folder, GetGameSchema(), references_);
      // At this point patches_ holds just the default patches before this one, so the checks can
      // weigh the patch against those it is applied over.
      CheckPatch(patch, patches_, references_, *problems_);
      CheckCombat(patch, patches_, shapes, references_, *problems_);
      for (const std::string& map : patch.GetUids(SheetId::Maps)) {
        // A patch may change only one of the two cells of a map and leave the other to an earlier
        // patch, so both are looked up through all layers.
        const LayeredPatch all{patch, patches_};
        // Keyed by the map's asset name, which AskMapsFor compares with the names of the folders
        // in "maps".
        map_scripts_.emplace(all.Get(map, MapsColumnId::AssetName),
                             all.Get(map, MapsColumnId::OverrideScriptId));
      }
      // Must come before the move below, after which `patch` can't be relied on.
      Finish(patch, Constants::PATCHES_SUBDIR, folder.filename().string());
      // Other patches aren't kept, so none of them is checked on top of another optional one.
      if (get_rank(folder) != Constants::DEFAULT_PATCHES.end()) {
        patches_.push_back(std::move(patch));
      }
    }
  }

  SheetBuilder BuildShapes() {
    SheetBuilder shapes = ReadFolder(GetPath("shapes"), GetSimDataSchema(), references_);
    CompleteShapes(shapes, references_, *problems_);
    Finish(shapes, Constants::ASSETS_SUBDIR, Constants::ASSET_SIM_DATA_FILE);
    return shapes;
  }

  void BuildTrees() {
    const fs::path folder = GetPath("behaviors");
    SourceTable manifest{.Sheet = "BehaviorsManifest",
                         .Place = folder.string(),
                         .Columns = {"Dependencies"},
                         .Rows = {}};
    std::vector<TreeSource> trees;
    for (const fs::path& file : SourceTree::ListFiles(folder, ".tree")) {
      // The reference holds until the next emplace_back, which may move the trees; it isn't used
      // beyond this round of the loop.
      const TreeSource& tree = trees.emplace_back(
          ReadTree(file.stem().string(), sources_.ReadText(file), file.string(), *problems_));
      manifest.Rows.push_back(
          {file.string(), {tree.Uid, StringUtils::ListToString(tree.Dependencies, ", ")}});
      files_.push_back({Constants::BEHAVIORS_SUBDIR,
                        ContentLoadingUtils::GetBehaviorTreePath(tree.Uid).Name, tree.File});
    }
    // A fault in a tree would be reported again for each tree that links to it.
    if (problems_->IsEmpty()) CheckTrees(trees, folder.string(), *problems_);
    SheetBuilder sheets(GetBehaviorContentsManifestSchema(), &references_, problems_);
    sheets.Add(manifest);
    Finish(sheets, Constants::BEHAVIORS_SUBDIR, Constants::BEHAVIOR_CONTENTS_MANIFEST);
  }

  void BuildMaps() {
    SheetBuilder manifest(GetMapContentsManifestSchema(), &references_, problems_);
    for (const fs::path& map : sources_.ListFolders("maps")) {
      const std::string name = map.filename().string();
      References& references = map_references_.try_emplace(name, &references_, name).first->second;
      SheetBuilder sheets = ReadFolder(map, GetMapSchema(), references);
      // Comes before the sheets are listed, scanned for scenery and written, so that all three
      // work on the same completed sheets.
      CompleteMap(sheets, references, *problems_);
      manifest.Add(ListContents(map, sheets));
      for (const std::string& script : ListScripts(sheets)) map_scripts_.emplace(name, script);
      AddScenery(name, sheets);
      Finish(sheets, Constants::MAPS_SUBDIR, name);
    }
    Finish(manifest, Constants::MAPS_SUBDIR, Constants::MAP_CONTENTS_MANIFEST);
  }

  /// Collects the map's objects, for pictures of the map behind screens.
  void AddScenery(const std::string& map, const SheetBuilder& sheets) {
    using Id = MapObjectColumnId;
    for (const std::string& uid : sheets.GetUids(MapSheetId::LevelObjects)) {
      const auto model = sheets.Get<std::string>(uid, Id::MongoId);
      if (model.empty()) continue;
      // Takes three columns and reads them in the given order into x, y and z; the braces
      // guarantee this order.
      const auto get = [&](auto... columns) {
        return Pellix::Vector3{sheets.Get<float>(uid, columns)...};
      };
      scenery_.emplace_back(
          map, model,
          Pellix::Affine::Place(get(Id::PosX, Id::PosY, Id::PosZ),
                                Pellix::Quaternion::FromEuler(get(Id::RotX, Id::RotY, Id::RotZ)),
                                Pellix::Vector3::One()));
    }
  }

  void BuildStrings() {
    // Both kinds are built in full, each with its own files; the comparison then finds ids that
    // stand in both.
    const std::vector<Translation> loaded = BuildTranslations("strings");
    CheckAgainstEmbedded(loaded, BuildTranslations("embedded_strings"), *problems_);
  }

  std::vector<Translation> BuildTranslations(const std::string& kind) {
    std::vector<Translation> translations;
    for (const fs::path& folder : sources_.ListFolders(kind)) {
      const std::string locale = folder.filename().string();
      translations.push_back({locale, ReadFolder(folder, GetStringsSchema(), references_)});
      Finish(translations.back().Strings, kind, Pellix::Format("{0}_{1}", kind, locale));
    }
    // Comes after the loop, since the languages are compared with each other.
    CheckTranslations(translations, *problems_);
    return translations;
  }

  void BuildCensoredWords() {
    for (const fs::path& file : SourceTree::ListFiles(GetPath("censored_words"), ".txt")) {
      const std::vector<std::string> words = sources_.ReadList(file);
      for (const std::string& word : words) {
        // A word is in order if lower-casing leaves it unchanged. Other words are reported, which
        // keeps the whole output from being written.
        if (word == Pellix::Text::ToLower(word)) continue;
        problems_->Add(file.string(), "not in lower case: " + word);
      }
      files_.push_back({SheetFile::RESOURCE, "censoredWords/bad-words-" + file.stem().string(),
                        Pellix::ToBytes(StringUtils::ListToString(words, "\n"))});
    }
  }

  /// The line "Use NAME" includes the nodes of "NAME.part", which scripts can share.
  std::vector<ScriptText> ReadScriptTexts(const fs::path& file) {
    constexpr std::string_view kUse = "Use ";
    // The first text is the script itself, filled line by line below; each part follows as a text
    // of its own with its own place.
    std::vector<ScriptText> texts = {{file.string(), ""}};
    for (const std::string& line : StringUtils::StringToList(sources_.ReadText(file), "\n")) {
      if (line.starts_with(kUse)) {
        const std::string name(Pellix::Text::Trim(line.substr(kUse.size())));
        const fs::path part = file.parent_path() / (name + ".part");
        if (fs::exists(part)) {
          texts.push_back({part.string(), sources_.ReadText(part)});
        } else {
          problems_->Add(file.string(), "there is no " + part.filename().string());
        }
      } else {
        texts[0].Text += line;
      }
      texts[0].Text += "\n";
    }
    return texts;
  }

  void BuildScripts() {
    const fs::path folder = GetPath("scripts");
    SheetBuilder manifest = ReadFolder(folder, GetScriptContentsManifestSchema(), references_);
    for (const fs::path& file : SourceTree::ListFiles(folder, ".script")) {
      const std::string uid = file.stem().string();
      // Gathers what this one script defines and names, apart from the shared references, because
      // the places it names must be looked up per map.
      References names;
      const ScriptSource script = ReadScript(ReadScriptTexts(file), *problems_, &names);
      files_.push_back({Constants::SCRIPTS_SUBDIR, ContentLoadingUtils::GetScriptPath(uid).Name,
                        Pellix::WriteSheetFile(script.Sheets)});
      references_.AddRowsOf(names);
      AskMapsFor(uid, names);
      ListScriptContents(uid, file.string(), names, references_, patches_, manifest);
    }
    Finish(manifest, Constants::SCRIPTS_SUBDIR, Constants::SCRIPT_CONTENTS_MANIFEST);
  }

  /// The places that a script names must exist on each map that uses the script. If no map does, as
  /// for the script of a character, each place must exist on at least one map.
  void AskMapsFor(const std::string& script, const References& names) {
    bool is_for_maps = false;
    for (auto& [map, references] : map_references_) {
      if (!map_scripts_.contains({map, script})) continue;
      references.AddReferencesOf(names);
      is_for_maps = true;
    }
    if (!is_for_maps) any_map_.AddReferencesOf(names);
  }

  void BuildArt() {
    SourceTable manifest{.Sheet = "Manifest",
                         .HasEntries = false,
                         .Place = GetPath("art").string(),
                         .Columns = {"BundleName"},
                         .Rows = {}};
    Pellix::BundleManifest dependencies;
    for (const fs::path& folder : sources_.ListFolders("art")) {
      const std::string name = folder.filename().string();
      const std::string path = ContentLoadingUtils::GetQualityBundlePath(name, false);
      for (const std::string& object : BuildBundle(folder, path, false)) {
        manifest.Rows.push_back({folder.string(), {object, name}});
      }
      // bundles_.back() is the bundle that BuildBundle has just appended in the head of the loop
      // above, so no other bundle may be added in between.
      dependencies.Add(ContentLoadingUtils::GetQualityBundlePath(name, true),
                       *Pellix::BundleFile::FromBytes(bundles_.back().Content));
    }
    AddDependencies(dependencies,
                    ContentLoadingUtils::GetEngineBinaryManifestPath(Constants::ASSETBUNDLE_TARGET),
                    false);
    SheetBuilder sheets(GetAssetManifestSchema(), &references_, problems_);
    sheets.Add(manifest);
    Finish(sheets, Constants::ASSETS_SUBDIR, Constants::ASSET_MANIFEST_FILE);
  }

  void BuildUi() {
    Studio studio;
    for (const BuiltBundle& bundle : bundles_) {
      // Only bundles from a source folder hold art. The one from AddDependencies has an empty
      // Source and is passed over.
      if (!bundle.Source.empty()) studio.AddArt(bundle.Content);
    }
    for (const auto& [map, model, place] : scenery_) studio.AddScenery(map, model, place);
    UiBuilder builder(&sources_, &studio, problems_);
    Pellix::BundleManifest dependencies;
    for (BuiltBundle& bundle : builder.Build()) {
      if (bundle.IsShipped) {
        // Must be read before the move below takes the content away.
        dependencies.Add(bundle.Path, *Pellix::BundleFile::FromBytes(bundle.Content));
      }
      bundles_.push_back(std::move(bundle));
    }
    AddDependencies(dependencies, Constants::UI_MANIFEST, true);
    // The sprites are added only now, after builder.Build(), yet cells of earlier steps may name
    // them, since references_ is checked at the end.
    for (const std::string& sprite : builder.GetAtlasSprites()) {
      references_.AddRow(kSprite.Refers[0], sprite);
    }
  }

  /// All sound banks ship with the program, except for the main one, which is too large.
  void BuildAudio() {
    for (const fs::path& folder : sources_.ListFolders("audio")) {
      const std::string name = folder.filename().string();
      const bool is_shipped = name != Constants::AUDIO_MAIN_FILE;
      BuildBundle(
          folder,
          is_shipped ? name + Constants::ASSETBUNDLE_EXT : ContentLoadingUtils::GetAudioPath(name),
          is_shipped);
    }
  }

  /// Builds the bundle of a folder, and returns the names of its assets.
  std::vector<std::string> BuildBundle(const fs::path& folder, const std::string& path,
                                       bool is_shipped) {
    ArtBuilder builder(problems_);
    builder.AddPictures(sources_, folder);
    const std::vector<SourceTable> tables = sources_.ReadTablesOf(folder);
    for (const SourceTable& table : tables) {
      AddAudioEvents(table);
      if (table.Sheet != kAnimatorsSheet) continue;
      // The first cell is the uid, here the name of an animator that other cells may refer to.
      for (const SourceTable::Row& row : table.Rows) references_.AddRow(table.Sheet, row.Cells[0]);
    }
    bundles_.push_back({is_shipped, path, builder.Build(tables), folder.string()});
    for (const std::string& locator : builder.GetLocators()) {
      references_.AddRow(kLocatorsSheet, locator);
    }
    return builder.GetNames();
  }

  /// Collects the table's audio events, so that cells can refer to them.
  void AddAudioEvents(const SourceTable& table) {
    const auto column = std::ranges::find(table.Columns, "Event");
    if (table.Sheet != kAudioEvent.Refers[0] || column == table.Columns.end()) return;
    for (const SourceTable::Row& row : table.Rows) {
      // Cells[0] is the uid, so column 0 is found in Cells[1]. The cell comes straight from the
      // source table, hence the Unescape.
      references_.AddRow(table.Sheet, Unescape(row.Cells[column - table.Columns.begin() + 1]));
    }
  }

  void AddDependencies(const Pellix::BundleManifest& dependencies, const std::string& path,
                       bool is_shipped) {
    Pellix::BundleWriter bundle;
    bundle.Add(Pellix::AssetManager::MANIFEST_ASSET_NAME, Pellix::ToBytes(dependencies.Write()));
    bundles_.push_back({is_shipped, path, bundle.Write()});
  }

  void Finish(const SheetBuilder& sheets, const std::string& kind, const std::string& name) {
    // erase returns 1 if embedded_bundles lists the name. That marks the file and at the same time
    // crosses the name off, so that Build can report the names for which no file was made.
    files_.push_back({kind, name + Constants::JSON_EXT + Constants::QVY_EXT,
                      Pellix::WriteSheetFile(sheets.GetSheets()), embedded_names_.erase(name) > 0});
  }

  SourceTree sources_;
  Problems* problems_;
  References references_;
  // The references of each map, which has its own points and zones.
  std::map<std::string, References> map_references_;
  // Gathers the rows of all maps, for scripts that no map uses.
  References any_map_{&references_, "any map"};
  std::set<std::pair<std::string, std::string>> map_scripts_;  // Map, script.
  std::vector<SheetBuilder> patches_;                          // The default ones, in their order.
  std::vector<SheetFile> files_;
  std::vector<BuiltBundle> bundles_;
  std::vector<std::tuple<std::string, std::string, Pellix::Affine>> scenery_;  // Map, model, place.
  std::set<std::string> embedded_names_;
};

}  // namespace

void BuildContent(const std::string& source, const std::string& output, Problems& problems,
                  bool is_whole) {
  Pellix::RegisterLightPacksAndTrails();
  RegisterGameUiComponents();
  NetworkStartPosition::Register();
  Builder builder(source, &problems);
  if (is_whole) builder.AskForRowsOfProgram();
  builder.Build();
  // Problems that were in `problems` before the call also keep the output from being written.
  if (problems.IsEmpty()) PackContent(builder.GetFiles(), builder.GetBundles(), output);
}

}  // namespace Vantor
