/*
 * Gives tests the sample game's sheets straight from the built content on disk. A data file is
 * mapped to its bundle, whose main asset holds the sheet bytes, and these are applied to a
 * database as a patch. The list of heroes comes from a database filled in this way, and single
 * cells are changed by a patch written in memory.
 */
#include "testing/sample_files.h"

#include <algorithm>

#include "content/configs/constants.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/sheet_id.h"
#include "core/vantor.h"
#include "platform/bundles/bundle.h"
#include "platform/scenes/asset.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "testing/test_application.h"

namespace Vantor {

// File names in the content folder are in lower case, which matters where the file system tells
// cases apart.
static std::string GetSamplePath(const ContentLoadingUtils::DataFile& file) {
  return GetSampleContent() + "/content/" + Text::ToLower(file.BundlePath);
}

bool HasSampleFile(const ContentLoadingUtils::DataFile& file) {
  return Files::Exists(GetSamplePath(file));
}

Bytes ReadSampleFile(const ContentLoadingUtils::DataFile& file) {
  const std::string path = GetSamplePath(file);
  const auto bundle = Bundle::OpenBytes(Files::ReadAll(path), path);
  // `As` gives null if the main asset is of another type.
  const auto asset = As<TextAsset>(bundle->ReadNow(bundle->GetMainName()));
  if (!asset) throw Exception("There is no sheet file in " + path);
  return asset->CopyBytes();
}

void ApplySampleFile(ContentDatabase& database, const ContentLoadingUtils::DataFile& file) {
  if (!database.ApplyPatch(ReadSampleFile(file))) throw Exception("Cannot read " + file.Name);
}

void ApplySamplePatches(ContentDatabase& content) {
  // Keeps the order of the list, since each patch is applied on top of those before.
  for (const std::string patch : Constants::DEFAULT_PATCHES) {
    ApplySampleFile(content, ContentLoadingUtils::GetDataFile(Constants::PATCHES_SUBDIR,
                                                              patch + Constants::QVY_EXT));
  }
}

// Computed at the first call and then shared, so cells that a test changes in its own database
// don't affect it.
const std::vector<std::string>& GetHeroes() {
  static const std::vector<std::string> heroes = [] {
    ContentDatabase content(GetGameSchema());
    ApplySamplePatches(content);
    std::vector<std::string> uids;
    for (const Row& character : content.GetRows(SheetId::Characters)) {
      if (!character.GetBool(CharactersColumnId::IsCollectible)) continue;
      uids.emplace_back(character.GetUid());
    }
    std::ranges::sort(uids);
    return uids;
  }();
  return heroes;
}

// Builds a sheet of one row and two columns: "Uid" selects the row, and the other column takes its
// name and type from the schema, so that the cell is written as the database expects it.
void SetCell(ContentDatabase& content, std::string_view uid, Column column,
             SheetSource::Cell cell) {
  const ColumnSpec& spec = GetSpec(content.GetSchema(), column);
  const SheetSource source{
      .Name = std::string(GetSpec(content.GetSchema(), column.Sheet).Name),
      .Columns = {{"Uid"}, {std::string(spec.Name), spec.Type.Holds, spec.Type.IsList}},
      .Rows = {{std::string(uid), std::move(cell)}}};
  if (!content.ApplyPatch(WriteSheetFile({&source, 1}))) {
    throw Exception(Format("The cell {0} of {1} does not fit its sheet", spec.Name, uid));
  }
}

}  // namespace Vantor
