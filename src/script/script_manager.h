#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "core/collections/text_map.h"
#include "platform/system/bytes.h"

namespace Pellix {

class ContentDatabase;
class Script;

/// Keeps the content of all loaded scripts for both simulations, and reuses released scripts.
class ScriptManager {
 public:
  ScriptManager();
  ScriptManager(const ScriptManager&) = delete;
  ScriptManager& operator=(const ScriptManager&) = delete;
  ~ScriptManager();

  /// Reads a script's file. Later files of the same id are ignored. Null, with an error in the
  /// log, if the file cannot be read.
  ContentDatabase* LoadScriptContentDatabase(std::string_view script_id, Bytes file);
  /// Null if the script's file was never loaded.
  ContentDatabase* GetScriptContentDatabase(std::string_view script_id) const;

  /// Errors in the content are logged, and leave the script incomplete.
  std::shared_ptr<Script> CreateScript(const ContentDatabase& database, std::string_view script_id);

  /// Keeps a script without owners, since its own code may still be running.
  static void Retire(std::unique_ptr<Script> script);
  /// Destroys retired scripts, or makes them available for reuse. Must not be called while a node's
  /// code runs.
  void ReleaseRetired();

 private:
  TextMap<std::unique_ptr<ContentDatabase>> databases_;
  std::vector<std::unique_ptr<Script>> retired_;
  TextMap<std::vector<std::unique_ptr<Script>>> idle_;  // By script id.
};

}  // namespace Pellix
