#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "platform/math/affine.h"
#include "platform/math/bounds.h"
#include "platform/rendering/color32.h"

namespace Pellix::inline Platform {
class AnimationClip;
class Mesh;
class PixelTexture;
class SceneObject;
}

namespace Vantor {

/// Red, green and blue from 0 to 1.
inline Pellix::Vector3 ToLight(const Pellix::Color32& color) {
  return Pellix::Vector3{static_cast<float>(color.R), static_cast<float>(color.G),
                         static_cast<float>(color.B)} /
         255;
}

/// The properties of a material that matter in pictures.
struct StageSurface {
  const Pellix::PixelTexture* Pattern = nullptr;
  float Tiling = 1;
  Pellix::Vector3 Tint = Pellix::Vector3::One();
  float Reflectivity = 0;
  bool IsLit = true;
  /// False for transparent surfaces, which pictures leave out.
  bool IsSolid = true;
};

struct StageTriangle {
  std::array<Pellix::Vector3, 3> Corners;
  std::array<Pellix::Vector3, 3> Normals;
  std::array<Pellix::Vector2, 3> Coordinates;
  Pellix::Vector3 Color;
  const StageSurface* Surface;
};

/// The objects in a picture. Their meshes and textures belong to open bundles, which must outlive
/// this.
class Stage {
 public:
  struct Prop {
    const Pellix::Mesh* Geometry;
    std::vector<StageSurface> Surfaces;  // By sub-mesh.
    /// The transforms of the mesh's bones; a single transform if the mesh has no bones.
    std::vector<Pellix::Affine> Places;
  };

  /// Adds the active meshes of a blueprint. `pose`: null, or a clip that begins with their pose.
  void Add(const Pellix::SceneObject& model, const Pellix::Affine& place,
           const Pellix::AnimationClip* pose);

  const std::vector<Prop>& GetProps() const { return props_; }
  /// The triangles of solid surfaces. The stage must outlive them.
  std::vector<StageTriangle> GetTriangles() const;
  /// The bounds of all solid surfaces. With `bone`, only counts vertices that this bone moves.
  Pellix::Bounds GetBounds(std::string_view bone = "") const;

 private:
  std::vector<Prop> props_;
};

}  // namespace Vantor
