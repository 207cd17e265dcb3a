#include "combat/weapons/targetable_sim_component.h"

#include <algorithm>
#include <limits>

namespace Vantor {

void TargetableSimComponent::NotePlace(const Vector3& place) {
  count_ = std::min(count_ + 1, places_.size());
  std::shift_right(places_.begin(), places_.begin() + static_cast<ptrdiff_t>(count_), 1);
  places_.front() = place;
}

std::optional<Vector3> TargetableSimComponent::FindPlaceNear(const Vector3& point) const {
  if (count_ == 0) return std::nullopt;
  Vector3 nearest = places_.front();
  float least = std::numeric_limits<float>::infinity();
  for (size_t i = 0; i + 1 < count_; i++) {
    const Vector3 way = places_[i + 1] - places_[i];
    const float length = Dot(way, way);
    const float part =
        length > 0 ? std::clamp(Dot(point - places_[i], way) / length, 0.0F, 1.0F) : 0;
    const Vector3 place = places_[i] + way * part;
    const float distance = Dot(point - place, point - place);
    if (distance >= least) continue;
    least = distance;
    nearest = place;
  }
  return nearest;
}

}  // namespace Vantor
