/*
 * Turns a draw list into instanced batches. One walk over the items opens a new batch when an item
 * differs from the current batch's first, and appends one place per item, so a batch is an
 * unbroken run in the buffer. Only neighbours merge, so the order of the list decides how many
 * batches there are. The bones of all items go into one float texture, where each place refers to
 * its first bone by index.
 */
#include "platform/rendering/gl/gl_batches.h"

#include <array>

#include "platform/rendering/gl/gl_program.h"

namespace Pellix::inline Platform {

static bool AreAlike(const DrawItem& a, const DrawItem& b) {
  return a.Geometry == b.Geometry && a.SubMesh == b.SubMesh && a.Surface == b.Surface &&
         a.Lightmap == b.Lightmap && a.ReceivesShadows == b.ReceivesShadows;
}

static std::array<Vector4, 3> GetRows(const Affine& place) {
  const auto row = [&](float Vector3::*axis) {
    return Vector4{place.AxisX.*axis, place.AxisY.*axis, place.AxisZ.*axis, place.Origin.*axis};
  };
  return {row(&Vector3::X), row(&Vector3::Y), row(&Vector3::Z)};
}

int GlBatches::AddBones(const DrawItem& item) {
  if (item.Bones.empty()) return -1;
  // Successive items may be sub-meshes of one mesh, which share its bones.
  if (item.Bones.data() == last_bones_) return last_first_bone_;
  last_bones_ = item.Bones.data();
  // A bone takes three entries: with 6 already stored, the next bone has index 2.
  last_first_bone_ = static_cast<int>(bone_rows_.size() / 3);
  for (const Affine& bone : item.Bones) {
    const std::array<Vector4, 3> rows = GetRows(bone);
    bone_rows_.insert(bone_rows_.end(), rows.begin(), rows.end());
  }
  return last_first_bone_;
}

void GlBatches::UploadBones() {
  if (bone_rows_.empty()) return;
  constexpr size_t kWidth = 256 * 3;  // As `common.glsl` has it: 256 bones a row.
  // Rounded up, as the texture needs whole rows: 800 entries give 2 rows and are padded to 1536.
  const size_t height = (bone_rows_.size() + kWidth - 1) / kWidth;
  bone_rows_.resize(height * kWidth);
  glActiveTexture(GL_TEXTURE0 + GlBinding::Bones);
  glBindTexture(GL_TEXTURE_2D, bone_texture_);
  // The default filter would need mipmaps, which this texture lacks, and blended entries would be
  // no valid bones.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kWidth, static_cast<GLsizei>(height), 0, GL_RGBA,
               GL_FLOAT, bone_rows_.data());
}

std::span<const GlBatch> GlBatches::Upload(std::span<const DrawItem> items) {
  places_.clear();
  batches_.clear();
  bone_rows_.clear();
  // The remembered index refers to rows that have just been cleared.
  last_bones_ = nullptr;
  for (const DrawItem& item : items) {
    if (batches_.empty() || !AreAlike(*batches_.back().First, item)) {
      batches_.push_back({&item, 0, places_.size() * sizeof(GlPlace)});
    }
    batches_.back().Count++;
    const std::array<Vector4, 3> rows = GetRows(*item.Place);
    places_.push_back(
        {{rows[0], rows[1], rows[2]}, item.Extra, static_cast<float>(AddBones(item))});
  }
  UploadBones();
  glBindBuffer(GL_ARRAY_BUFFER, buffer_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(places_.size() * sizeof(GlPlace)),
               places_.data(), GL_STREAM_DRAW);
  return batches_;
}

}  // namespace Pellix::inline Platform
