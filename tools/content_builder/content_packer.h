#pragma once

#include <string>
#include <vector>

#include "platform/system/bytes.h"

namespace Vantor {

struct SheetFile {
  /// A kind of files that are only written to "resources".
  static constexpr const char* RESOURCE = "resources";

  std::string Kind;  // The folder of the content server.
  std::string Name;
  Pellix::Bytes Content;
  bool IsEmbedded = false;  // The program ships with a copy.
};

/// A whole bundle, for the content server or to ship with the program.
struct BuiltBundle {
  bool IsShipped;
  std::string Path;
  Pellix::Bytes Content;
  std::string Source = {};  // Its folder of sources; empty for a mere list of bundles.
};

/// Writes to "content" in the folder `output` what the content server serves: a bundle for each
/// file, further bundles, their manifest in both forms, and its version. A file whose content has
/// changed gets another version, and so does the manifest then. What the program ships with goes to
/// `output` itself, with a manifest in "resources".
void PackContent(const std::vector<SheetFile>& files, const std::vector<BuiltBundle>& bundles,
                 const std::string& output);

}  // namespace Vantor
