#pragma once

#include <cstdint>

namespace Vantor {

class NodeLink;
class NodePoint;

/// Converts points and links to the indices by which peers refer to them, and back. Null has the
/// index after the last one; indices that the current map doesn't have become null.
class NodeUtils {
 public:
  static constexpr uint32_t NO_MAP = 0xFFFFFFFF;

  static uint32_t GetIndexFor(const NodePoint* point);
  static uint32_t GetIndexFor(const NodeLink* link);
  static NodePoint* GetCorrespondingNodeInfo(uint32_t index);
  static NodeLink* GetCorrespondingLinkInfo(uint32_t index);
};

}  // namespace Vantor
