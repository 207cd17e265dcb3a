#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/text_map.h"

namespace Pellix {

/// The dependencies between bundles, by exact file name. They may form cycles.
class BundleDependencyMap {
 public:
  void Set(const std::string& bundle, std::vector<std::string> dependencies) {
    dependencies_.insert_or_assign(bundle, std::move(dependencies));
  }
  void Clear() { dependencies_.clear(); }

  /// Only the direct dependencies.
  std::span<const std::string> GetDependencies(std::string_view bundle) const;
  /// Includes indirect dependencies, the nearest first; each once, and never the bundle itself.
  std::vector<std::string> GetAllDependencies(std::string_view bundle) const;

 private:
  TextMap<std::vector<std::string>> dependencies_;
};

}  // namespace Pellix
