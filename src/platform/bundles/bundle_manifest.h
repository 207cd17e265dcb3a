#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Pellix::inline Platform {

class BundleFile;

/// Which bundles of a folder need which others, so that all can be fetched at once. It travels as a
/// text with a line for each bundle: its file name, then those that it needs, with tabs between.
class BundleManifest {
 public:
  struct Line {
    std::string Bundle;
    std::vector<std::string> Dependencies;  // The direct ones; they may run in a circle.
  };

  /// None if a name is no plain file name, and so could lead out of the folder.
  static std::optional<BundleManifest> Parse(std::string_view text);

  /// With the dependencies that the file lists.
  void Add(std::string_view name, const BundleFile& file);
  std::string Write() const;

  const std::vector<Line>& GetBundles() const { return lines_; }

 private:
  std::vector<Line> lines_;
};

}  // namespace Pellix::inline Platform
