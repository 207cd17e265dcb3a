#pragma once

#include <map>
#include <string>
#include <vector>

#include "art/art_row.h"
#include "art/shape_mesh.h"
#include "platform/blueprints/blueprint.h"

namespace Vantor {

/// An object or a character that is made of simple shapes.
struct Model {
  Pellix::Blueprint Objects;
  Pellix::Mesh Mesh;
};

/// Makes models from tables; `content/README.md` describes the tables.
class ModelBuilder {
 public:
  // These functions each add a row of the sheet that they are named after.

  void AddColor(const ArtRow& row);
  void AddBone(const ArtRow& row);
  void AddShape(const ArtRow& row) { bodies_[row.GetUid()].Shapes.push_back(row); }

  /// To be called after all rows were added. `mesh_name`: the asset that will hold the mesh.
  Model Build(const ArtRow& model, const std::string& mesh_name) const;

 private:
  struct BodyBone {
    std::string Name;
    int Parent;  // -1 for the body itself.
    Pellix::Vector3 Position;
  };
  struct Body {
    std::vector<BodyBone> Bones;
    std::vector<ArtRow> Shapes;

    /// -1 if there is no such bone.
    int FindBone(std::string_view name) const;
    /// The bone's position in the space of the body.
    Pellix::Vector3 GetPosition(int bone) const;
  };
  /// What a colour's name stands for.
  struct Paint {
    Pellix::Color Value;
    std::string Material;  // Empty for the model's own material.
  };
  class Assembly;

  std::map<std::string, Paint> paints_;
  std::map<std::string, Body> bodies_;
};

}  // namespace Vantor
