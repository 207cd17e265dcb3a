/*
 * Runs one script at a time: `Launch` finds or loads its content, `Start` creates and starts it,
 * and `End` resets the launcher and reports the result. The stored script id marks the launcher as
 * busy from the launch until the end, so it is set first and cleared on each way out.
 */
#include "script/script_launcher.h"

#include <utility>

#include "core/host/service.h"
#include "entities/entity_asset_manager.h"
#include "script/script.h"
#include "script/script_manager.h"
#include "script/script_utils.h"

namespace Vantor {

void ScriptLauncher::Launch(std::string_view script_id, std::function<void(bool)> on_end) {
  if (IsBusy()) return;
  script_id_ = script_id;
  on_end_ = std::move(on_end);
  ScriptManager& scripts = *Service::GetScriptManager();
  // With known content the script starts at once, and `on_end` may be called before `Launch`
  // returns.
  if (const ContentDatabase* known = scripts.GetScriptContentDatabase(script_id_)) {
    return Start(known);
  }
  file_ = Service::GetAssetManager().Load(
      ScriptUtils::AddScriptToManifest(script_id_),
      [this](const Ref<EngineObject>& file) {
        const auto text = As<TextAsset>(file);
        Start(text ? Service::GetScriptManager()->LoadScriptContentDatabase(script_id_,
                                                                            text->CopyBytes())
                   : nullptr);
      },
      Patience::UntilAnswered);
}

void ScriptLauncher::Start(const ContentDatabase* database) {
  if (!database) return End(false);
  script_ = Service::GetScriptManager()->CreateScript(*database, script_id_);
  script_->Preload();
  // The script may end within the call, and its callback destroy this.
  const std::shared_ptr<Script> held = script_;
  held->StartGraph(nullptr, [this](bool success) { End(success); });
}

void ScriptLauncher::End(bool success) {
  file_ = {};
  script_id_.clear();
  const std::shared_ptr<Script> script = std::exchange(script_, nullptr);
  // Members are emptied before the callback, which may therefore launch the next script or destroy
  // the launcher. Nothing may touch members after it.
  const auto on_end = std::exchange(on_end_, nullptr);
  if (script) script->Cleanup();
  if (on_end) on_end(success);
}

void ScriptLauncher::Stop() {
  file_ = {};
  script_id_.clear();
  on_end_ = nullptr;
  const std::shared_ptr<Script> script = std::exchange(script_, nullptr);
  if (!script) return;
  // Unlike `Stop`, this skips the finish callback, so `End` isn't called.
  script->Abort();
  script->Cleanup();
}

}  // namespace Vantor
