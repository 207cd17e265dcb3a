#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "content/schema/mission_words.h"
#include "shared_support/linked_hash_map.h"

namespace Vantor::TarvoShared {

struct Campaign;

/// A story as the screens of the campaign show it. It is not part of the account.
struct AdventureModel {
  /// The uids of one mission's variants.
  using Variants = std::map<MissionDifficulty, std::string>;

  /// The story must be unlocked, so that `Missions` exists.
  void AddMission(std::string_view uid, int32_t number, MissionDifficulty difficulty);
  /// Whether any of the story's normal missions is unlocked.
  bool IsUnlocked(const Campaign& campaign) const;
  /// Does not compare the missions.
  bool operator==(const AdventureModel& other) const {
    return Uid == other.Uid && Level == other.Level;
  }

  /// The story's row of `Stories`.
  std::string Uid;
  /// The story's `OrderNumber` in `Stories`.
  int32_t Level = 0;
  /// By mission number. Missing while the story is locked.
  std::optional<Portway::LinkedHashMap<int32_t, Variants>> Missions = {};
};

}  // namespace Vantor::TarvoShared
