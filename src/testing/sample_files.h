#pragma once

#include "assets/content_loading_utils.h"
#include "content/content_database.h"

namespace Vantor {

bool HasSampleFile(const ContentLoadingUtils::DataFile& file);
/// A sheet file of the sample game, at once and without an asset manager. Throws if there is none.
Pellix::Bytes ReadSampleFile(const ContentLoadingUtils::DataFile& file);
/// The same into a database.
void ApplySampleFile(Pellix::ContentDatabase& database, const ContentLoadingUtils::DataFile& file);
/// All tables of the sample game.
void ApplySamplePatches(Pellix::ContentDatabase& content);

}  // namespace Vantor
