#pragma once

#include <string>
#include <vector>

#include "platform/bytes.h"

namespace Vantor {

struct SheetFile {
  std::string Kind;  // The folder of the content server.
  std::string Name;
  Pellix::Bytes Content;
};

/// A whole bundle, for the content server or to ship with the program.
struct BundleFile {
  bool IsShipped;
  std::string Path;
  Pellix::Bytes Content;
};

/// Writes what the program ships with to "resources" of the folder `output`, and to "content" what
/// the content server serves: a bundle for each file, these bundles, their manifest, and its
/// version. A file whose content has changed gets the next version, as does then the manifest.
void PackContent(const std::vector<SheetFile>& files, const std::vector<BundleFile>& bundles,
                 const std::string& output);

}  // namespace Vantor
