#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "core/collections/text_map.h"
#include "platform/system/bytes.h"

namespace Pellix {

class ContentDatabase;
class Script;

/// The content of all scripts that have been loaded, for both simulations.
class ScriptManager {
 public:
  ScriptManager();
  ScriptManager(const ScriptManager&) = delete;
  ScriptManager& operator=(const ScriptManager&) = delete;
  ~ScriptManager();

  /// Reads a script's file, once and for all: later ones of the same id are not looked at. Null,
  /// with the reason in the log, if the file cannot be read.
  ContentDatabase* LoadScriptContentDatabase(std::string_view script_id, Bytes file);
  /// Null if it was never loaded.
  ContentDatabase* GetScriptContentDatabase(std::string_view script_id) const;

  /// Keeps a script that nobody holds any more: its own code may still be running.
  static void Retire(std::unique_ptr<Script> script);
  /// Ends them. To be called when no script can be running.
  void ReleaseRetired();

 private:
  TextMap<std::unique_ptr<ContentDatabase>> databases_;
  std::vector<std::unique_ptr<Script>> retired_;
};

}  // namespace Pellix
