#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "camera_input/engine_camera.h"
#include "core/time/time_observers.h"
#include "platform/text/enum_table.h"

namespace Pellix {

inline namespace Platform {
class Material;
class Mesh;
}

/// Which cameras of a wipe draw into a texture: `From` with `FromStill`, otherwise `To`.
PELLIX_ENUM(TransitionCameraTypes, NeitherStill, FromStill, ToStill);
/// Where a script may wipe to.
PELLIX_ENUM(CameraWipeCategory, Primary, Cinematic, EndBattle, Loading);

/// Cameras that make one picture together. Any of them may be destroyed during a wipe.
using CameraSet = std::vector<Ref<Camera>>;

struct Wipe {
  CameraSet From;
  CameraSet To;
  TransitionCameraTypes CameraTypes = TransitionCameraTypes::NeitherStill;
  /// Real seconds. With 0 the cameras change without an animation, in the second frame.
  float Time = 1;
  /// Called at the wipe's first update, not within the call that starts the wipe.
  std::function<void()> OnStart = {};
  /// Called once the cameras of `From` are disabled.
  std::function<void()> OnComplete = {};
};

/// Changes from one set of cameras to another behind a moving edge. A new wipe ends a running one
/// at once, whose remaining callbacks are then never called.
class WipeCamera final : public EngineCamera, private ITrueFrameTimeObserver {
 public:
  explicit WipeCamera(const CameraSetup& setup);
  ~WipeCamera() override;

  /// `angle`: the direction in which the edge moves, in degrees; 0 to the right, 90 upwards.
  void StartLinearWipe(Wipe wipe, float angle);
  /// `center`: from 0 to 1 across the screen.
  void StartEllipticalWipe(Wipe wipe, Vector2 center);
  void StopWipe();

 private:
  void OnTrueFrameTime(float dt) override;

  void StartWipe(const char* shader_path, Wipe wipe, float angle, Vector2 center);
  /// Draws `texture_` over the screen; the shader decides where it shows.
  void CreateQuad(const char* shader_path);
  void SetFloat(const char* name, float value);
  void ShowProgress(float part);
  void DestroyRenderObjects();

  std::optional<Wipe> wipe_;
  float time_ = 0;
  bool has_started_ = false;
  bool is_at_end_ = false;
  Ref<RenderTexture> texture_;
  Ref<SceneObject> quad_;
  Ref<Mesh> mesh_;
  Ref<Material> material_;
};

}  // namespace Pellix
