#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "assets/asset_manager.h"
#include "content/schema.h"
#include "core/collections/text_map.h"
#include "entities/entity.h"
#include "script/script.h"

namespace Vantor {

/// Gives the entities of one simulation their scripts: at most one for each type id, such as
/// `ScriptId::GENERAL`. The simulation must be the current one in all calls.
class ScriptSimLoader {
 public:
  ScriptSimLoader() = default;
  ScriptSimLoader(const ScriptSimLoader&) = delete;
  ScriptSimLoader& operator=(const ScriptSimLoader&) = delete;

  /// Adds a `ScriptComponent` to the entity, and the entity to the simulation's `ScriptSimSystem`,
  /// which must exist. Does nothing more without a `script_id`, or if the type id is taken.
  ///
  /// The entity gets the script at once if its file was loaded before; otherwise later, or never if
  /// the file can't be loaded. With `starts_at_once`, `ScriptSimSystem` then starts it.
  void LoadScript(Entity& entity, std::string_view type_id, std::string_view script_id,
                  bool starts_at_once, const ScriptLaunchParameters& parameters = {});
  /// Loads and starts the script that a row names in `column`. Does nothing if there is none, or if
  /// the simulation has no loader.
  static void LoadGeneralScript(Entity& entity, std::string_view row_uid, Column column);
  /// Also works while the script's file is loading.
  void UnloadScript(Entity& entity, std::string_view type_id);
  /// The scripts stay, and can be started again.
  void StopAllScripts(Entity& entity);
  /// Undoes all of `LoadScript`. Must come before the entity is destroyed.
  void TearDownScript(Entity& entity);

  /// Whether a script still waits for its file.
  bool IsLoading() const { return !waiting_.empty(); }

 private:
  struct ScriptLoadInfo {
    EntityHandle Entity;
    std::string TypeId;
    std::string ScriptId;
    bool StartsAtOnce;
    ScriptLaunchParameters Parameters;
  };

  void LoadFile(std::string_view script_id);
  void OnFileLoaded(std::string_view script_id, const Ref<EngineObject>& file);
  static void CreateScript(const Entity& entity, std::string_view type_id,
                           const ContentDatabase& database, std::string_view script_id,
                           bool starts_at_once, const ScriptLaunchParameters& parameters);

  std::deque<ScriptLoadInfo> waiting_;
  /// By script id. A released handle gets no callback.
  TextMap<AssetHandle> files_;
};

}  // namespace Vantor
