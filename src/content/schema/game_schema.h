#pragma once

#include "content/schema.h"

namespace Vantor {

/// The schema of the game's content database: all sheets of `SheetId`.
Pellix::Schema GetGameSchema();
/// The schema of a map's own database.
Pellix::Schema GetMapSchema();
Pellix::Schema GetSimDataSchema();
/// The schema of a string table. `Lang` is less strict: it takes the column "Text" of any sheet.
Pellix::Schema GetStringsSchema();

Pellix::Schema GetAssetManifestSchema();
Pellix::Schema GetMapContentsManifestSchema();
Pellix::Schema GetScriptContentsManifestSchema();
Pellix::Schema GetBehaviorContentsManifestSchema();

}  // namespace Vantor
