#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "assets/content_loading_utils.h"
#include "content/content_database.h"
#include "content/sheet_writer.h"

namespace Vantor {

bool HasSampleFile(const ContentLoadingUtils::DataFile& file);
/// Reads a sheet file of the sample game, immediately and without an asset manager. Throws if there
/// is none.
Pellix::Bytes ReadSampleFile(const ContentLoadingUtils::DataFile& file);
/// Reads a sheet file of the sample game into `database`.
void ApplySampleFile(Pellix::ContentDatabase& database, const ContentLoadingUtils::DataFile& file);
/// Applies the sample game's default patches to `content`.
void ApplySamplePatches(Pellix::ContentDatabase& content);
/// Uids of the characters that players can own, sorted.
const std::vector<std::string>& GetHeroes();
/// Sets a cell, and adds its row if necessary. Throws if the cell doesn't fit its sheet.
void SetCell(Pellix::ContentDatabase& content, std::string_view uid, Pellix::Column column,
             Pellix::SheetSource::Cell cell);

}  // namespace Vantor
