#pragma once

#include <string>
#include <vector>

#include "platform/system/bytes.h"

namespace Vantor {

struct SheetFile {
  /// The `Kind` of files that are only written to "resources".
  static constexpr const char* RESOURCE = "resources";

  /// The folder on the content server. Files of the kinds `RESOURCE` and "embedded_strings" only
  /// ship with the program.
  std::string Kind;
  std::string Name;
  Pellix::Bytes Content;
  bool IsEmbedded = false;  // The program ships with a copy.
};

/// A bundle for the content server, or to ship with the program.
struct BuiltBundle {
  bool IsShipped;
  std::string Path;
  Pellix::Bytes Content;
  std::string Source = {};  // The folder it was built from; empty for a dependency manifest.
};

/// Writes the content server's files to `output`/content: the downloadable `files`, each as a
/// bundle, the unshipped `bundles`, a manifest as JSON and binary, and the manifest's version.
/// Changed content changes the versions of its file and of the manifest. Files that ship with the
/// program go to `output` itself and to its folder "resources".
void PackContent(const std::vector<SheetFile>& files, const std::vector<BuiltBundle>& bundles,
                 const std::string& output);

}  // namespace Vantor
