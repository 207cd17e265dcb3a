#pragma once

#include "platform/scenes/scene_object.h"

namespace Pellix {

class SceneGIData;

/// Applies a light pack to the scene, and removes it again.
class SceneGIUtils {
 public:
  static constexpr const char* SHADOW_LIGHT_NAME = "ShadowLight";
  static constexpr const char* SHADER_SKYBOX = "Skybox/Cubemap";

  /// The pack must stay loaded until `Clear` is called. The pack's lightmaps apply to renderers
  /// below `root` or, if that is null, in the whole scene.
  static void ApplyBundledSceneGIData(SceneGIData& pack, const Ref<SceneObject>& root = nullptr);
  /// Removes fog, sky, reflections, light probes, lightmaps and the pack's light.
  static void Clear(SceneGIData& pack);
};

}  // namespace Pellix
