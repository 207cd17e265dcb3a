#pragma once

#include <cstdint>
#include <map>
#include <string_view>

namespace Vantor {

/// Buffs are sent to peers as the index of their row in its file. This maps it back.
class BuffManager {
 public:
  /// The content must be loaded. Of two rows with one index the first counts, which is an error in
  /// the log.
  BuffManager();

  /// The uid lives as long as the content; empty if no row has that place.
  std::string_view GetBuffUid(uint32_t index) const;

 private:
  std::map<uint32_t, std::string_view> network_hash_ids_;
};

}  // namespace Vantor
