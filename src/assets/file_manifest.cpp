#include "assets/file_manifest.h"

#include "assets/remote_file_manifest.h"
#include "assets/remote_file_manifest_binary.h"
#include "core/logging/debug.h"

namespace Pellix {

std::unique_ptr<IFileManifest> IFileManifest::Parse(ByteView bytes) {
  if (bytes.size() > MAX_BYTES) {
    Debug::LogErrorFormat("No manifest has {0} bytes", bytes.size());
    return nullptr;
  }
  if (AsText(bytes).starts_with('{')) return RemoteFileManifest::Parse(AsText(bytes));
  return RemoteFileManifestBinary::Parse(bytes);
}

bool IFileManifest::LeadsOutside(std::string_view path) {
  return path.starts_with('/') || path == ".." || path.starts_with("../") ||
         path.ends_with("/..") || path.find("/../") != std::string_view::npos;
}

}  // namespace Pellix
