#pragma once

#include "core/vantor.h"

namespace Vantor {

class IBackgroundDownloader;

/// Lists the content that can be fetched ahead of need.
struct DownloadQueueGenerator {
  /// Queues the main audio, the playable characters and what the menus show; gates the rest until
  /// it may be needed soon. Registers audio, scripts and behaviour trees with the asset manager.
  static void Populate(IBackgroundDownloader& downloader);
};

}  // namespace Vantor
