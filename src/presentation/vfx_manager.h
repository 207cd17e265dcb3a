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
  /// Names this loan, and no later one.
  int32_t VFXHandle = -1;
};

/// Shows and lends visual effects by their assets' names, and keeps those that come back for the
/// next. One that is asked for before it is loaded comes when it is, and never if that fails. Times
/// are seconds of view time.
class VFXManager : private IViewFrameTimeObserver {
 public:
  static constexpr float INFINITE_TIME = -1;

  VFXManager();
  VFXManager(const VFXManager&) = delete;
  VFXManager& operator=(const VFXManager&) = delete;
  virtual ~VFXManager();

  /// Removes parts of any art that are too expensive for this device. Null is ignored.
  static void ApplyQualitySettings(const Ref<SceneObject>& root);

  // Each gives the handle for `ReturnVFX`.
  int32_t ShowVFXAt(std::string_view vfx_id, const Vector3& position, float time = INFINITE_TIME);
  int32_t ShowVFXAtAndFacing(std::string_view vfx_id, const Vector3& position,
                             const Vector3& facing_position, float time = INFINITE_TIME);
  /// Placed and turned as the anchor is now; it does not follow that.
  int32_t ShowVFXAt(std::string_view vfx_id, const SceneObject& anchor, float time = INFINITE_TIME);
  /// The caller must place and activate the effect.
  virtual int32_t GetVFX(std::string_view vfx_id, std::function<void(const VFXObject&)> on_ready);

  /// Returns the effect to its pool: at once, or stops it now and returns it after `removal_time`
  /// seconds. Until then it can still be returned at once. A running load is cancelled. Effects
  /// that were already returned are ignored.
  virtual void ReturnVFX(int32_t vfx_handle, float removal_time);

  /// Loads the effect and makes as many as the row `action_id` of `ActionVFX` or `Projectiles` asks
  /// for. Calls back with whether it can be had; at once if that is known.
  void PreloadVFX(std::string_view action_id, std::string_view vfx_id,
                  std::function<void(bool)> on_loaded);
  /// Ends all effects and loads, and lets their assets go.
  void ClearAllVFX();
  /// Applies the settings to effects that are created from now on.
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
    /// Below 0 for ever.
    float TimeLeft = INFINITE_TIME;
    bool IsShutOff = false;
  };

  void OnViewFrameTime(float dt) override;

  Pool& GetPoolOrLoad(std::string_view vfx_id);
  void OnLoaded(Pool& pool, std::string_view vfx_id, const Ref<SceneObject>& blueprint);
  /// Calls `use` with a live instance, now or later, and gives its handle.
  int32_t Lend(std::string_view vfx_id, auto use);
  int32_t Show(std::string_view vfx_id, const Vector3& position, const Quaternion& rotation,
               float time);
  Ref<SceneObject> MakeInstance(const Pool& pool);
  void Remove(size_t index);

  /// Holds the idle instances, and those that hang on nothing else.
  Ref<SceneObject> root_;
  std::map<std::string, Pool, std::less<>> pools_;
  std::vector<Live> live_;
  /// Those that wait for their effects to load.
  std::vector<int32_t> pending_;
  int32_t last_handle_ = 0;
};

}  // namespace Vantor
