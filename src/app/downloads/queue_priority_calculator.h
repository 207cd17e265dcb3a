#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "app/downloads/download_lookup.h"
#include "player_meta/home_link.h"

namespace Vantor {

/// Decides what is downloaded first, by the player's progress and the screen that he is on. Each
/// pass adds to what earlier ones have found, and lets in what was held back and is now near.
/// Until a newcomer has been shown everything, what lies before him is urgent.
class QueuePriorityCalculator {
 public:
  /// `queue`: lent, and full before the first pass.
  explicit QueuePriorityCalculator(DownloadPriorityQueue* queue);

  /// The player's own come first, then what his next crates hold, then all others.
  void PrioritizeCharacters();
  /// Those that the player can unlock next come after those that he can play.
  void PrioritizeMissions();
  /// The player is looking at its page.
  void PrioritizeImminentMission(std::string_view mission_uid);
  /// Of today's arena. `is_imminent`: the player is on his way there.
  void PrioritizeDailyMap(bool is_imminent);
  void PrioritizeFeaturedCharacter();
  void PrioritizeAudio();
  /// Except for newcomers.
  void ClearUrgency();

  /// The highest goes first: what is urgent, then what is near `screen`, then what is likely.
  static int32_t CalculatePriority(const AssetQueueInfo& info, ScreenTypes screen);

 private:
  using Items = DownloadLookup::Items;

  void PrioritizeSquads();
  void SetUrgency(bool is_urgent);

  DownloadPriorityQueue* queue_;
  DownloadLookup lookup_{queue_};
  /// Of the first crates that newcomers open; the first crate's are the highest.
  std::map<std::string, int32_t, std::less<>> crate_characters_;
};

}  // namespace Vantor
