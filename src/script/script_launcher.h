#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "assets/asset_manager.h"
#include "core/vantor.h"

namespace Pellix {
class ContentDatabase;
class Script;
}  // namespace Pellix

namespace Vantor {

/// Loads a script that belongs to no entity, and runs it, one at a time. It ends with its owner.
class ScriptLauncher {
 public:
  ScriptLauncher() = default;
  ScriptLauncher(const ScriptLauncher&) = delete;
  ScriptLauncher& operator=(const ScriptLauncher&) = delete;
  ~ScriptLauncher() { Stop(); }

  /// Ignored while one is loading or running. `on_end` gets whether it has ended successfully;
  /// false if it can't be loaded. While nobody answers, the loading goes on.
  void Launch(std::string_view script_id, std::function<void(bool success)> on_end);
  bool IsBusy() const { return !script_id_.empty(); }
  /// Stops it without the callback.
  void Stop();

  /// Null unless it runs.
  const Pellix::Script* GetScript() const { return script_.get(); }

 private:
  void Start(const Pellix::ContentDatabase* database);
  void End(bool success);

  std::string script_id_;
  std::function<void(bool)> on_end_;
  AssetHandle file_;
  std::shared_ptr<Pellix::Script> script_;
};

}  // namespace Vantor
