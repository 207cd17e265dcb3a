#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// The models of one battle's characters, by their rows in the sheet `Characters`. Each kind is
/// loaded once, and returned models are reused.
class CharacterPools {
 public:
  CharacterPools() = default;
  CharacterPools(const CharacterPools&) = delete;
  CharacterPools& operator=(const CharacterPools&) = delete;
  ~CharacterPools();

  /// Loads the kind of character, and creates models until `copies` are idle. Calls back when the
  /// load has succeeded or failed; at once if that has already happened.
  void Preload(std::string_view character_uid, int copies, std::function<void()> on_done = {});
  bool IsLoaded(std::string_view character_uid) const;

  /// Returns an inactive model with its animator's controller, or a cube if the art couldn't be
  /// loaded. `IsLoaded` must be true.
  Ref<SceneObject> Take(std::string_view character_uid);
  void Return(std::string_view character_uid, const Ref<SceneObject>& model);

 private:
  struct Pool {
    bool IsLoaded = false;
    /// The model, then its controller if it has one.
    std::vector<AssetHandle> Assets;
    std::vector<Ref<SceneObject>> Idle;
    std::vector<std::function<void()>> Waiting;
  };

  static Ref<SceneObject> MakeModel(const Pool& pool);

  std::map<std::string, Pool, std::less<>> pools_;
};

}  // namespace Vantor
