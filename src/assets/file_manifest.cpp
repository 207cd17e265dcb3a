/*
 * Limits the size of a manifest before any parsing, then picks the parser by the first byte: an
 * opening brace means JSON, anything else, even an empty file, the binary form.
 */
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

}  // namespace Pellix
