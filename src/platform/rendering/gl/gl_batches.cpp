#include "platform/rendering/gl/gl_batches.h"

#include "platform/rendering/gl/gl_program.h"

namespace Pellix::inline Platform {

static bool AreAlike(const DrawItem& a, const DrawItem& b) {
  return a.Geometry == b.Geometry && a.SubMesh == b.SubMesh && a.Surface == b.Surface &&
         a.Lightmap == b.Lightmap && a.ReceivesShadows == b.ReceivesShadows;
}

GlBatches::GlBatches() {
  GLint alignment = 0;
  glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &alignment);
  const auto bytes = static_cast<size_t>(alignment);
  alignment_ = (bytes + sizeof(Instance) - 1) / sizeof(Instance);
}

GlBatches::Instance GlBatches::Describe(const DrawItem& item) {
  const Affine& place = *item.Place;
  const auto row = [&](float Vector3::*axis) {
    return Vector4{place.AxisX.*axis, place.AxisY.*axis, place.AxisZ.*axis, place.Origin.*axis};
  };
  return {{row(&Vector3::X), row(&Vector3::Y), row(&Vector3::Z)}, item.Extra};
}

std::span<const GlBatch> GlBatches::Upload(std::span<const DrawItem> items) {
  instances_.clear();
  batches_.clear();
  for (const DrawItem& item : items) {
    const bool goes_on = !batches_.empty() && batches_.back().Count < int{MAX_COUNT} &&
                         AreAlike(*batches_.back().First, item);
    if (!goes_on) {
      instances_.resize((instances_.size() + alignment_ - 1) / alignment_ * alignment_);
      const auto offset = static_cast<GLintptr>(instances_.size() * sizeof(Instance));
      batches_.push_back({&item, 0, offset});
    }
    batches_.back().Count++;
    instances_.push_back(Describe(item));
  }
  // Shaders may look at a whole array from the start of the last batch on.
  instances_.resize(instances_.size() + MAX_COUNT);
  glBindBuffer(GL_UNIFORM_BUFFER, buffer_);
  glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(instances_.size() * sizeof(Instance)),
               instances_.data(), GL_STREAM_DRAW);
  return batches_;
}

void GlBatches::Bind(const GlBatch& batch) const {
  glBindBufferRange(GL_UNIFORM_BUFFER, GlBinding::Instances, buffer_, batch.Offset,
                    MAX_COUNT * sizeof(Instance));
}

}  // namespace Pellix::inline Platform
