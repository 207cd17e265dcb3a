#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "backend/json/record.h"
#include "shared_support/linked_hash_map.h"

namespace Vantor::TarvoShared {

// Types of record fields. The backend distinguishes null from empty.

using Corvane::Tarvo::OptionalText;
using TextList = std::vector<OptionalText>;
inline bool Contains(const TextList& list, std::string_view text) {
  return std::find(list.begin(), list.end(), text) != list.end();
}
template <class T>
using TextMap = Portway::LinkedHashMap<std::string, T>;

// Records are shared: screens go on showing them after the backend has sent a new account.

template <class T>
using RecordList = std::vector<std::shared_ptr<T>>;
template <class T>
using RecordMap = TextMap<std::shared_ptr<T>>;

// These return an empty view if the text or list is missing.

inline std::string_view View(const OptionalText& text) {
  return text ? std::string_view(*text) : std::string_view();
}
template <class T>
std::span<const T> View(const std::optional<std::vector<T>>& list) {
  return list ? std::span<const T>(*list) : std::span<const T>();
}

}  // namespace Vantor::TarvoShared
