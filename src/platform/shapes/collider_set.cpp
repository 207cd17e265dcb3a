#include "platform/shapes/collider_set.h"

#include <cstring>

#include "platform/scenes/scene_object.h"
#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

namespace {

/// By how much of their coordinates bounds are widened, and distances of rays trusted: the exact
/// tests, which round otherwise, have the last word.
constexpr float kSlack = 1e-6F;

// Of each pair of numbers.
auto Larger(const auto& a, const auto& b) { return a > b ? a : b; }
auto Smaller(const auto& a, const auto& b) { return a < b ? a : b; }

bool HasAny(const auto& flags) {
  uint64_t halves[2];
  static_assert(sizeof(halves) == sizeof(flags));
  std::memcpy(halves, &flags, sizeof(halves));
  return (halves[0] | halves[1]) != 0;
}

}  // namespace

ColliderSet& ColliderSet::GetSolids() {
  static ColliderSet solids;
  return solids;
}

ColliderSet& ColliderSet::GetPolygons() {
  static ColliderSet polygons;
  return polygons;
}

void ColliderSet::Add(Collider& collider) {
  collider.place_in_set_ = static_cast<int>(colliders_.size());
  colliders_.push_back(&collider);
  if (colliders_.size() > blocks_.size() * WIDTH) blocks_.emplace_back();
  MarkChanged(collider.place_in_set_);
}

void ColliderSet::Remove(Collider& collider) {
  Collider& last = *colliders_.back();
  colliders_[collider.place_in_set_] = &last;
  last.place_in_set_ = collider.place_in_set_;
  MarkChanged(last.place_in_set_);
  colliders_.pop_back();

  const size_t freed = colliders_.size();
  Block& block = blocks_.back();
  block.Layers[freed % WIDTH] = 0;
  block.Changed &= ~(1U << freed % WIDTH);
  if (freed % WIDTH == 0) blocks_.pop_back();
}

void ColliderSet::MarkChanged(int place) { blocks_[place / WIDTH].Changed |= 1U << place % WIDTH; }

std::span<Collider* const> ColliderSet::FindAlong(const Vector3& origin, const Vector3& direction,
                                                  float radius, float distance, uint32_t mask) {
  struct Axis {
    /// Of the sphere: where it is furthest along the axis, and least far.
    float Front, Back;
    /// How far the ray goes for one unit along the axis.
    float Distance;
    bool IsBackward;
  };
  const auto prepare = [radius](float from, float along) {
    const float reach = along < 0 ? -radius : radius;
    // Across the axis, a number as good as infinite, of which 0 times is still 0.
    return Axis{from + reach, from - reach, std::abs(along) > 1e-30F ? 1 / along : 1e30F,
                along < 0};
  };
  const Axis x = prepare(origin.X, direction.X);
  const Axis y = prepare(origin.Y, direction.Y);
  const Axis z = prepare(origin.Z, direction.Z);
  const Floats start = {};
  const Floats end = start + distance;
  return Find(mask, [=](const Block& block) {
    Floats enter = start;
    Floats exit = end;
    const auto clip = [&](const Axis& axis, int i) {
      const Floats& near = block.Corners[axis.IsBackward][i];
      const Floats& far = block.Corners[!axis.IsBackward][i];
      enter = Larger(enter, (near - axis.Front) * axis.Distance);
      exit = Smaller(exit, (far - axis.Back) * axis.Distance);
    };
    clip(x, 0);
    clip(y, 1);
    clip(z, 2);
    return enter <= exit * (1 + kSlack);
  });
}

std::span<Collider* const> ColliderSet::FindIn(const Bounds& box, uint32_t mask) {
  const Vector3 min = box.GetMin();
  const Vector3 max = box.GetMax();
  return Find(mask, [&](const Block& block) {
    const auto& [low, high] = block.Corners;
    return (low[0] <= max.X) & (high[0] >= min.X) &  //
           (low[1] <= max.Y) & (high[1] >= min.Y) &  //
           (low[2] <= max.Z) & (high[2] >= min.Z);
  });
}

template <class Meets>
std::span<Collider* const> ColliderSet::Find(uint32_t mask, const Meets& meets) {
  found_.clear();
  for (size_t i = 0; i < blocks_.size(); i++) {
    if (blocks_[i].Changed) PlaceChanged(i);
    const Block& block = blocks_[i];
    const Ints found = meets(block) & ((block.Layers & static_cast<int32_t>(mask)) != 0);
    if (!HasAny(found)) continue;
    for (int j = 0; j < WIDTH; j++) {
      if (found[j]) found_.push_back(colliders_[i * WIDTH + j]);
    }
  }
  return found_;
}

void ColliderSet::PlaceChanged(size_t block_index) {
  Block& block = blocks_[block_index];
  for (int i = 0; i < WIDTH; i++) {
    if (!(block.Changed >> i & 1)) continue;
    Collider& collider = *colliders_[block_index * WIDTH + i];
    const SceneObject& object = *collider.GetObject();
    // This reads the object's place, and so its next move will be told.
    const std::optional<Bounds> bounds = collider.Place(object);
    block.Layers[i] = 0;
    if (!bounds) continue;
    const Vector3 min = bounds->GetMin();
    const Vector3 max = bounds->GetMax();
    const float slack = std::sqrt(Dot(min, min) + Dot(max, max)) * kSlack;
    const int layer = object.GetLayer();
    if (!std::isfinite(slack) || layer < 0 || layer >= 32) continue;
    block.Layers[i] = static_cast<int32_t>(1U << layer);
    const Vector3 low = min - Vector3::One() * slack;
    const Vector3 high = max + Vector3::One() * slack;
    block.Corners[0][0][i] = low.X;
    block.Corners[0][1][i] = low.Y;
    block.Corners[0][2][i] = low.Z;
    block.Corners[1][0][i] = high.X;
    block.Corners[1][1][i] = high.Y;
    block.Corners[1][2][i] = high.Z;
  }
  block.Changed = 0;
}

}  // namespace Pellix::inline Platform
