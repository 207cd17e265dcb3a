/*
 * Holds an entity's scripts in a vector sorted by key and forwards calls for a key to the script
 * found there. A running script can call back and add or remove scripts, so methods hold a shared
 * pointer to the script they work on, and calls for all scripts walk a copy of the list. Scripts
 * that are due to start wait in a queue of keys until `StartQueuedScripts` takes them out.
 * `CountQueue` must follow each change of that queue, or the count shared by all components goes
 * wrong.
 */
#include "script/script_component.h"

#include <algorithm>
#include <cstddef>
#include <memory_resource>
#include <utility>

#include "platform/text/format.h"

namespace Vantor {

void ScriptComponent::AddScript(std::string_view key, std::shared_ptr<Script> script,
                                bool should_start, const ScriptLaunchParameters& parameters) {
  // Also the place that keeps the order: with "ABILITY" and "WEAPON" present, "BUFF_burning_7"
  // goes in before "WEAPON".
  const auto place = std::ranges::lower_bound(scripts_, key, {}, &Entry::Key);
  if (place != scripts_.end() && place->Key == key) {
    throw ArgumentException(Format("The entity has a script under the key {0} already", key));
  }
  script->SetLaunchParameters(parameters);
  scripts_.insert(place, {std::string(key), std::move(script)});
  if (should_start) queued_to_start_.emplace_back(key);
  CountQueue();
}

void ScriptComponent::RemoveScript(std::string_view key) {
  // Taken out of the queue before the start, so that `StartQueuedScripts` cannot start the key
  // again.
  const bool was_queued = std::erase(queued_to_start_, key) > 0;
  CountQueue();
  if (was_queued) StartScript(key);
  const std::shared_ptr<Script> script = Find(key);
  if (!script) return;
  script->Stop(true);
  script->Cleanup();
  // A hook may have removed the script, and even added another one under the key.
  std::erase_if(scripts_, [&](const Entry& entry) { return entry.Held == script; });
}

void ScriptComponent::RemoveAllScripts() {
  VisitScripts([](Script& script) {
    script.Stop(true);
    script.Cleanup();
  });
  queued_to_start_.clear();
  CountQueue();
  scripts_.clear();
}

void ScriptComponent::StartScript(std::string_view key) {
  const std::shared_ptr<Script> script = Find(key);
  if (script && !script->IsRunning()) script->StartGraph(GetAttachedEntity());
}

void ScriptComponent::StartQueuedScripts() {
  // Scripts that are queued meanwhile start in the next step.
  for (size_t count = queued_to_start_.size(); count > 0 && !queued_to_start_.empty(); count--) {
    // Moved out and erased before the start, since the script's first flows may change the queue
    // and invalidate references into it.
    const std::string key = std::move(queued_to_start_.front());
    queued_to_start_.erase(queued_to_start_.begin());
    CountQueue();
    StartScript(key);
  }
}

void ScriptComponent::StopScript(std::string_view key) {
  if (const std::shared_ptr<Script> script = Find(key)) script->Stop(true);
}
void ScriptComponent::PauseScript(std::string_view key) {
  if (const std::shared_ptr<Script> script = Find(key)) script->Pause();
}
void ScriptComponent::PreloadNodesForScript(std::string_view key) {
  if (const std::shared_ptr<Script> script = Find(key)) script->Preload();
}

void ScriptComponent::PauseAllRunningScripts() {
  VisitScripts([](Script& script) { script.Pause(); });
}
void ScriptComponent::ResumeAllPausedScripts() {
  VisitScripts([this](Script& script) {
    // Without this check, scripts that were never started or have stopped would be started too.
    if (script.IsPaused()) script.StartGraph(GetAttachedEntity());
  });
}
void ScriptComponent::StopAllScripts() {
  VisitScripts([](Script& script) { script.Stop(true); });
}

bool ScriptComponent::IsRunning(std::string_view key) const {
  const std::shared_ptr<Script> script = Find(key);
  return script && script->IsRunning();
}
bool ScriptComponent::IsPaused(std::string_view key) const {
  const std::shared_ptr<Script> script = Find(key);
  return script && script->IsPaused();
}
bool ScriptComponent::HasStarted(std::string_view key) const {
  const std::shared_ptr<Script> script = Find(key);
  return script && script->HasStarted();
}

void ScriptComponent::SendInternalScriptEvent(std::string_view key, InternalScriptEventId id,
                                              Object* cookie) {
  if (const std::shared_ptr<Script> script = Find(key)) {
    script->GetInternalEvents().SendEvent(id, cookie);
  }
}

void ScriptComponent::OnDetached(Entity&) {
  // Comes first, so that the `Stop` in `RemoveAllScripts` finds nothing left to stop and only the
  // cleanup has an effect.
  VisitScripts([](Script& script) { script.Abort(); });
  RemoveAllScripts();
}

void ScriptComponent::CountQueue() {
  const bool is_due = !queued_to_start_.empty();
  // Adds the change of this component's share. A first queued key gives 1 - 0 = 1, a second 1 - 1
  // = 0, and emptying the queue 0 - 1 = -1.
  due_count_ += is_due - std::exchange(is_due_, is_due);
}

std::shared_ptr<Script> ScriptComponent::Find(std::string_view key) const {
  const auto found = std::ranges::find(scripts_, key, &Entry::Key);
  return found == scripts_.end() ? nullptr : found->Held;
}

void ScriptComponent::VisitScripts(auto&& visit) {
  std::byte buffer[512];
  // Short lists stay on the stack; longer ones take memory from the heap. Declared before the
  // vector, which must be destroyed first.
  std::pmr::monotonic_buffer_resource memory(buffer, sizeof(buffer));
  std::pmr::vector<std::shared_ptr<Script>> scripts(&memory);
  // One allocation for all, because this resource doesn't reuse the blocks that a growing vector
  // gives back.
  scripts.reserve(scripts_.size());
  for (const Entry& entry : scripts_) scripts.push_back(entry.Held);
  for (const auto& script : scripts) {
    if (std::ranges::find(scripts_, script, &Entry::Held) != scripts_.end()) visit(*script);
  }
}

}  // namespace Vantor
