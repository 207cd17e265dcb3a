#include <cstdlib>

#include "assets/file_manifest.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"

/// Reads a manifest from the server, and looks up paths that occur in the seeds. No path may lead
/// out of the server's folder.
void Pellix::Fuzz(ByteView input) {
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  const auto manifest = IFileManifest::Parse(input);
  if (!manifest) return;
  for (const char* path : {"", "b", "maps/a", "maps/bc", "patches/assetbundles/android/base"}) {
    manifest->Find(path);
  }
  for (const char* path : {"..", "../a", "maps/../a", "maps/.."}) {
    if (manifest->Find(path)) std::abort();
  }
}
