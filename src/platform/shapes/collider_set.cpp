/*
 * Keeps two sets of colliders, solids and polygons, each as a tree with four children to a block.
 * Adding, removing or moving a collider only sets marks from its lane up towards the root; the
 * next query follows the marks down, places the marked colliders and recomputes the boxes around
 * them before it searches. A collider's place in `colliders_` fixes its block and lane, and after
 * enough changes that list is reordered so that near colliders share blocks.
 */
#include "platform/shapes/collider_set.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "platform/scenes/scene_object.h"
#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

namespace {

/// The relative tolerance of bounds and ray distances, since the exact tests that follow round
/// differently.
constexpr float kSlack = 1e-6F;

// The tree is sorted again after this many moves per collider, or once a quarter of the colliders
// were added or removed.
constexpr size_t kMovesUntilDisorder = 128;
constexpr size_t kDisorderOfChangingPlace = 4 * kMovesUntilDisorder;

// Unlike `std::max` and `std::min`, these also compare vectors, lane by lane.
auto Larger(const auto& a, const auto& b) { return a > b ? a : b; }
auto Smaller(const auto& a, const auto& b) { return a < b ? a : b; }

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
  // The fifth collider doesn't fit the single block at level 0, so a level is added, and again at
  // the 17th and the 65th. This must come before the marking, which indexes the collider's block.
  if (colliders_.size() > levels_[0].size() * WIDTH) AddLevel();
  MarkChanged(collider.place_in_set_);
  disorder_ += kDisorderOfChangingPlace;
}

void ColliderSet::Remove(Collider& collider) {
  Collider& last = *colliders_.back();
  // The last collider fills the gap, so its old lane must be emptied and its new one placed. The
  // old lane is marked before `place_in_set_` changes. If the removed collider is itself the last,
  // both marks hit the same lane, and the pop leaves it empty.
  MarkChanged(last.place_in_set_);
  colliders_[collider.place_in_set_] = &last;
  last.place_in_set_ = collider.place_in_set_;
  MarkChanged(last.place_in_set_);
  colliders_.pop_back();
  disorder_ += kDisorderOfChangingPlace;
}

// For place 22 this sets bit 2 of block 5, then bit 1 of block 1 a level up, then bit 1 of the
// root.
void ColliderSet::MarkChanged(int place) {
  for (std::vector<Block>& level : levels_) {
    uint32_t& changed = level[place / WIDTH].Changed;
    // If the block was already marked, so are the levels above.
    if (std::exchange(changed, changed | 1U << place % WIDTH)) return;
    place /= WIDTH;
  }
}

void ColliderSet::AddLevel() {
  for (std::vector<Block>& level : levels_) level.resize(level.size() * WIDTH);
  // The old root is now block 0 of its level. Its mark here makes the next query enclose it;
  // without the mark, older colliders would be lost, as the new root has no layers yet.
  levels_.push_back({Block{.Changed = 1}});
  entries_.reserve(levels_[0].size() * WIDTH);
}

std::span<Collider* const> ColliderSet::FindAlong(const Vector3& origin, const Vector3& direction,
                                                  float radius, float distance, uint32_t mask) {
  struct Axis {
    /// The sphere's foremost and rearmost coordinates in the direction of the ray.
    float Front, Back;
    /// How far the ray goes for one unit along the axis.
    float Distance;
    bool IsBackward;
  };
  const auto prepare = [radius](float from, float along) {
    const float reach = along < 0 ? -radius : radius;
    // Not infinite if the ray doesn't move along the axis, since 0 times infinity isn't 0.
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
      // A ray that goes backward along an axis meets the high side of a box first, so near and far
      // are swapped.
      const Floats& near = block.Corners[axis.IsBackward][i];
      const Floats& far = block.Corners[!axis.IsBackward][i];
      enter = Larger(enter, (near - axis.Front) * axis.Distance);
      exit = Smaller(exit, (far - axis.Back) * axis.Distance);
    };
    clip(x, 0);
    clip(y, 1);
    clip(z, 2);
    // `enter` starts at 0, so boxes behind the origin fail with their negative exit.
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
  if (levels_.back()[0].Changed) {
    PlaceChanged(levels_.size() - 1, 0);
    // Only after the update, since the sorting takes its centers from the boxes.
    if (disorder_ > colliders_.size() * kMovesUntilDisorder) Rearrange();
  }
  found_.clear();
  Collect(levels_.size() - 1, 0, static_cast<int32_t>(mask), meets);
  return found_;
}

template <class Meets>
void ColliderSet::Collect(size_t level, size_t index, int32_t mask, const Meets& meets) {
  const Block& block = levels_[level][index];
  // The comparisons give -1 or 0 per lane, so the constants leave one bit each: hits in lanes 0
  // and 2 become 1 | 4 = 5. Empty lanes have no layers and never pass, which keeps `below` within
  // the list.
  const Ints found = meets(block) & ((block.Layers & mask) != 0) & Ints{1, 2, 4, 8};
  auto lanes = static_cast<uint32_t>(found[0] | found[1] | found[2] | found[3]);
  for (; lanes; lanes &= lanes - 1) {
    const size_t below = index * WIDTH + std::countr_zero(lanes);
    if (level == 0) {
      found_.push_back(colliders_[below]);
    } else {
      Collect(level - 1, below, mask, meets);
    }
  }
}

void ColliderSet::PlaceChanged(size_t level, size_t index) {
  Block& block = levels_[level][index];
  for (int lane = 0; lane < WIDTH; lane++) {
    if (!(block.Changed >> lane & 1)) continue;
    const size_t below = index * WIDTH + lane;
    // Stays 0 for a lane past the end of the list or a collider that can't be placed, which hides
    // its old corners from searches and from `Enclose`.
    block.Layers[lane] = 0;
    if (level > 0) {
      PlaceChanged(level - 1, below);
      Enclose(levels_[level - 1][below], block, lane);
    } else if (below < colliders_.size()) {
      PlaceCollider(*colliders_[below], block, lane);
      disorder_++;
    }
  }
  block.Changed = 0;
}

void ColliderSet::PlaceCollider(Collider& collider, Block& block, int lane) {
  const SceneObject& object = *collider.GetObject();
  // Reading the object's position also makes sure that its next move is reported.
  const std::optional<Bounds> bounds = collider.Place(object);
  if (!bounds) return;
  const Vector3 min = bounds->GetMin();
  const Vector3 max = bounds->GetMax();
  // Corners at (300, 0, 0) and (400, 0, 0) give 500 * 1e-6 = 0.0005. An infinite or NaN coordinate
  // spreads to the sum, so one test below covers all six.
  const float slack = std::sqrt(Dot(min, min) + Dot(max, max)) * kSlack;
  const int layer = object.GetLayer();
  if (!std::isfinite(slack) || layer < 0 || layer >= 32) return;
  block.Layers[lane] = static_cast<int32_t>(1U << layer);
  const Vector3 low = min - Vector3::One() * slack;
  const Vector3 high = max + Vector3::One() * slack;
  block.Corners[0][0][lane] = low.X;
  block.Corners[0][1][lane] = low.Y;
  block.Corners[0][2][lane] = low.Z;
  block.Corners[1][0][lane] = high.X;
  block.Corners[1][1][lane] = high.Y;
  block.Corners[1][2][lane] = high.Z;
}

void ColliderSet::Enclose(const Block& below, Block& block, int lane) {
  const Ints layers = below.Layers;
  block.Layers[lane] = layers[0] | layers[1] | layers[2] | layers[3];
  // Lanes without layers may hold old corners. These values lose every comparison below, so such
  // lanes don't widen the box.
  const Floats far = Floats{} + 1e30F;
  for (int axis = 0; axis < 3; axis++) {
    const Floats low = layers != 0 ? below.Corners[0][axis] : far;
    const Floats high = layers != 0 ? below.Corners[1][axis] : -far;
    block.Corners[0][axis][lane] = Smaller(Smaller(low[0], low[1]), Smaller(low[2], low[3]));
    block.Corners[1][axis][lane] = Larger(Larger(high[0], high[1]), Larger(high[2], high[3]));
  }
}

void ColliderSet::Rearrange() {
  entries_.clear();
  for (size_t place = 0; place < colliders_.size(); place++) {
    const auto& [low, high] = levels_[0][place / WIDTH].Corners;
    Entry& entry = entries_.emplace_back(Entry{{}, colliders_[place]});
    for (int axis = 0; axis < 3; axis++) {
      entry.Center[axis] = (low[axis][place % WIDTH] + high[axis][place % WIDTH]) / 2;
    }
  }
  PutNeighboursTogether(entries_);
  for (int place = 0; place < std::ssize(entries_); place++) {
    colliders_[place] = entries_[place].Shape;
    // Only colliders that got another place are marked, as the boxes of the others still fit.
    if (std::exchange(colliders_[place]->place_in_set_, place) != place) MarkChanged(place);
  }
  PlaceChanged(levels_.size() - 1, 0);
  // Reset last, because `PlaceChanged` counts the colliders it has just placed again.
  disorder_ = 0;
}

/// Recursively splits the entries in two along their longest axis, at the end of a block.
void ColliderSet::PutNeighboursTogether(std::span<Entry> entries) {
  if (entries.size() <= WIDTH) return;
  const auto along = [](int axis) {
    return [axis](const Entry& a, const Entry& b) { return a.Center[axis] < b.Center[axis]; };
  };
  float extents[3];
  for (int axis = 0; axis < 3; axis++) {
    const auto [first, last] = std::minmax_element(entries.begin(), entries.end(), along(axis));
    extents[axis] = last->Center[axis] - first->Center[axis];
  }
  const auto longest = static_cast<int>(std::ranges::max_element(extents) - extents);
  // The largest power of two below the size: 10 entries become 8 and 2, then the 8 become 4 and 4.
  // With more than four entries it is a multiple of four, so no part begins in the middle of a
  // block.
  const auto cut = static_cast<ptrdiff_t>(std::bit_floor(entries.size() - 1));
  std::nth_element(entries.begin(), entries.begin() + cut, entries.end(), along(longest));
  PutNeighboursTogether(entries.first(cut));
  PutNeighboursTogether(entries.subspan(cut));
}

}  // namespace Pellix::inline Platform
