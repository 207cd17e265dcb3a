#include "platform/rendering/gl/gl_batches.h"

namespace Pellix::inline Platform {

static bool AreAlike(const DrawItem& a, const DrawItem& b) {
  return a.Geometry == b.Geometry && a.SubMesh == b.SubMesh && a.Surface == b.Surface &&
         a.Lightmap == b.Lightmap && a.ReceivesShadows == b.ReceivesShadows;
}

static GlPlace Describe(const DrawItem& item) {
  const Affine& place = *item.Place;
  const auto row = [&](float Vector3::*axis) {
    return Vector4{place.AxisX.*axis, place.AxisY.*axis, place.AxisZ.*axis, place.Origin.*axis};
  };
  return {{row(&Vector3::X), row(&Vector3::Y), row(&Vector3::Z)}, item.Extra};
}

std::span<const GlBatch> GlBatches::Upload(std::span<const DrawItem> items) {
  places_.clear();
  batches_.clear();
  for (const DrawItem& item : items) {
    if (batches_.empty() || !AreAlike(*batches_.back().First, item)) {
      batches_.push_back({&item, 0, places_.size() * sizeof(GlPlace)});
    }
    batches_.back().Count++;
    places_.push_back(Describe(item));
  }
  glBindBuffer(GL_ARRAY_BUFFER, buffer_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(places_.size() * sizeof(GlPlace)),
               places_.data(), GL_STREAM_DRAW);
  return batches_;
}

}  // namespace Pellix::inline Platform
