/*
 * Caches the content of scripts by id and recycles the scripts built from it. A released script
 * passes through `Retire` into a waiting list; `ReleaseRetired` later renews it for the idle list
 * or destroys it. `CreateScript` prefers an idle script to building a new one.
 */
#include "script/script_manager.h"

#include <utility>

#include "content/content_database.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "script/script.h"
#include "script/script_node.h"
#include "script/script_sheets.h"

namespace Pellix {

ScriptManager::ScriptManager() = default;
// Scripts renewed here land in `idle_`, which is declared after `databases_` and so is destroyed
// before it.
ScriptManager::~ScriptManager() { ReleaseRetired(); }

ContentDatabase* ScriptManager::LoadScriptContentDatabase(std::string_view script_id, Bytes file) {
  if (ContentDatabase* known = GetScriptContentDatabase(script_id)) return known;
  auto database = std::make_unique<ContentDatabase>(GetSchemaOf<ScriptSheetId>());
  if (!database->ApplyPatch(std::move(file))) {
    Debug::LogErrorFormat("The file of script {0} cannot be read", script_id);
    return nullptr;
  }
  return databases_.emplace(script_id, std::move(database)).first->second.get();
}

ContentDatabase* ScriptManager::GetScriptContentDatabase(std::string_view script_id) const {
  const auto found = databases_.find(script_id);
  return found == databases_.end() ? nullptr : found->second.get();
}

std::shared_ptr<Script> ScriptManager::CreateScript(const ContentDatabase& database,
                                                    std::string_view script_id) {
  // An idle script is already built, so `database` isn't read for it.
  if (const auto idle = idle_.find(script_id); idle != idle_.end() && !idle->second.empty()) {
    std::unique_ptr<Script> script = std::move(idle->second.back());
    idle->second.pop_back();
    return Script::Share(std::move(script));
  }
  std::shared_ptr<Script> script = Script::Create();
  static_cast<void>(script->Deserialize(&database, script_id));
  return script;
}

void ScriptManager::Retire(std::unique_ptr<Script> script) {
  // Without services nothing runs, so the script can be destroyed at once.
  ScriptManager* manager = Service::HasInstance() ? Service::GetScriptManager() : nullptr;
  // Without a manager, the script is destroyed when the parameter goes out of scope.
  if (manager) manager->retired_.push_back(std::move(script));
}

void ScriptManager::ReleaseRetired() {
  // Destroying a script may retire another one, which is appended.
  for (size_t i = 0; i < retired_.size(); i++) {
    // Moved to a local first, since `retired_` may grow and reallocate when a script is destroyed.
    // With two scripts waiting, a third that is appended by the first is handled in the same loop.
    std::unique_ptr<Script> script = std::move(retired_[i]);
    // A script that can't be renewed is destroyed here, at the end of the iteration.
    if (!script->Renew()) continue;
    auto idle = idle_.find(script->GetName());
    if (idle == idle_.end()) idle = idle_.try_emplace(script->GetName()).first;
    idle->second.push_back(std::move(script));
  }
  retired_.clear();
}

}  // namespace Pellix
