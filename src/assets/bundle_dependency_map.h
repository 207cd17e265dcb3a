#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/text_map.h"

namespace Pellix {

/// Which bundles need which others, by their exact file names. They may do so in a circle.
class BundleDependencyMap {
 public:
  void Set(const std::string& bundle, std::vector<std::string> dependencies) {
    dependencies_.insert_or_assign(bundle, std::move(dependencies));
  }
  void Clear() { dependencies_.clear(); }

  /// The direct ones.
  std::span<const std::string> GetDependencies(std::string_view bundle) const;
  /// Includes indirect ones, the nearest first; each once, and never the bundle itself.
  std::vector<std::string> GetAllDependencies(std::string_view bundle) const;

 private:
  TextMap<std::vector<std::string>> dependencies_;
};

}  // namespace Pellix
