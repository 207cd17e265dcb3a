#pragma once

#include <cstdint>

namespace Vantor {

class NodeLink;
class NodePoint;

/// Points and links as they travel between peers: by index. Null, and what the current map does not
/// have, stand beyond the last one.
class NodeUtils {
 public:
  static constexpr uint32_t NO_MAP = 0xFFFFFFFF;

  static uint32_t GetIndexFor(const NodePoint* point);
  static uint32_t GetIndexFor(const NodeLink* link);
  static NodePoint* GetCorrespondingNodeInfo(uint32_t index);
  static NodeLink* GetCorrespondingLinkInfo(uint32_t index);
};

}  // namespace Vantor
