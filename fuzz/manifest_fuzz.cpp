#include "assets/file_manifest.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"

/// A manifest from the server is read or refused.
void Pellix::Fuzz(ByteView input) {
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  FileManifest::Parse(input);
}
