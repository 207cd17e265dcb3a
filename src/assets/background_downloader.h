#pragma once

#include <string_view>

#include "assets/asset_queue_info.h"
#include "core/vantor.h"

namespace Vantor {

/// Fetches content before the game asks for it.
class IBackgroundDownloader {
 public:
  virtual ~IBackgroundDownloader() = default;

  /// Off by default. Disabling it clears the queue.
  virtual void SetEnabled(bool is_enabled) = 0;
  /// 5 by default.
  virtual void SetMaxConcurrentDownloads(int count) = 0;
  virtual int GetNumActiveItems() const = 0;
  virtual int GetNumQueuedItems() const = 0;

  /// Refills the queue. `resume`: also ends a pause.
  virtual void Run(bool resume) = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  /// Queues the asset and all its dependencies.
  virtual void QueueItem(std::string_view asset_name, ContentType type) = 0;
  /// Holds the asset and its dependencies back until the player may need them soon.
  virtual void GateItem(std::string_view asset_name, ContentType type) = 0;
  virtual bool IsGated(std::string_view url) const = 0;
};

}  // namespace Vantor
