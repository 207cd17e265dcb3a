#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Pellix::inline Platform {

class BundleFile;

/// The dependencies between the bundles of a folder, known before any is downloaded. Written as a
/// line for each bundle: its file name and those of its dependencies, separated by tabs.
class BundleManifest {
 public:
  struct Line {
    std::string Bundle;
    std::vector<std::string> Dependencies;  // Direct ones only; may be circular.
  };

  /// Empty if a name isn't a plain file name: a path could lead out of the folder.
  static std::optional<BundleManifest> Parse(std::string_view text);

  /// Adds a bundle with the dependencies that its file lists.
  void Add(std::string_view name, const BundleFile& file);
  std::string Write() const;

  const std::vector<Line>& GetBundles() const { return lines_; }

 private:
  std::vector<Line> lines_;
};

}  // namespace Pellix::inline Platform
