/*
 * Gives each database its schema, collected from the sheets that are declared for its enum of
 * sheet ids. The functions pass only the enum, so the sheets themselves come in through the
 * headers included here.
 */
#include "content/schema/game_schema.h"

#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/map_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/retired_sheets.h"
#include "content/schema/shape_sheets.h"
#include "content/schema/strings_sheets.h"
#include "content/schema/world_sheets.h"

namespace Vantor {

Pellix::Schema GetGameSchema() { return Pellix::GetSchemaOf<SheetId>(); }
Pellix::Schema GetMapSchema() { return Pellix::GetSchemaOf<MapSheetId>(); }
Pellix::Schema GetSimDataSchema() { return Pellix::GetSchemaOf<SimDataSheetId>(); }
Pellix::Schema GetStringsSchema() { return Pellix::GetSchemaOf<StringsSheetId>(); }

// The manifests have an enum each, and so a schema each. Their columns may still refer across
// databases: `ScriptsManifest` names rows of `SheetId` sheets and of `BehaviorsManifest`.
Pellix::Schema GetAssetManifestSchema() { return Pellix::GetSchemaOf<ManifestSheetId>(); }
Pellix::Schema GetMapContentsManifestSchema() {
  return Pellix::GetSchemaOf<MapContentsManifestSheetId>();
}
Pellix::Schema GetScriptContentsManifestSchema() {
  return Pellix::GetSchemaOf<ScriptContentsManifestSheetId>();
}
Pellix::Schema GetBehaviorContentsManifestSchema() {
  return Pellix::GetSchemaOf<BehaviorContentsManifestSheetId>();
}

}  // namespace Vantor
