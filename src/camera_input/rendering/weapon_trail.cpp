/*
 * Records the two ends of a blade as it moves, lays a smooth curve through them and draws it as a
 * strip of triangles that ages away. `points_` holds the recorded positions and `smoothed_` the
 * denser curve made from them. Each recorded point adds a fixed number of entries to `smoothed_`,
 * which lets `SmoothLatest` find the entries of the last four points by counting back from the
 * end. Each frame adds or moves points first, then drops expired ones, then rebuilds the mesh.
 */
#include "camera_input/rendering/weapon_trail.h"

#include <algorithm>

#include "core/utils/engine_utils.h"
#include "platform/blueprints/component_types.h"
#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/system/clock.h"

namespace Pellix {
namespace {

constexpr int32_t kMostSubdivisions = 32;

/// The point at `t`, from 0 to 1, on the curve from `p1` to `p2`.
Vector3 CatmullRom(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                   float t) {
  const float t2 = t * t;
  const float t3 = t2 * t;
  // The weights add up to 1. At `t` = 0 only `p1` counts and at `t` = 1 only `p2`, so neighbouring
  // segments meet; `p0` and `p3` merely shape the bend.
  return p0 * (-0.5F * t3 + t2 - 0.5F * t) + p1 * (1.5F * t3 - 2.5F * t2 + 1) +
         p2 * (-1.5F * t3 + 2 * t2 + 0.5F * t) + p3 * (0.5F * t3 - 0.5F * t2);
}

/// The interpolated value of `ramp`, which must not be empty, at `age` from 0 to 1.
template <class T>
T ReadRamp(const std::vector<T>& ramp, float age, auto mix) {
  // With 3 entries, an age of 0.75 gives place 1.5, halfway between entries 1 and 2. At age 1 the
  // index is already the last one, so the next index is capped below.
  const float place = std::clamp(age, 0.0F, 1.0F) * static_cast<float>(ramp.size() - 1);
  const auto index = static_cast<size_t>(place);
  return mix(ramp[index], ramp[std::min(index + 1, ramp.size() - 1)],
             place - static_cast<float>(index));
}

}  // namespace

void WeaponTrail::Register() {
  ComponentType::Register<WeaponTrail>(
      "WeaponTrail",
      {SettingOf<&WeaponTrail::Emit>("Emit"), SettingOf<&WeaponTrail::Material>("Material"),
       SettingOf<&WeaponTrail::LifeTime>("LifeTime"), SettingOf<&WeaponTrail::Colors>("Colors"),
       SettingOf<&WeaponTrail::Sizes>("Sizes"),
       SettingOf<&WeaponTrail::MinVertexDistance>("MinVertexDistance"),
       SettingOf<&WeaponTrail::MaxVertexDistance>("MaxVertexDistance"),
       SettingOf<&WeaponTrail::MaxAngle>("MaxAngle"),
       SettingOf<&WeaponTrail::Subdivisions>("Subdivisions"),
       SettingOf<&WeaponTrail::WeaponBase>("WeaponBase"),
       SettingOf<&WeaponTrail::WeaponTip>("WeaponTip")});
}

void WeaponTrail::OnCopied(const CopiedObjects& copies) {
  copies.Repoint(WeaponBase);
  copies.Repoint(WeaponTip);
  // The copy must create its own trail, rather than draw into the original's and destroy it when
  // disabled.
  trail_ = nullptr;
  mesh_ = nullptr;
}

void WeaponTrail::OnDisable() {
  Pellix::Destroy(trail_);
  Pellix::Destroy(mesh_);
  // Otherwise a trail enabled again would stretch from the old place to the new one.
  points_.clear();
  smoothed_.clear();
}

void WeaponTrail::OnLateFrame() {
  // `BuildMesh` divides by `LifeTime`; the negated comparison also rejects NaN.
  if (!WeaponBase || !WeaponTip || !(LifeTime > 0)) return;
  if (!trail_) {
    last_position_ = GetObject()->GetPosition();
    trail_ = SceneObject::Create("Trail");
    trail_->SetLayer(GetObject()->GetLayer());
    mesh_ = EngineUtils::CreateMesh();
    EngineUtils::SetUpMeshMaterial(trail_, mesh_, Material);
  }
  const float now = Clock::GetScaledTime();
  if (Emit) FollowWeapon(now);
  // Runs even when `Emit` is false, which is how an existing trail runs out.
  for (std::vector<Point>* points : {&points_, &smoothed_}) {
    std::erase_if(*points, [&](const Point& point) { return now - point.TimeCreated > LifeTime; });
  }
  if (smoothed_.size() > 1) {
    BuildMesh(now);
  } else if (!mesh_->GetVertices().empty()) {
    mesh_->Clear();
  }
}

void WeaponTrail::FollowWeapon(float now) {
  const Point here = {now, WeaponBase->GetPosition(), WeaponTip->GetPosition()};
  if (!IsPointDue(Length(GetObject()->GetPosition() - last_position_))) {
    for (std::vector<Point>* points : {&points_, &smoothed_}) {
      if (!points->empty()) {
        // Until the next point is due, the newest one moves with the blade, so the trail reaches
        // the weapon. It keeps its creation time and so expires even if the weapon rests.
        points->back() = {points->back().TimeCreated, here.BasePosition, here.TipPosition};
      }
    }
    return;
  }
  // Clamped in the field itself, because `SmoothLatest` must count with the same value as the
  // insertion below.
  Subdivisions = std::clamp(Subdivisions, 0, kMostSubdivisions);
  last_position_ = GetObject()->GetPosition();
  points_.push_back(here);
  // These copies only reserve places, which `SmoothLatest` spreads along the curve. With 4
  // subdivisions, four points give 1 + 5 + 5 + 5 = 16 entries, exactly the `count` used there.
  smoothed_.insert(smoothed_.end(), points_.size() == 1 ? 1 : Subdivisions + 1, here);
  if (points_.size() >= 4) SmoothLatest();
}

bool WeaponTrail::IsPointDue(float distance) const {
  if (distance <= MinVertexDistance) return false;
  // With fewer than three points there is no bend to measure, so the minimum distance is enough.
  if (points_.size() < 3 || distance > MaxVertexDistance) return true;
  const Point* last = &points_[points_.size() - 3];
  return AngleBetween(last[1].TipPosition - last[0].TipPosition,
                      last[2].TipPosition - last[1].TipPosition) > MaxAngle;
}

void WeaponTrail::SmoothLatest() {
  const Point* knots = &points_[points_.size() - 4];
  const int steps = Subdivisions + 1;
  const int count = 3 * steps + 1;
  const int first = static_cast<int>(smoothed_.size()) - count;
  // `first` is negative if the oldest entries have expired; with -3 the loop starts at 3 and
  // writes to entry 0.
  for (int i = std::max(0, -first); i < count; i++) {
    // The last entry belongs to the end of segment 2, not to a fourth segment: with 5 steps, entry
    // 15 gives a curve parameter of (15 - 10) / 5 = 1.
    const int segment = std::min(i / steps, 2);
    const auto on_curve = [&](Vector3 Point::*end) {
      return CatmullRom(knots[std::max(segment - 1, 0)].*end, knots[segment].*end,
                        knots[segment + 1].*end, knots[std::min(segment + 2, 3)].*end,
                        static_cast<float>(i - segment * steps) / static_cast<float>(steps));
    };
    const float part = static_cast<float>(i) / static_cast<float>(count);
    smoothed_[first + i] = {std::lerp(knots[0].TimeCreated, knots[3].TimeCreated, part),
                            on_curve(&Point::BasePosition), on_curve(&Point::TipPosition)};
  }
}

void WeaponTrail::BuildMesh(float now) {
  vertices_.clear();
  colors_.clear();
  coordinates_.clear();
  triangles_.clear();
  for (const Point& point : smoothed_) {
    const auto v = static_cast<int32_t>(vertices_.size());
    const float age = (now - point.TimeCreated) / LifeTime;
    const float width = Sizes.empty() ? 0 : ReadRamp(Sizes, age, [](float a, float b, float t) {
      return std::lerp(a, b, t);
    });
    // Half the extra width goes to each end: a size of 1 adds half a blade length on both sides.
    const Vector3 margin = (point.TipPosition - point.BasePosition) * (width / 2);
    vertices_.insert(vertices_.end(), {point.BasePosition - margin, point.TipPosition + margin});
    colors_.insert(colors_.end(), 2,
                   Color32(Colors.empty() ? Mix({1, 1, 1, 1}, {0, 0, 0, 0}, age)
                                          : ReadRamp(Colors, age, Mix)));
    const float u = static_cast<float>(v) / static_cast<float>(2 * smoothed_.size());
    coordinates_.insert(coordinates_.end(), {{u, 0}, {u, 1}});
    // `v` is the point's base vertex and `v + 1` its tip; the previous pair lies just before. Both
    // triangles wind the same way, so they face the same side.
    if (v > 0) triangles_.insert(triangles_.end(), {v - 2, v - 1, v, v + 1, v, v - 1});
  }
  mesh_->SetVertices(vertices_);
  mesh_->SetColors(colors_);
  mesh_->SetTextureCoordinates(coordinates_);
  mesh_->SetTriangles(triangles_);
}

}  // namespace Pellix
