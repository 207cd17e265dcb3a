#pragma once

#include <span>
#include <vector>

#include "platform/rendering/draw_list.h"
#include "platform/rendering/gl/gl_object.h"

namespace Pellix::inline Platform {

/// Items that one call can draw: they differ only in what stands in the buffer of instances.
struct GlBatch {
  const DrawItem* First;  // Lent by the draw list.
  int Count;
  GLintptr Offset;
};

/// Puts neighbours of a draw list together and hands over where they stand, all in one buffer.
class GlBatches {
 public:
  GlBatches();

  /// Valid until the next call.
  std::span<const GlBatch> Upload(std::span<const DrawItem> items);
  /// Makes the batch's places those that shaders read.
  void Bind(const GlBatch& batch) const;

 private:
  /// As `common.glsl` has it: a matrix by rows, and what the item gave besides.
  struct Instance {
    Vector4 Rows[3];
    Vector4 Extra;
  };
  /// The length of the array in `common.glsl`.
  static constexpr size_t MAX_COUNT = 256;

  static Instance Describe(const DrawItem& item);

  size_t alignment_ = 1;  // In instances.
  GlBuffer buffer_;
  std::vector<Instance> instances_;
  std::vector<GlBatch> batches_;
};

}  // namespace Pellix::inline Platform
