/*
 * Registers the rendering components under the names by which blueprints refer to them, each with
 * the settings that a blueprint can give it. A setting pairs a text with a member of the
 * component.
 */
#include "platform/rendering/component_settings.h"

#include "platform/blueprints/component_types.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/light.h"
#include "platform/rendering/skinned_mesh_renderer.h"

namespace Pellix::inline Platform {

// The texts are independent of the C++ names: `Mesh` leads to `SetSharedMesh`, for example.
// Renaming a method therefore leaves the texts as they are, while changing a text changes what
// blueprints must say.
void RegisterRenderingComponents() {
  ComponentType::Register<MeshFilter>("MeshFilter",
                                      {SettingOf<&MeshFilter::SetSharedMesh>("Mesh")});
  ComponentType::Register<MeshRenderer>("MeshRenderer",
                                        {SettingOf<&Renderer::SetSharedMaterials>("Materials"),
                                         SettingOf<&Renderer::SetSortingOrder>("SortingOrder"),
                                         SettingOf<&Renderer::CastsShadows>("CastsShadows"),
                                         SettingOf<&Renderer::ReceivesShadows>("ReceivesShadows")});
  // Has a `Mesh` setting of its own, whereas a `MeshRenderer` is paired with a `MeshFilter` that
  // holds the mesh.
  ComponentType::Register<SkinnedMeshRenderer>(
      "SkinnedMeshRenderer", {SettingOf<&SkinnedMeshRenderer::SetSharedMesh>("Mesh"),
                              SettingOf<&Renderer::SetSharedMaterials>("Materials"),
                              SettingOf<&Renderer::CastsShadows>("CastsShadows"),
                              SettingOf<&Renderer::ReceivesShadows>("ReceivesShadows")});
  // Aspect, target texture and layer distances have no entry here, so they start with the defaults
  // from the class.
  ComponentType::Register<Camera>(
      "Camera",
      {SettingOf<&Camera::SetDepth>("Depth"), SettingOf<&Camera::SetCullingMask>("CullingMask"),
       SettingOf<&Camera::SetClearMode>("ClearMode"),
       SettingOf<&Camera::SetBackgroundColor>("BackgroundColor"),
       SettingOf<&Camera::SetFieldOfView>("FieldOfView"),
       SettingOf<&Camera::SetOrthographic>("Orthographic"),
       SettingOf<&Camera::SetOrthographicSize>("OrthographicSize"),
       SettingOf<&Camera::SetNearPlane>("NearPlane"), SettingOf<&Camera::SetFarPlane>("FarPlane")});
  // The shadow distance, projection and biases aren't among the settings.
  ComponentType::Register<Light>(
      "Light", {SettingOf<&Light::SetColor>("Color"), SettingOf<&Light::SetIntensity>("Intensity"),
                SettingOf<&Light::SetShadows>("Shadows"),
                SettingOf<&Light::SetShadowStrength>("ShadowStrength")});
}

}  // namespace Pellix::inline Platform
