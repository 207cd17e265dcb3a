#pragma once

#include "core/vantor.h"

namespace Vantor {

class IBackgroundDownloader;

/// Lists all content that can be fetched ahead of need.
struct DownloadQueueGenerator {
  /// Queues what the menus show, and gates what only battles need. Registers the scripts and
  /// behaviour trees with the asset manager.
  static void Populate(IBackgroundDownloader& downloader);
};

}  // namespace Vantor
