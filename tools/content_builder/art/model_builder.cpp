/*
 * Builds the mesh and the nodes of a model from table rows. Colours and bones are first collected
 * by uid, since Build looks them up in what has been added so far. Build takes the first body that
 * the model names as the skeleton, lets an Assembly walk through all named bodies and the bodies
 * nested in them, and then writes nodes and bones in the order of the skeleton. Faulty rows are
 * reported rather than thrown.
 */
#include "art/model_builder.h"

#include <algorithm>

namespace Vantor {

using Pellix::Affine;
using Pellix::Color;
using Pellix::Vector3;

void ModelBuilder::AddColor(const ArtRow& row) {
  // A later row with the same uid replaces the earlier one.
  paints_[row.GetUid()] = {row.Get<Color>("Value"), row.GetText("Material")};
}

void ModelBuilder::AddBone(const ArtRow& row) {
  Body& body = bodies_[row.GetUid()];
  const std::string parent = row.GetText("Parent");
  // The parent is looked up before the new bone is added, so its index is lower than the bone's
  // own. This is what ends the recursion in GetPosition.
  const int parent_index = body.FindBone(parent);
  if (!parent.empty() && parent_index < 0) row.Report("there is no bone " + parent + " above");
  if (body.FindBone(row.GetText("Bone")) >= 0) row.Report("there is such a bone already");
  // AddShape stores the index of a bone in a uint8_t, so 255 is the highest that fits.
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
  // Positions are relative to the parent: a bone at height 0.5 under a root bone at height 1 is at
  // 1.5.
  return GetPosition(found.Parent) + found.Position;
}

/// The shapes of one model, from all bodies that it is made of.
class ModelBuilder::Assembly {
 public:
  /// Where a body is inserted, and with which bone and colour.
  struct Use {
    // Leads from the coordinates of the body to those of the model and includes the model's scale.
    Affine Place;
    // Stays -1 until a row on the way down settles the bone for everything nested in it.
    int Bone = -1;
    std::string Color = {};  // For shapes without a colour.
  };

  /// All arguments must outlive this. `skeleton`: the body whose bones are used.
  Assembly(const ModelBuilder& builder, const ArtRow& model, const Body& skeleton)
      : builder_(builder), model_(model), skeleton_(skeleton) {}

  /// `user`: the row that names the body.
  void AddBody(const std::string& name, const ArtRow& user, const Use& use) {
    const auto body = builder_.bodies_.find(name);
    if (body == builder_.bodies_.end()) return user.Report("there is no body \"" + name + "\"");
    // The list holds only the bodies from the model down to this one. A body can thus be used
    // twice side by side, but not inside itself, which would never end.
    if (std::ranges::count(open_bodies_, name) > 0) {
      return user.Report(name + " is a part of itself");
    }
    open_bodies_.push_back(name);
    for (const ArtRow& row : body->second.Shapes) AddRow(row, use);
    open_bodies_.pop_back();
  }

  const ShapeMesh& GetShapes() const { return shapes_; }
  /// The names of the materials, as a renderer's setting.
  std::string GetMaterials() const {
    std::string list;
    for (const std::string& name : materials_) list += (list.empty() ? "" : ", ") + name;
    return list;
  }

 private:
  // The use is a copy, so what one row sets reaches its nested bodies but not the rows after it.
  void AddRow(const ArtRow& row, Use use) {
    const std::string bone_name = row.GetText("Bone");
    Vector3 center = row.Get<Vector3>("Center");
    // Only the outermost row chooses a bone, and its center is then relative to that bone; deeper
    // rows inherit the choice. If the skeleton has bones, that row must name one of them. Without
    // a skeleton and a name, the index stays -1 and AddShape turns it into 0.
    if (use.Bone < 0 && (!bone_name.empty() || !skeleton_.Bones.empty())) {
      use.Bone = skeleton_.FindBone(bone_name);
      if (use.Bone < 0) return row.Report("there is no bone \"" + bone_name + "\"");
      center += skeleton_.GetPosition(use.Bone);
    }
    if (!row.GetText("Color").empty()) use.Color = row.GetText("Color");
    const auto size = row.Get<Vector3>("Size", Vector3::One());
    const auto turn = Pellix::Quaternion::FromEuler(row.Get<Vector3>("Angles"));
    const std::string shape = row.GetText("Shape");
    // Names of shape kinds win over names of bodies.
    const auto kind = Pellix::EnumTable<ShapeKind>::Find(shape.empty() ? "Box" : shape);
    // Each copy starts from this place, since the loop overwrites the one in the use.
    const Affine outer = use.Place;
    // A center at x = 1, a step of 2 and a count of 3 give copies at 1, 3 and 5. A count of 0 or
    // less gives none.
    for (int32_t i = 0; i < std::min(row.Get<int32_t>("Count", 1), 1000); i++) {
      const Vector3 place = center + row.Get<Vector3>("Step") * static_cast<float>(i);
      // A plain shape receives its size in AddShape, so scaling its place too would apply the size
      // twice. A nested body can only be sized through its place.
      use.Place = outer * Affine::Place(place, turn, kind ? Vector3::One() : size);
      if (kind) {
        AddShape(*kind, size, row, use);
      } else {
        AddBody(shape, row, use);
      }
    }
  }

  void AddShape(ShapeKind kind, const Vector3& size, const ArtRow& row, const Use& use) {
    const Paint paint = GetPaint(use.Color, row);
    const std::string material =
        paint.Material.empty() ? model_.GetText("Material") : paint.Material;
    // For a new material, the search ends at the size of the list, which is just the index that
    // the name gets when it is appended.
    const auto sub_mesh = std::ranges::find(materials_, material) - materials_.begin();
    if (sub_mesh == std::ssize(materials_)) materials_.push_back(material);
    shapes_.Add({.Kind = kind,
                 .Size = size,
                 .Place = use.Place,
                 .Color = Pellix::Color32(paint.Value),
                 .Bone = static_cast<uint8_t>(std::max(use.Bone, 0)),
                 .SubMesh = static_cast<int>(sub_mesh),
                 .Sides = row.Get<int32_t>("Sides")});
  }

  Paint GetPaint(const std::string& name, const ArtRow& shape) const {
    // A model can have colours of its own for parts of its body.
    const std::string own = model_.GetText(name);
    // The model's cell can name a paint or hold a colour itself. If the shape asks for "Coat" and
    // the model's cell says "Rust", the paint "Rust" is used if there is one; otherwise the text
    // is read as a colour.
    const auto paint = builder_.paints_.find(own.empty() ? name : own);
    if (paint != builder_.paints_.end()) return paint->second;
    if (own.empty()) shape.Report("there is no color \"" + name + "\"");
    return {model_.Get<Color>(name), ""};
  }

  const ModelBuilder& builder_;
  const ArtRow& model_;
  const Body& skeleton_;
  std::vector<std::string> open_bodies_;
  std::vector<std::string> materials_;  // By sub-mesh.
  ShapeMesh shapes_;
};

Model ModelBuilder::Build(const ArtRow& model, const std::string& mesh_name) const {
  Model result;
  const std::vector<std::string> body_names = SplitList(model.GetText("Body"));
  const auto found = bodies_.find(body_names.front());
  if (found == bodies_.end()) {
    model.Report("there is no body \"" + body_names.front() + "\"");
    return result;
  }
  const Body& body = found->second;
  const auto scale = model.Get<float>("Scale", 1);
  Assembly assembly(*this, model, body);
  // The first body is drawn like the others; it only lends its bones to them as well.
  for (const std::string& name : body_names) {
    assembly.AddBody(name, model, {Affine::Place({}, {}, Vector3::One() * scale)});
  }

  Pellix::Blueprint::Node root{.Name = model.GetUid()};
  const Pellix::Blueprint::Setting mesh = {"Mesh", mesh_name};
  const Pellix::Blueprint::Setting materials = {"Materials", assembly.GetMaterials()};
  if (body.Bones.empty()) {
    root.Parts = {{"MeshFilter", {mesh}}, {"MeshRenderer", {materials}}};
  } else {
    root.Parts = {{"SkinnedMeshRenderer", {mesh, materials}}};
  }
  result.Objects.Nodes.push_back(root);

  std::vector<Pellix::Bone> bones;
  for (size_t i = 0; i < body.Bones.size(); i++) {
    const BodyBone& bone = body.Bones[i];
    // The root is node 0, so each bone is one node further on than its index, and a parent of -1
    // becomes the root.
    result.Objects.Nodes.push_back(
        {.Name = bone.Name, .Parent = bone.Parent + 1, .Position = bone.Position * scale});
    Affine from_mesh;
    // Moves the bone's place in the mesh to the origin. Bones have no rotation of their own here,
    // so the negated position is enough, scaled like the shapes.
    from_mesh.Origin = -body.GetPosition(static_cast<int>(i)) * scale;
    bones.push_back({bone.Name, from_mesh, {}});
  }
  assembly.GetShapes().Fill(result.Mesh, std::move(bones));
  return result;
}

}  // namespace Vantor
