#pragma once

#include <algorithm>
#include <variant>
#include <vector>

#include "platform/rendering/texture.h"

namespace Pellix::inline Platform {

/// Values of shader properties, by id.
class PropertyValues {
 public:
  /// Null if the property is not set, or set to another type.
  template <class T>
  const T* Find(int id) const {
    const auto entry = std::ranges::find(entries_, id, &Entry::Id);
    return entry == entries_.end() ? nullptr : std::get_if<T>(&entry->Value);
  }
  template <class T>
  void Set(int id, const T& value) {
    const auto entry = std::ranges::find(entries_, id, &Entry::Id);
    if (entry == entries_.end()) {
      entries_.push_back({id, value});
    } else {
      entry->Value = value;
    }
  }
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    int Id;
    std::variant<float, Color, Ref<Texture>> Value;
  };
  std::vector<Entry> entries_;  // So few that a search beats a map.
};

}  // namespace Pellix::inline Platform
