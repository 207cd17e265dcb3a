#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "app/downloads/download_lookup.h"
#include "player_meta/home_link.h"

namespace Vantor {

/// Decides what is downloaded first, by the player's progress and current screen. Also queues gated
/// downloads that are needed soon. During the first tutorials, the heroes and missions that the
/// player has or gets next are urgent.
class QueuePriorityCalculator {
 public:
  /// `queue` must outlive this, and be complete before the first call of another function.
  explicit QueuePriorityCalculator(DownloadPriorityQueue* queue);

  /// The player's own characters come first, then those of the first crates, then all others.
  void PrioritizeCharacters();
  /// Puts the furthest unlocked mission first. The next mission comes before the rest of its story.
  void PrioritizeMissions();
  /// Call it when the player looks at the mission's page.
  void PrioritizeImminentMission(std::string_view mission_uid);
  /// The map of today's arena. `is_imminent`: the player is about to enter it.
  void PrioritizeDailyMap(bool is_imminent);
  void PrioritizeFeaturedCharacter();
  void PrioritizeAudio();
  /// Changes nothing during the first tutorials.
  void ClearUrgency();

  /// The highest is loaded first: urgent downloads, then those that `screen` may need soon, then
  /// the likeliest.
  static int32_t CalculatePriority(const AssetQueueInfo& info, ScreenTypes screen);

 private:
  using Items = DownloadLookup::Items;

  void PrioritizeSquads();
  void SetUrgency(bool is_urgent);

  DownloadPriorityQueue* queue_;
  DownloadLookup lookup_{queue_};
  /// Characters of a newcomer's first crates, and their likelihood: highest for the first crate.
  std::map<std::string, int32_t, std::less<>> crate_characters_;
};

}  // namespace Vantor
