#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "core/time/time_observers.h"
#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// A visual effect from the `VFXManager`'s pool.
struct VFXObject {
  /// Inactive at first. Null once it was destroyed together with its parent.
  Ref<SceneObject> VfxSceneObject;
  /// Identifies this use of the effect, and no later one.
  int32_t VFXHandle = -1;
};

/// A pool of visual effects, identified by their assets' names. An effect that isn't loaded yet
/// appears after its load, or never if that fails. Times are seconds of view time.
class VFXManager : private IViewFrameTimeObserver {
 public:
  static constexpr float INFINITE_TIME = -1;

  VFXManager();
  VFXManager(const VFXManager&) = delete;
  VFXManager& operator=(const VFXManager&) = delete;
  virtual ~VFXManager();

  /// Removes or hides the parts of `root` that are too expensive for this device. Ignores null.
  static void ApplyQualitySettings(const Ref<SceneObject>& root);

  // These return the effect's handle for `ReturnVFX`.
  int32_t ShowVFXAt(std::string_view vfx_id, const Vector3& position, float time = INFINITE_TIME);
  int32_t ShowVFXAtAndFacing(std::string_view vfx_id, const Vector3& position,
                             const Vector3& facing_position, float time = INFINITE_TIME);
  /// Shows the effect with the anchor's current position and rotation, without following it.
  int32_t ShowVFXAt(std::string_view vfx_id, const SceneObject& anchor, float time = INFINITE_TIME);
  /// The caller must place and activate the effect.
  virtual int32_t GetVFX(std::string_view vfx_id, std::function<void(const VFXObject&)> on_ready);

  /// Returns the effect to its pool after `removal_time` seconds, in which it emits no new
  /// particles. Another call can change this time. An effect that is still loading never appears.
  /// Does nothing for an effect that is already in the pool.
  virtual void ReturnVFX(int32_t vfx_handle, float removal_time);

  /// Loads the effect and creates copies: the `VfxPreloadCount` of `action_id`, but 100 at most.
  /// `on_loaded` gets whether the load succeeded. If the load is already over, creates no copies.
  void PreloadVFX(std::string_view action_id, std::string_view vfx_id,
                  std::function<void(bool)> on_loaded);
  /// Destroys all effects and releases the assets. Effects that are still loading never appear, and
  /// their callbacks never run.
  void ClearAllVFX();
  /// Applies changed quality settings to effects that are created from now on.
  void ReapplyVFXQualitySettings();

  int GetLiveCount() const { return static_cast<int>(live_.size()); }

 private:
  struct Pool {
    AssetHandle Asset;
    bool IsSettled = false;
    /// Null unless it has been loaded.
    Ref<SceneObject> Blueprint;
    std::vector<Ref<SceneObject>> Idle;
    std::vector<std::function<void()>> Waiting;
  };
  struct Live {
    int32_t Handle;
    Pool* From;
    Ref<SceneObject> Object;
    /// Negative for an effect without a time limit.
    float TimeLeft = INFINITE_TIME;
    bool IsShutOff = false;
  };

  void OnViewFrameTime(float dt) override;

  Pool& GetPoolOrLoad(std::string_view vfx_id);
  void OnLoaded(Pool& pool, std::string_view vfx_id, const Ref<SceneObject>& blueprint);
  /// Calls `use` with an instance once the effect is loaded, and returns the instance's handle.
  int32_t Lend(std::string_view vfx_id, auto use);
  int32_t Show(std::string_view vfx_id, const Vector3& position, const Quaternion& rotation,
               float time);
  Ref<SceneObject> MakeInstance(const Pool& pool);
  void Remove(size_t index);

  /// The parent of idle instances, and of those that are attached to nothing else.
  Ref<SceneObject> root_;
  std::map<std::string, Pool, std::less<>> pools_;
  std::vector<Live> live_;
  /// The handles whose effects are still loading.
  std::vector<int32_t> pending_;
  int32_t last_handle_ = 0;
};

}  // namespace Vantor
