#pragma once

#include "content/schema.h"

namespace Vantor {

/// Of the game's content database: all sheets of `SheetId`.
Pellix::Schema GetGameSchema();
/// Of a map's own database.
Pellix::Schema GetMapSchema();
Pellix::Schema GetSimDataSchema();
/// Of a string table. `Lang` is less strict: it takes the column "Text" of any sheet.
Pellix::Schema GetStringsSchema();

Pellix::Schema GetAssetManifestSchema();
Pellix::Schema GetMapContentsManifestSchema();
Pellix::Schema GetScriptContentsManifestSchema();
Pellix::Schema GetBehaviorContentsManifestSchema();

}  // namespace Vantor
