#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "analytics/cache_miss_event.h"
#include "app/downloads/queue_priority_calculator.h"
#include "assets/background_downloader.h"
#include "core/host/tickers.h"
#include "core/web/fetch_manager.h"
#include "game/event_observers.h"

namespace Pellix {
class WebManager;
}

namespace Vantor {

/// Downloads content into the cache before the player needs it, the most urgent first. Starts no
/// download while the game itself is loading, or during an arena match.
class BackgroundContentDownloadManager final : public IBackgroundDownloader {
 public:
  static constexpr int MAX_ITEMS_PER_FRAME = 5;
  static constexpr int DEFAULT_MAX_CONCURRENT_DOWNLOADS = 5;

  /// `foreground`: the game's web manager, which must outlive this. It waits for this manager's
  /// downloads instead of repeating them, and each of its own causes an `AssetLoadNotCached`.
  explicit BackgroundContentDownloadManager(WebManager& foreground);
  ~BackgroundContentDownloadManager() override;

  void SetEnabled(bool is_enabled) override;
  void SetMaxConcurrentDownloads(int count) override { max_concurrent_downloads_ = count; }
  int GetNumActiveItems() const override { return static_cast<int>(queue_.ActiveItems.size()); }
  int GetNumQueuedItems() const override {
    return static_cast<int>(queue_.GetQueuedItems().size());
  }
  int GetNumGatedItems() const { return static_cast<int>(queue_.GetGatedCount()); }

  void Run(bool resume) override;
  void Pause() override;
  void Resume() override;

  void QueueItem(std::string_view asset_name, ContentType type) override {
    AddItem(asset_name, type, nullptr, /*is_gated=*/false);
    UpdateTicking();
  }
  void GateItem(std::string_view asset_name, ContentType type) override {
    AddItem(asset_name, type, nullptr, /*is_gated=*/true);
  }
  bool IsGated(std::string_view url) const override { return queue_.IsGated(url); }

 private:
  using Item = DownloadPriorityQueue::Item;
  enum class LoadSkipReason {
    None,
    LocationNotSupported,
    LoadInProgress,
    ForegroundLoading,
    InvalidItem,
    AlreadyCached,
  };

  void ObserveEvents();
  void AddItem(std::string_view asset_name, ContentType type, const Item& owner, bool is_gated);
  void UpdateAndSort();

  static bool CanRunDuringCurrentState();
  bool IsAtMaxLoadingCapacity() const { return GetNumActiveItems() >= max_concurrent_downloads_; }
  /// Calls `OnFrame` only while there are downloads to start.
  void UpdateTicking();
  void StartTicking();
  void OnFrame();
  void Handle(const Item& item);
  LoadSkipReason GetReasonToSkipAssetLoad(const AssetQueueInfo& item) const;
  void LoadItem(const Item& item);
  void OnFetch(const Item& item, const std::string& error);

  void OnScreenOpened(ScreenTypes screen);
  /// Prefers the neighbours of `character_uid` in the list, which the player may look at next.
  void UpdateUICharactersByProximity(const std::string& character_uid, bool is_urgent);
  void AdjustCharAssetPriority(std::string_view asset_name, int32_t delta, bool is_urgent);

  void OnFetchRequestReceived(WebAssetLocation location, const std::string& url, int version);

  WebManager& foreground_web_manager_;
  DownloadPriorityQueue queue_;
  std::optional<QueuePriorityCalculator> calculator_;  // Created by the last `Run`.
  bool is_enabled_ = false;
  bool is_paused_ = false;
  int max_concurrent_downloads_ = DEFAULT_MAX_CONCURRENT_DOWNLOADS;

  ScreenTypes current_screen_ = ScreenTypes::MainMenu;
  std::vector<std::string> character_uids_;  // In the order in which the hero's page shows them.
  std::string current_character_uid_;
  BackgroundDownloadCacheMissEventCookie cache_miss_;

  WWWCachingManager background_web_manager_;
  TrueFrameTicker frames_;
  EventObservers events_;
};

}  // namespace Vantor
