/*
 * Finds the bundles that a bundle needs, directly or through others, by a breadth-first walk over
 * the stored lists.
 */
#include "assets/bundle_dependency_map.h"

#include <unordered_set>

namespace Pellix {

std::span<const std::string> BundleDependencyMap::GetDependencies(std::string_view bundle) const {
  const auto found = dependencies_.find(bundle);
  return found == dependencies_.end() ? std::span<const std::string>() : found->second;
}

std::vector<std::string> BundleDependencyMap::GetAllDependencies(std::string_view bundle) const {
  std::vector<std::string_view> names = {bundle};
  std::unordered_set<std::string_view> seen = {bundle};
  // `names` is both queue and result and grows during the loop, hence the index instead of an
  // iterator. `seen` ends cycles.
  for (size_t i = 0; i < names.size(); i++) {
    for (const std::string& needed : GetDependencies(names[i])) {
      if (seen.insert(needed).second) names.push_back(needed);
    }
  }
  // The first name is the bundle itself.
  return {names.begin() + 1, names.end()};
}

}  // namespace Pellix
