#pragma once

#include "core/vantor.h"

namespace Vantor {

class IBackgroundDownloader;

/// Lists all content that can be fetched ahead of need.
struct DownloadQueueGenerator {
  /// What players see at home is queued; what only battles need is gated. Registers the scripts and
  /// behaviour trees with the asset manager.
  static void Populate(IBackgroundDownloader& downloader);
};

}  // namespace Vantor
