#include "app/downloads/background_content_download_manager.h"

#include <algorithm>

#include "app/downloads/download_queue_generator.h"
#include "assets/asset_cache_manager.h"
#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/web/web_manager.h"
#include "match/running_battle.h"
#include "platform/bundles/bundle_cache.h"
#include "teams/character_utils.h"

namespace Vantor {

BackgroundContentDownloadManager::BackgroundContentDownloadManager(WebManager& foreground)
    : foreground_web_manager_(foreground), background_web_manager_(&Service::GetRoutineFactory()) {
  foreground_web_manager_.SetWebCachingManager(&background_web_manager_);
  foreground_web_manager_.SetOnFetchRequested(
      [this](WebAssetLocation location, const std::string& url, int version) {
        OnFetchRequestReceived(location, url, version);
      });
}

BackgroundContentDownloadManager::~BackgroundContentDownloadManager() {
  foreground_web_manager_.SetOnFetchRequested({});
  foreground_web_manager_.SetWebCachingManager(nullptr);
}

void BackgroundContentDownloadManager::SetEnabled(bool is_enabled) {
  if (is_enabled == is_enabled_) return;
  is_enabled_ = is_enabled;
  if (is_enabled) return Resume();
  events_.Clear();
  frames_.Stop();
  queue_.ClearAll();
}

void BackgroundContentDownloadManager::Run(bool resume) {
  if (!is_enabled_) return;
  frames_.Stop();
  queue_.ClearAll();
  DownloadQueueGenerator::Populate(*this);
  calculator_.emplace(&queue_);
  calculator_->PrioritizeCharacters();
  calculator_->PrioritizeMissions();
  calculator_->PrioritizeDailyMap(/*is_imminent=*/false);
  calculator_->PrioritizeFeaturedCharacter();
  calculator_->PrioritizeAudio();
  UpdateAndSort();
  if (events_.IsEmpty()) ObserveEvents();
  if (resume) Resume();
}

void BackgroundContentDownloadManager::Pause() {
  is_paused_ = true;
  queue_.MoveAllActiveItemsToQueue();
  frames_.Stop();
}

void BackgroundContentDownloadManager::Resume() {
  is_paused_ = false;
  StartTicking();
}

void BackgroundContentDownloadManager::ObserveEvents() {
  const auto on = [this](EventId id, void (QueuePriorityCalculator::*prioritize)()) {
    events_.OnClient(id, [this, prioritize] {
      ((*calculator_).*prioritize)();
      UpdateAndSort();
    });
  };
  on(EventId::WipeOutComplete, &QueuePriorityCalculator::PrioritizeMissions);
  on(EventId::MissionsUnlocked, &QueuePriorityCalculator::PrioritizeMissions);
  on(EventId::ArenaDataRefreshed, &QueuePriorityCalculator::PrioritizeFeaturedCharacter);
  const auto on_daily_map = [this](EventId id, bool is_imminent) {
    events_.OnClient(id, [this, is_imminent] {
      calculator_->PrioritizeDailyMap(is_imminent);
      UpdateAndSort();
    });
  };
  on_daily_map(EventId::ArenaButtonClicked, true);
  on_daily_map(EventId::DailyMapRefreshed, false);
  events_.OnClient(EventId::MissionDifficultySelected, [this](const Boxed<std::string>& mission) {
    calculator_->PrioritizeImminentMission(mission.Value);
    UpdateAndSort();
  });
  events_.OnClient(EventId::UIScreenOpened,
                   [this](const Boxed<ScreenTypes>& screen) { OnScreenOpened(screen.Value); });
  events_.OnClient(EventId::CharacterDetailsButtonClicked, [this](const Boxed<std::string>& uid) {
    current_character_uid_ = uid.Value;
    UpdateUICharactersByProximity(current_character_uid_, /*is_urgent=*/true);
    UpdateAndSort();
  });
  events_.OnClient(
      EventId::CharacterDetailsListUpdated, [this](const Boxed<std::vector<std::string>>& uids) {
        character_uids_ = uids.Value;
        UpdateUICharactersByProximity(current_character_uid_,
                                      current_screen_ == ScreenTypes::CharacterCollection ||
                                          current_screen_ == ScreenTypes::CharacterDetails);
        UpdateAndSort();
      });

  events_.OnClient(EventId::GameStateChanged, [this] {
    if (CanRunDuringCurrentState()) return StartTicking();
    queue_.MoveAllActiveItemsToQueue();
    frames_.Stop();
  });
  events_.OnClient(EventId::GameReloadStarted, [this] { SetEnabled(false); });
}

// The queue

void BackgroundContentDownloadManager::AddItem(std::string_view asset_name, ContentType type,
                                               const Item& owner, bool is_gated) {
  if (!is_enabled_ || asset_name.empty()) return;
  const Item item =
      is_gated ? queue_.Gate(asset_name, type, owner) : queue_.Enqueue(asset_name, type, owner);
  if (!item) return;
  const AssetManager& assets = Service::GetAssets();
  if (const auto entry = assets.GetManifestEntry(asset_name)) {
    // All assets of a bundle are one download.
    item->Entry = entry->IsInBundle() ? assets.GetManifestEntry(entry->FileName) : entry;
    ContentManager::FileInfo file = assets.GetFileInfo(*entry);
    item->Url = std::move(file.Url);
    item->Version = file.Version;
    item->Bytes = file.Size;
    item->Crc = file.Crc;
  }
  if (is_gated) queue_.AddGatedUrl(item->Url);
  if (owner) return;  // The owner's call adds all dependencies.
  for (const std::string& bundle :
       assets.GetAllDependencyBundleNames(item->Entry ? item->Entry->FileName : item->AssetName)) {
    AddItem(bundle, type, item, is_gated);
  }
}

void BackgroundContentDownloadManager::UpdateAndSort() {
  queue_.UpdatePriorities([this](const AssetQueueInfo& item) {
    return QueuePriorityCalculator::CalculatePriority(item, current_screen_);
  });
  queue_.SortByPriorities();
  UpdateTicking();
}

void BackgroundContentDownloadManager::OnScreenOpened(ScreenTypes screen) {
  using enum ScreenTypes;
  current_screen_ = screen;
  // For these screens, other events tell what the player is looking at.
  if (screen == MissionDetails || screen == Arena || screen == CharacterCollection ||
      screen == CharacterDetails) {
    return;
  }
  calculator_->ClearUrgency();
  UpdateAndSort();
}

void BackgroundContentDownloadManager::UpdateUICharactersByProximity(
    const std::string& character_uid, bool is_urgent) {
  const auto current = std::ranges::find(character_uids_, character_uid);
  if (queue_.GetQueuedItems().empty() || current == character_uids_.end()) return;
  const size_t count = character_uids_.size();
  const auto place = static_cast<size_t>(current - character_uids_.begin());
  for (const Item& item : queue_.GetQueuedItems()) {
    if (item->Type == ContentType::UiCharacter || item->Type == ContentType::LevelCharacter) {
      QueueInfoUtils::AdjustInteractionLikelihood({&item, 1}, -1);
    }
  }
  if (is_urgent) calculator_->ClearUrgency();
  int32_t delta = 1;
  for (const size_t neighbour : {(place + count - 1) % count, (place + 1) % count}) {
    const std::string& uid = character_uids_[neighbour];
    AdjustCharAssetPriority(CharacterLookupUtils::GetMainAsset(uid), delta, is_urgent);
    AdjustCharAssetPriority(CharacterUtils::GetAnimationNameForUI(uid), delta, is_urgent);
    delta++;
  }
}

void BackgroundContentDownloadManager::AdjustCharAssetPriority(std::string_view asset_name,
                                                               int32_t delta, bool is_urgent) {
  for (const ContentType type : {ContentType::MainCharacter, ContentType::UiCharacter}) {
    const auto items = queue_.GetAll(asset_name, type);
    if (is_urgent) QueueInfoUtils::SetUrgent(items, true);
    QueueInfoUtils::AdjustInteractionLikelihood(items, delta);
  }
}

// The downloads

bool BackgroundContentDownloadManager::CanRunDuringCurrentState() {
  const RunningBattle* battle = RunningBattle::GetCurrent();
  return !battle || battle->GetGameMode() != VantorGameMode::ArenaPvP;
}

void BackgroundContentDownloadManager::StartTicking() {
  if (is_enabled_ && !is_paused_ && CanRunDuringCurrentState()) {
    frames_.Start([this](float) { OnFrame(); });
  }
}

void BackgroundContentDownloadManager::UpdateTicking() {
  const bool has_work = is_enabled_ && GetNumQueuedItems() > 0 && !IsAtMaxLoadingCapacity();
  has_work ? StartTicking() : frames_.Stop();
}

void BackgroundContentDownloadManager::OnFrame() {
  if (foreground_web_manager_.GetActiveRequestsCount() == 0) {
    for (int i = 0; i < MAX_ITEMS_PER_FRAME && !IsAtMaxLoadingCapacity(); i++) {
      const Item item = queue_.Dequeue();
      if (!item) break;
      Handle(item);
    }
  }
  UpdateTicking();
}

void BackgroundContentDownloadManager::Handle(const Item& item) {
  switch (GetReasonToSkipAssetLoad(*item)) {
    case LoadSkipReason::None:
      return LoadItem(item);
    case LoadSkipReason::ForegroundLoading:
    case LoadSkipReason::AlreadyCached:
      return queue_.RemoveAllQueuedOccurrences(item->Entry.get());
    case LoadSkipReason::InvalidItem:
      return Debug::LogWarningFormat(
          "Invalid download item {0} [{1}]. Asset may be referenced in CMS and may no longer "
          "exist, or it may not be registered in the manifest.",
          item->AssetName, item->Type);
    case LoadSkipReason::LocationNotSupported:
    case LoadSkipReason::LoadInProgress:
      return;
  }
}

BackgroundContentDownloadManager::LoadSkipReason
BackgroundContentDownloadManager::GetReasonToSkipAssetLoad(const AssetQueueInfo& item) const {
  using enum LoadSkipReason;
  if (item.Url.empty() || !item.Entry) return InvalidItem;
  if (item.Entry->AssetLocation != WebAssetLocation::WebServer) return LocationNotSupported;
  if (foreground_web_manager_.IsFetching(item.Url)) return ForegroundLoading;
  if (queue_.ContainsActive(item.Entry.get())) return LoadInProgress;
  return AssetCacheManager::IsVersionCached(item.Url, item.Version, item.Entry->AssetLocation)
             ? AlreadyCached
             : None;
}

void BackgroundContentDownloadManager::LoadItem(const Item& item) {
  // Otherwise the download would evict bundles that are needed sooner.
  if (!BundleCache::HasRoomFor(item->Bytes)) return;
  // Added before the fetch, which may end at once.
  queue_.ActiveItems.push_back(item);
  background_web_manager_.Fetch({.Url = item->Url,
                                 .Type = WebAssetType::Bundle,
                                 .Location = item->Entry->AssetLocation,
                                 .Version = item->Version,
                                 .Crc = item->Crc,
                                 .Patience = Patience::UntilAnswered,
                                 .OnFetch = [this, item](const WebAsset&, const std::string& error,
                                                         bool) { OnFetch(item, error); }});
}

void BackgroundContentDownloadManager::OnFetch(const Item& item, const std::string& error) {
  if (!is_enabled_) return;
  std::erase(queue_.ActiveItems, item);
  if (!error.empty()) {
    Debug::LogWarningFormat("Asset bundle failed to cache: {0}\n{1}", item->AssetName, error);
  } else {
    queue_.RemoveAllQueuedOccurrences(item->Entry.get());
    // Not `IsVersionCached`, which is also false if the server has replaced the bundle.
    if (!BundleCache::IsWritable()) {
      Debug::LogWarningFormat(
          "The cache has not kept {0}, so no more bundles are downloaded ahead of need",
          item->AssetName);
      return Pause();
    }
  }
  UpdateTicking();
}

void BackgroundContentDownloadManager::OnFetchRequestReceived(WebAssetLocation location,
                                                              const std::string& url, int version) {
  using enum WebAssetStatus;
  if (location != WebAssetLocation::WebServer ||
      AssetCacheManager::IsVersionCached(url, version, location)) {
    return;
  }
  cache_miss_.AssetName = WebUtils::WithoutQuery(url);
  cache_miss_.Status = foreground_web_manager_.IsFetching(url)   ? ForegroundFetching
                       : background_web_manager_.IsFetching(url) ? BackgroundFetching
                       : queue_.IsQueued(url)                    ? BackgroundQueued
                       : queue_.IsGated(url)                     ? BackgroundGated
                                                                 : NotDownloaded;
  SendClientEvent(EventId::AssetLoadNotCached, cache_miss_);
}

}  // namespace Vantor
