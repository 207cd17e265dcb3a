/*
 * Looks up script ids and settings in the content database, and adds a script's file to the
 * manifest.
 */
#include "script/script_utils.h"

#include "assets/content_loading_utils.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/host/service.h"

namespace Vantor {

std::string ScriptUtils::AddScriptToManifest(std::string_view script_id) {
  const ContentLoadingUtils::DataFile file = ContentLoadingUtils::GetScriptPath(script_id);
  ContentLoadingUtils::AddBinaryToManifest(file);
  return file.Name;
}

std::string_view ScriptUtils::GetScriptId(std::string_view row_uid, Pellix::Column column) {
  const Pellix::ContentDatabase& content = Pellix::Service::GetContentDatabase();
  // The column holds the uid of another row, not the script id itself. That row's ScriptId column
  // has the id; an empty uid skips the second lookup.
  const std::string_view script = content.GetString(row_uid, column, "");
  return script.empty() ? "" : content.GetString(script, ScriptComponentDataColumnId::ScriptId, "");
}

int32_t ScriptUtils::GetScriptSetting(std::string_view row_uid, Pellix::Column column) {
  return Pellix::Service::GetContentDatabase().GetInt(row_uid, column);
}

}  // namespace Vantor
