#pragma once

#include <string>
#include <vector>

#include "platform/bytes.h"

namespace Vantor {

struct SheetFile {
  std::string Kind;  // The folder of the content server.
  std::string Name;
  Pellix::Bytes Content;
  bool IsEmbedded = false;  // The program ships with a copy.
};

/// Writes to "content" in the folder `output` what the content server serves: a bundle for each
/// file, their manifest, and its version. A file whose content has changed gets the next version,
/// as does then the manifest. What the program ships with goes to `output` itself, with a manifest
/// in "resources".
void PackContent(const std::vector<SheetFile>& files, const std::string& output);

}  // namespace Vantor
