#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "entities/component_base.h"
#include "script/script.h"

namespace Vantor {

/// The usual keys of an entity's scripts.
struct ScriptId {
  static constexpr std::string_view GENERAL = "GENERAL";
  static constexpr std::string_view ABILITY = "ABILITY";
  static constexpr std::string_view ABILITY_COVER = "ABILITY_COVER";
  static constexpr std::string_view WEAPON = "WEAPON";
  static constexpr std::string_view BUFF = "BUFF";        // Begins keys such as "BUFF_burning_7".
  static constexpr std::string_view PASSIVE = "PASSIVE";  // With the ability's category.
};

/// The scripts of an entity, each under a key. Keys that have no script are ignored.
class ScriptComponent final : public CustomComponent<ScriptComponent> {
 public:
  ScriptComponent() = default;
  ScriptComponent(const ScriptComponent&) = delete;
  ScriptComponent& operator=(const ScriptComponent&) = delete;
  ~ScriptComponent() override { due_count_ -= is_due_ ? 1 : 0; }

  /// Throws if the key is taken. With `should_start`, `StartQueuedScripts` starts the script.
  void AddScript(std::string_view key, std::shared_ptr<Script> script, bool should_start,
                 const ScriptLaunchParameters& parameters = {});
  /// Stops the script and removes it. A script that is due to start is started first.
  void RemoveScript(std::string_view key);
  void RemoveAllScripts();

  /// Starts or resumes the script.
  void StartScript(std::string_view key);
  void StartQueuedScripts();
  void StopScript(std::string_view key);
  void PauseScript(std::string_view key);
  void PreloadNodesForScript(std::string_view key);
  void PauseAllRunningScripts();
  void ResumeAllPausedScripts();
  void StopAllScripts();

  /// Whether any entity has scripts that are due to start. Nearly always there are none.
  static bool IsAnyQueued() { return due_count_ > 0; }

  bool HasLoaded(std::string_view key) const { return Find(key) != nullptr; }
  bool IsRunning(std::string_view key) const;
  bool IsPaused(std::string_view key) const;
  bool HasStarted(std::string_view key) const;

  void SendInternalScriptEvent(std::string_view key, InternalScriptEventId id,
                               Object* cookie = nullptr);

 private:
  /// Aborts scripts that their owners should have removed before. They run no last flows, since the
  /// entity may be partly destroyed.
  void OnDetached(Entity& entity) override;

  /// To be called whenever the queue has changed.
  void CountQueue();
  std::shared_ptr<Script> Find(std::string_view key) const;
  /// Visits the scripts that exist now, except those that are removed before their turn.
  void VisitScripts(auto&& visit);

  struct Entry {
    std::string Key;
    std::shared_ptr<Script> Held;
  };

  std::vector<Entry> scripts_;  // Sorted by key. No map, so that the next entity reuses the memory.
  std::vector<std::string> queued_to_start_;
  bool is_due_ = false;  // Whether `due_count_` includes this component.
  static inline int due_count_ = 0;
};

}  // namespace Vantor
