#include "art/model_builder.h"

#include <algorithm>

namespace Vantor {

using Pellix::Color;
using Pellix::Vector3;

void ModelBuilder::AddColor(const ArtRow& row) { colors_[row.GetUid()] = row.Get<Color>("Value"); }

void ModelBuilder::AddBone(const ArtRow& row) {
  Body& body = bodies_[row.GetUid()];
  const std::string parent = row.GetText("Parent");
  const int parent_index = body.FindBone(parent);
  if (!parent.empty() && parent_index < 0) row.Report("there is no bone " + parent + " above");
  if (body.FindBone(row.GetText("Bone")) >= 0) row.Report("there is such a bone already");
  if (body.Bones.size() == 256) row.Report("a body has at most 256 bones");
  body.Bones.push_back({row.GetText("Bone"), parent_index, row.Get<Vector3>("Position")});
}

int ModelBuilder::Body::FindBone(std::string_view name) const {
  const auto found = std::ranges::find(Bones, name, &BodyBone::Name);
  return found == Bones.end() ? -1 : static_cast<int>(found - Bones.begin());
}

Vector3 ModelBuilder::Body::GetPosition(int bone) const {
  if (bone < 0) return {};
  const BodyBone& found = Bones[static_cast<size_t>(bone)];
  return GetPosition(found.Parent) + found.Position;
}

Pellix::Color32 ModelBuilder::GetColor(const ArtRow& model, const ArtRow& shape) const {
  // A model can have colours of its own for parts of its body.
  const std::string part = shape.GetText("Color");
  const std::string own = model.GetText(part);
  const auto color = colors_.find(own.empty() ? part : own);
  if (color != colors_.end()) return Pellix::Color32(color->second);
  if (own.empty()) {
    shape.Report("there is no color \"" + part + "\"");
    return {};
  }
  return Pellix::Color32(model.Get<Color>(part));
}

std::optional<Shape> ModelBuilder::ReadShape(const ArtRow& model, const Body& body,
                                             const ArtRow& row) const {
  const std::string bone_name = row.GetText("Bone");
  const int bone = body.FindBone(bone_name);
  if (bone < 0 && (!bone_name.empty() || !body.Bones.empty())) {
    row.Report("there is no bone \"" + bone_name + "\"");
    return std::nullopt;
  }
  const auto scale = model.Get<float>("Scale", 1);
  return Shape{.Kind = row.Get<ShapeKind>("Shape"),
               .Size = row.Get<Vector3>("Size", Vector3::One()) * scale,
               .Center = (body.GetPosition(bone) + row.Get<Vector3>("Center")) * scale,
               .Angles = row.Get<Vector3>("Angles"),
               .Color = GetColor(model, row),
               .Bone = static_cast<uint8_t>(std::max(bone, 0))};
}

Model ModelBuilder::Build(const ArtRow& model, const std::string& mesh_name) const {
  Model result;
  const auto found = bodies_.find(model.GetText("Body"));
  if (found == bodies_.end()) {
    model.Report("there is no body \"" + model.GetText("Body") + "\"");
    return result;
  }
  const Body& body = found->second;
  const auto scale = model.Get<float>("Scale", 1);

  Pellix::Blueprint::Node root{.Name = model.GetUid()};
  const Pellix::Blueprint::Setting mesh = {"Mesh", mesh_name};
  const Pellix::Blueprint::Setting materials = {"Materials", model.GetText("Material")};
  if (body.Bones.empty()) {
    root.Parts = {{"MeshFilter", {mesh}}, {"MeshRenderer", {materials}}};
  } else {
    root.Parts = {{"SkinnedMeshRenderer", {mesh, materials}}};
  }
  result.Objects.Nodes.push_back(root);

  std::vector<Pellix::Bone> bones;
  for (size_t i = 0; i < body.Bones.size(); i++) {
    const BodyBone& bone = body.Bones[i];
    result.Objects.Nodes.push_back(
        {.Name = bone.Name, .Parent = bone.Parent + 1, .Position = bone.Position * scale});
    Pellix::Affine from_mesh;
    from_mesh.Origin = -body.GetPosition(static_cast<int>(i)) * scale;
    bones.push_back({bone.Name, from_mesh, {}});
  }
  ShapeMesh shapes;
  for (const ArtRow& row : body.Shapes) {
    if (const auto shape = ReadShape(model, body, row)) shapes.Add(*shape);
  }
  shapes.Fill(result.Mesh, std::move(bones));
  return result;
}

}  // namespace Vantor
