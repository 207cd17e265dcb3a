#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Pellix::inline Collections {

struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

/// An unordered map that finds keys by `string_view`, without copying it.
template <class T>
using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

}  // namespace Pellix::inline Collections
