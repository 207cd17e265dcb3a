#pragma once

#include <string>
#include <string_view>

#include "content/schema.h"

namespace Vantor {

/// Finds the scripts that rows of the content name, and their files.
class ScriptUtils {
 public:
  /// Lets the asset manager load the script's file, by the name that this returns.
  static std::string AddScriptToManifest(std::string_view script_id);
  /// The script that a row has in `column`; empty if it has none.
  static std::string_view GetScriptId(std::string_view row_uid, Pellix::Column column);
  /// The number that a row has in `column`; 0 if it has none.
  static int32_t GetScriptSetting(std::string_view row_uid, Pellix::Column column);
};

}  // namespace Vantor
