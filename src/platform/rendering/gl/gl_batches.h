#pragma once

#include <span>
#include <vector>

#include "platform/rendering/draw_list.h"
#include "platform/rendering/gl/gl_mesh.h"

namespace Pellix::inline Platform {

/// Successive items with the same sub-mesh, material and lighting, drawn by one call.
struct GlBatch {
  const DrawItem* First;  // Points into the draw list.
  int Count;
  size_t Offset;  // Of the batch's first `GlPlace` in the buffer, in bytes.
};

/// Groups the items of a draw list into batches, and uploads all their transforms at once.
class GlBatches {
 public:
  /// Valid until the next call.
  std::span<const GlBatch> Upload(std::span<const DrawItem> items);
  GLuint GetPlaces() const { return buffer_; }

 private:
  /// Adds the item's bones. Returns the index of the first one; -1 if there are none.
  int AddBones(const DrawItem& item);
  void UploadBones();

  GlBuffer buffer_;
  std::vector<GlPlace> places_;
  std::vector<GlBatch> batches_;
  GlTexture bone_texture_;
  std::vector<Vector4> bone_rows_;
  const Affine* last_bones_ = nullptr;
  int last_first_bone_ = 0;
};

}  // namespace Pellix::inline Platform
