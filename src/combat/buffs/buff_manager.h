#pragma once

#include <cstdint>
#include <map>
#include <string_view>

namespace Vantor {

/// Network messages identify a kind of buff by the index of its row in the content. This class maps
/// an index back to the row's uid.
class BuffManager {
 public:
  /// The content must be loaded. If two rows have the same index, the first one is used and an
  /// error is logged.
  BuffManager();

  /// Empty if no row has this index. The string is valid as long as the content is loaded.
  std::string_view GetBuffUid(uint32_t index) const;

 private:
  std::map<uint32_t, std::string_view> uids_by_index_;
};

}  // namespace Vantor
