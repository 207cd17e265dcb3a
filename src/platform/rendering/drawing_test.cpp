#include "platform/rendering/drawing.h"

#include <gtest/gtest.h>

#include "platform/rendering/camera.h"
#include "platform/rendering/light.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/scene_object.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

/// A cube with a material of its own.
Ref<SceneObject> AddBox(const Vector3& position, const Vector3& size, const Color& color) {
  const Ref<SceneObject> box = SceneObject::CreateCube();
  box->SetPosition(position);
  box->SetLocalScale(size);
  box->Get<MeshRenderer>()->GetMaterial()->SetColor(Shader::GetPropertyId("_Color"), color);
  return box;
}

Ref<Camera> AddCamera(const Vector3& position, const Vector3& target) {
  const Ref<SceneObject> object = SceneObject::Create("Camera");
  object->SetPosition(position);
  object->LookAt(target);
  return object->Add<Camera>();
}

Ref<Light> AddSun() {
  const Ref<SceneObject> object = SceneObject::Create("Sun");
  object->SetEulerAngles({50, 30, 0});
  const Ref<Light> sun = object->Add<Light>();
  sun->SetIntensity(0.7F);
  sun->SetShadows(LightShadows::Hard);
  return sun;
}

TEST(Drawing, LightsABoxThatThrowsAShadow) {
  const std::string difference = ComparePicture("lit_box", [] {
    AddBox({0, 0, 0}, {1, 1, 1}, {0.9F, 0.5F, 0.2F, 1})->SetEulerAngles({0, 30, 0});
    AddBox({0, -0.6F, 0}, {6, 0.2F, 6}, {0.5F, 0.7F, 0.5F, 1});
    AddSun();
    AddCamera({0, 2, -4}, {0, 0, 0});
  });
  EXPECT_EQ(difference, "");
}

}  // namespace
}  // namespace Pellix
