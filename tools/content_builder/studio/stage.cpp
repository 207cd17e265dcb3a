/*
 * Flattens trees of scene objects into a list of props and turns these into triangles or bounds.
 * Add works out the pose once and stores a transform for each bone of a mesh, or a single one for
 * a mesh without bones. GetTriangles and GetBounds then move vertices through GetPlaceOf, and both
 * leave out surfaces that aren't solid. Triangles point to surfaces held by the stage, so it must
 * outlive them.
 */
#include "studio/stage.h"

#include <algorithm>

#include "platform/animation/animation_clip.h"
#include "platform/rendering/skinned_mesh_renderer.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

using Pellix::Affine;
using Pellix::AnimationClip;
using Pellix::Ref;
using Pellix::SceneObject;
using Pellix::Vector3;

namespace {

StageSurface ReadSurface(const Ref<Pellix::Material>& material) {
  // Without a material, the surface keeps the defaults of StageSurface.
  if (!material) return {};
  const auto id = Pellix::Shader::GetPropertyId;
  const Pellix::Shader* shader = material->GetShader().Get();
  const Pellix::PropertyValues& values = material->GetValues();
  const auto* tiling = values.Find<float>(id("_Tiling"));
  const auto* color = values.Find<Pellix::Color>(id("_Color"));
  // Missing values fall back to ones that change nothing: a tiling of 1 and a white tint. A
  // material without a shader counts as lit and solid.
  return {.Pattern = Pellix::As<Pellix::PixelTexture>(material->GetTexture(id("_MainTex"))).Get(),
          .Tiling = tiling ? *tiling : 1,
          .Tint = color ? Vector3{color->R, color->G, color->B} : Vector3::One(),
          .Reflectivity = material->GetFloat(id("_Reflectivity")),
          .IsLit = !shader || shader->GetName() == "Pellix/Lit",
          .IsSolid = !shader || shader->GetSource().Queue != Pellix::DrawQueue::Transparent};
}

/// The object's transform at the beginning of the pose, in the space of the root's parent.
Affine GetPosedPlace(const SceneObject& object, const AnimationClip* pose) {
  Pellix::Displacement moved;
  if (pose) {
    // Tracks find their objects by name alone, and the first match counts. An object without a
    // track stays where it is.
    const auto track =
        std::ranges::find(pose->Tracks, object.GetName(), &AnimationClip::Track::Object);
    if (track != pose->Tracks.end()) moved = pose->Sample(*track, 0);
  }
  const Affine own = Affine::Place(object.GetLocalPosition() + moved.Move,
                                   object.GetLocalRotation() * moved.Turn, object.GetLocalScale());
  // Goes up to the topmost parent, so the transforms of all ancestors are included, each with its
  // own part of the pose.
  return object.GetParent() ? GetPosedPlace(*object.GetParent(), pose) * own : own;
}

// Returns a reference into `prop.Places`, not a copy, because GetBounds works out the bone's index
// from its address. Vertices without weights use the first place, which Add makes sure exists.
const Affine& GetPlaceOf(const Stage::Prop& prop, size_t vertex) {
  const std::vector<Pellix::BoneWeights>& weights = prop.Geometry->GetBoneWeights();
  // In models made of shapes, only one bone moves each vertex.
  return prop.Places[vertex < weights.size() ? weights[vertex].Bones[0] : 0];
}

}  // namespace

void Stage::Add(const SceneObject& model, const Affine& place, const AnimationClip* pose) {
  const auto skin = model.Get<Pellix::SkinnedMeshRenderer>();
  const auto filter = model.Get<Pellix::MeshFilter>();
  const auto renderer = model.Get<Pellix::Renderer>();
  const Pellix::Mesh* mesh = skin     ? skin->GetSharedMesh().Get()
                             : filter ? filter->GetSharedMesh().Get()
                                      : nullptr;
  if (mesh && renderer) {
    Prop& prop = props_.emplace_back(Prop{mesh, {}, {}});
    for (const auto& material : renderer->GetSharedMaterials()) {
      prop.Surfaces.push_back(ReadSurface(material));
    }
    // Gives each part of the mesh a surface, with defaults where materials are missing, so that
    // indexing by `sub_mesh` stays in range.
    prop.Surfaces.resize(static_cast<size_t>(mesh->GetSubMeshCount()));
    for (const Pellix::Bone& bone : mesh->GetBones()) {
      const Ref<SceneObject> joint = model.FindBelow(bone.Name);
      // Read from right to left: from the mesh to the bone, from the bone to its posed place, then
      // onto the stage. The places keep the order of the mesh's bones, since the bone weights
      // refer to them by index. A bone without an object follows the model itself.
      prop.Places.push_back(place * GetPosedPlace(joint ? *joint : model, pose) * bone.FromMesh);
    }
    if (prop.Places.empty()) prop.Places.push_back(place * GetPosedPlace(model, pose));
  }
  for (int i = 0; i < model.GetChildCount(); i++) {
    // An inactive child is left out with everything below it. The object passed in first is not
    // checked.
    if (model.GetChild(i)->IsActive()) Add(*model.GetChild(i), place, pose);
  }
}

std::vector<StageTriangle> Stage::GetTriangles() const {
  std::vector<StageTriangle> triangles;
  for (const Prop& prop : props_) {
    const Pellix::Mesh& mesh = *prop.Geometry;
    for (int sub_mesh = 0; sub_mesh < mesh.GetSubMeshCount(); sub_mesh++) {
      const std::span<const int32_t> indexes = mesh.GetTriangles(sub_mesh);
      const StageSurface& surface = prop.Surfaces[sub_mesh];
      if (!surface.IsSolid) continue;
      // Three indexes make a triangle; an incomplete rest is ignored, so 7 indexes give 2.
      for (size_t first = 0; first + 2 < indexes.size(); first += 3) {
        StageTriangle& triangle = triangles.emplace_back();
        for (size_t corner = 0; corner < 3; corner++) {
          const auto vertex = static_cast<size_t>(indexes[first + corner]);
          const Affine& place = GetPlaceOf(prop, vertex);
          triangle.Corners[corner] = place * mesh.GetVertices().at(vertex);
          // Leaves out the translation, which would bend a direction. Scaling can change the
          // length, so Shade normalizes after blending.
          triangle.Normals[corner] = place.TurnAndScale(mesh.GetNormals().at(vertex));
          triangle.Coordinates[corner] = mesh.GetTextureCoordinates().at(vertex) * surface.Tiling;
        }
        // The first corner's colour counts for the whole triangle.
        triangle.Color = Scale(ToLight(mesh.GetColors().at(indexes[first])), surface.Tint);
        triangle.Surface = &surface;
      }
    }
  }
  return triangles;
}

Pellix::Bounds Stage::GetBounds(std::string_view bone) const {
  Pellix::Box box;
  for (const Prop& prop : props_) {
    const Pellix::Mesh& mesh = *prop.Geometry;
    for (int sub_mesh = 0; sub_mesh < mesh.GetSubMeshCount(); sub_mesh++) {
      if (!prop.Surfaces[sub_mesh].IsSolid) continue;
      for (const int32_t vertex : mesh.GetTriangles(sub_mesh)) {
        const auto i = static_cast<size_t>(vertex);
        const Affine& place = GetPlaceOf(prop, i);
        // The place's position in the list is also the index of its bone. A mesh without bones has
        // one place but no name for it, so it counts just when `bone` is empty.
        const auto index = static_cast<size_t>(&place - prop.Places.data());
        const bool counts =
            bone.empty() || (index < mesh.GetBones().size() && mesh.GetBones()[index].Name == bone);
        // Adds the vertex as a box without size. Vertices that no solid triangle uses are never
        // reached.
        if (counts) box.Add(Pellix::Bounds{place * mesh.GetVertices()[i], {}});
      }
    }
  }
  return box.GetBounds();
}

}  // namespace Vantor
