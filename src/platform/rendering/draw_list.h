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

/// A sub-mesh at a place. Successive items with the same sub-mesh, material and lighting are drawn
/// by one call. All pointers must stay valid until the camera has drawn.
struct DrawItem {
  const Mesh* Geometry = nullptr;
  int SubMesh = 0;
  /// If null, a stand-in is shown.
  const Material* Surface = nullptr;
  const Affine* Place = nullptr;
  /// Depends on the shader: scale and offset of the lightmap coordinates or, on canvases, the
  /// clipping rectangle.
  Vector4 Extra = {1, 1, 0, 0};
  int Lightmap = -1;
  bool ReceivesShadows = false;
  /// For a skinned mesh: each bone's matrix from the mesh's space into the world.
  std::span<const Affine> Bones = {};
};

/// The order of transparent things, from back to front: by sorting layer, then by sorting order,
/// then from far to near, and at equal distances as they were added.
struct DrawOrder {
  int SortingLayer = 0;
  int SortingOrder = 0;
  float Distance = 0;
};

/// The items that one camera draws, or those that cast shadows in its picture. Opaque items come
/// first, grouped by material and mesh to save draw calls.
class DrawList {
 public:
  // `Begin` and `BeginShadows` empty the list, but keep its memory.
  void Begin(const Camera& camera);
  /// `reach`: the space in which things can cast shadows into the camera's view.
  void BeginShadows(const Camera& camera, const Frustum& reach);

  const Camera& GetCamera() const { return *camera_; }
  bool IsForShadows() const { return is_for_shadows_; }
  /// Whether to add an object of this layer that fills `bounds`.
  bool Shows(int layer, const Bounds& bounds) const;
  /// Like the other `Shows`, but also false if `ReservedTrees` hides the object from the camera.
  bool Shows(const SceneObject& object, const Bounds& bounds) const;
  /// Along the camera's forward axis; negative behind the camera.
  float GetDistance(const Vector3& point) const { return Dot(point - eye_, forward_); }

  void Add(const DrawItem& item, const DrawOrder& order = {});
  /// Returns the items in the order of drawing. Call it after the last `Add`.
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
  /// Adds what this shows to the list. Must not change the scene.
  virtual void AddTo(DrawList& list) = 0;

 protected:
  ~Drawable() = default;
};

}  // namespace Pellix::inline Platform
