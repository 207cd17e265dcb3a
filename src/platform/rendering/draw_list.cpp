#include "platform/rendering/draw_list.h"

#include <algorithm>
#include <bit>

#include "platform/rendering/camera.h"
#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/rendering/reserved_trees.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

namespace {

/// Clamps `value` to a signed number of `bits`, and shifts that range to begin at 0.
uint64_t Shift(int value, int bits) {
  const int half = 1 << (bits - 1);
  return static_cast<uint64_t>(std::clamp(value, -half, half - 1) + half);
}

/// Greater for smaller distances.
uint64_t GetNearness(float distance) {
  const auto bits = std::bit_cast<uint32_t>(distance);
  // The bits of positive floats rise with their values, those of negative ones fall.
  const uint32_t rising = bits >> 31 ? ~bits : bits | 0x8000'0000;
  return ~rising & 0xFFFF'FFFF;
}

DrawQueue GetQueue(const DrawItem& item) {
  const Shader* shader = item.Surface ? item.Surface->GetShader().Get() : nullptr;
  return shader ? shader->GetSource().Queue : DrawQueue::Opaque;
}

// The parts of a key, from the highest bit. For transparent things: queue (2 bits), unused (6),
// sorting layer (8), sorting order (16), nearness (32). For others: queue (2), material (30),
// mesh (26), sub-mesh (6).
uint64_t GetKey(const DrawItem& item, DrawQueue queue, const DrawOrder& order) {
  const uint64_t key = static_cast<uint64_t>(queue) << 62;
  if (queue == DrawQueue::Transparent) {
    return key | Shift(order.SortingLayer, 8) << 48 | Shift(order.SortingOrder, 16) << 32 |
           GetNearness(order.Distance);
  }
  const uint64_t material = item.Surface ? item.Surface->GetNumber() & 0x3FFF'FFFF : 0;
  const uint64_t mesh = item.Geometry->GetNumber() & 0x3FF'FFFF;
  return key | material << 32 | mesh << 6 | (static_cast<uint64_t>(item.SubMesh) & 0x3F);
}

}  // namespace

void DrawList::Begin(const Camera& camera) {
  BeginShadows(camera, Frustum(camera.GetViewProjection()));
  is_for_shadows_ = false;
}

void DrawList::BeginShadows(const Camera& camera, const Frustum& reach) {
  const Ref<SceneObject> object = camera.GetObject();
  camera_ = &camera;
  is_for_shadows_ = true;
  eye_ = object->GetPosition();
  forward_ = object->GetForward();
  reach_ = reach;
  items_.clear();
  entries_.clear();
}

bool DrawList::Shows(int layer, const Bounds& bounds) const {
  if ((camera_->GetCullingMask() >> layer & 1) == 0 || !reach_.Touches(bounds)) return false;
  const float limit = camera_->GetLayerCullDistances()[static_cast<size_t>(layer)];
  return limit <= 0 || Length(bounds.Center - eye_) - Length(bounds.HalfSize) <= limit;
}

bool DrawList::Shows(const SceneObject& object, const Bounds& bounds) const {
  return Shows(object.GetLayer(), bounds) && ReservedTrees::MayShow(*camera_, object);
}

void DrawList::Add(const DrawItem& item, const DrawOrder& order) {
  const DrawQueue queue = GetQueue(item);
  if (is_for_shadows_ && queue != DrawQueue::Opaque) return;
  items_.push_back(item);
  if (is_for_shadows_) {
    // Only the shape matters for shadows.
    items_.back() = {.Geometry = item.Geometry,
                     .SubMesh = item.SubMesh,
                     .Place = item.Place,
                     .Bones = item.Bones};
  }
  entries_.push_back({GetKey(items_.back(), queue, order), static_cast<uint32_t>(entries_.size())});
}

std::span<const DrawItem> DrawList::Sort() {
  std::ranges::sort(entries_, [](const Entry& a, const Entry& b) {
    return a.Key != b.Key ? a.Key < b.Key : a.Index < b.Index;
  });
  sorted_.clear();
  for (const Entry& entry : entries_) sorted_.push_back(items_[entry.Index]);
  return sorted_;
}

}  // namespace Pellix::inline Platform
