/*
 * Works out which rows a script may need and writes them to its row of the manifest, one column
 * for each kind. The search starts at the rows that the script names and follows them through the
 * layered patches. This gives one mixed set of uids, which `known` then sorts into the columns.
 */
#include "script_contents.h"

#include <set>
#include <vector>

#include "content/schema/actions_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/world_sheets.h"

namespace Vantor {

/// Indirect dependencies of a script: the actions of timelines, the actions' projectiles, and the
/// objects that the projectiles spawn.
static std::set<std::string> ListConsequences(const References& names,
                                              std::span<const SheetBuilder> patches) {
  if (patches.empty()) return {};
  // The newest patch is the top layer: of three patches, the third lies over the first two.
  const LayeredPatch patch{patches.back(), patches.first(patches.size() - 1)};
  const auto get_named = [&](SheetId sheet) {
    return names.GetNamed(Pellix::EnumTable<SheetId>::GetName(sheet));
  };
  std::set<std::string> all;
  // Begins with the projectiles that the script names itself, so that one loop serves these and
  // those of actions.
  std::set<std::string> projectiles = get_named(SheetId::Projectiles);
  for (const std::string& timeline : get_named(SheetId::ActionTimeline)) {
    for (const std::string& action :
         patch.Get<std::vector<std::string>>(timeline, ActionTimelineColumnId::Actions)) {
      all.insert(action);
      projectiles.insert(patch.Get(action, ActionFireColumnId::Projectile));
    }
  }
  for (const std::string& projectile : projectiles) {
    all.insert(projectile);
    all.insert(patch.Get(projectile, ProjectilesColumnId::HitSpawnId));
  }
  return all;
}

void ListScriptContents(const std::string& script, const std::string& place,
                        const References& names, const References& known,
                        std::span<const SheetBuilder> patches, SheetBuilder& manifest) {
  using Id = ScriptsManifestColumnId;
  const std::set<std::string> consequences = ListConsequences(names, patches);
  for (const Pellix::Column column :
       {Id::ActionVfxAssets, Id::BehaviorAssets, Id::BuffAssets, Id::CharacterAssets,
        Id::DynamicObjectAssets, Id::ProjectileAssets, Id::WeaponAssets}) {
    const std::string_view sheet =
        GetSpec(GetScriptContentsManifestSchema(), column).Type.Refers[0];
    std::set<std::string> uids = names.GetNamed(sheet);
    // The uids don't tell their sheet. One that is a row of several sheets gets into each of their
    // columns; one that is no row of this sheet is left out.
    for (const std::string& uid : consequences) {
      if (known.HasRow(sheet, uid)) uids.insert(uid);
    }
    manifest.AddTexts(script, column, uids, place);
  }
}

}  // namespace Vantor
