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

/// Loads and runs scripts without an entity, one at a time. The destructor stops the running one.
class ScriptLauncher {
 public:
  ScriptLauncher() = default;
  ScriptLauncher(const ScriptLauncher&) = delete;
  ScriptLauncher& operator=(const ScriptLauncher&) = delete;
  ~ScriptLauncher() { Stop(); }

  /// Ignored while a script is loading or running. `on_end` gets whether the script has ended
  /// successfully; false if it can't be loaded. While no server responds, loading is retried.
  void Launch(std::string_view script_id, std::function<void(bool success)> on_end);
  bool IsBusy() const { return !script_id_.empty(); }
  /// Stops the script without calling `on_end`.
  void Stop();

  /// Null unless a script is running.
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
