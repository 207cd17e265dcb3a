#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/rendering/frustum.h"

namespace Pellix::inline Platform {

class Camera;
class Material;
class Mesh;
class SceneObject;

/// A sub-mesh at a place. Neighbours in the list that differ in nothing but their transforms are
/// drawn by one call. All pointers must stay valid until the camera has drawn.
struct DrawItem {
  const Mesh* Geometry = nullptr;
  int SubMesh = 0;
  /// Null for the stand-in.
  const Material* Surface = nullptr;
  const Affine* Place = nullptr;
  /// Its meaning depends on the shader: for surfaces scale and offset within a lightmap, for flat
  /// pictures the rectangle that clips them.
  Vector4 Extra = {1, 1, 0, 0};
  int Lightmap = -1;
  bool ReceivesShadows = false;
  /// For a skinned mesh: each bone's matrix from the mesh's space into the world.
  std::span<const Affine> Bones = {};
};

/// Where transparent things stand in a picture: behind all that follow in sorting layer, then in
/// sorting order, then nearer to the camera, and at equal distances behind what was added later.
struct DrawOrder {
  int SortingLayer = 0;
  int SortingOrder = 0;
  float Distance = 0;
};

/// The items that one camera draws, or that cast shadows in its picture. Opaque ones come first, in
/// the order that needs the fewest calls.
class DrawList {
 public:
  // Both empty the list, but keep its memory.
  void Begin(const Camera& camera);
  /// `reach`: the space in which a thing can shade what the camera sees.
  void BeginShadows(const Camera& camera, const Frustum& reach);

  const Camera& GetCamera() const { return *camera_; }
  bool IsForShadows() const { return is_for_shadows_; }
  /// Whether a thing of this layer that fills `bounds` can be seen.
  bool Shows(int layer, const Bounds& bounds) const;
  /// The same for a thing of the scene, which may be reserved for another camera.
  bool Shows(const SceneObject& object, const Bounds& bounds) const;
  /// In front of the camera.
  float GetDistance(const Vector3& point) const { return Dot(point - eye_, forward_); }

  void Add(const DrawItem& item, const DrawOrder& order = {});
  /// After the last `Add`.
  std::span<const DrawItem> Sort();

 private:
  struct Entry {
    uint64_t Key;
    uint32_t Index;
  };

  const Camera* camera_ = nullptr;
  bool is_for_shadows_ = false;
  Vector3 eye_;
  Vector3 forward_;
  Frustum reach_;
  std::vector<DrawItem> items_;
  std::vector<Entry> entries_;
  std::vector<DrawItem> sorted_;
};

/// Something in the scene that cameras can draw.
class Drawable {
 public:
  /// Adds what belongs into the list. Nothing in the scene may change meanwhile.
  virtual void AddTo(DrawList& list) = 0;

 protected:
  ~Drawable() = default;
};

}  // namespace Pellix::inline Platform
