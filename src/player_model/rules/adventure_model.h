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

/// A story as the screens of the campaign show it. It is no part of the account.
struct AdventureModel {
  /// Of one mission, by their uids.
  using Variants = std::map<MissionDifficulty, std::string>;

  /// `Missions` must be there.
  void AddMission(std::string_view uid, int32_t number, MissionDifficulty difficulty);
  /// Whether any of its normal missions can be played.
  bool IsUnlocked(const Campaign& campaign) const;
  /// Missions don't count.
  bool operator==(const AdventureModel& other) const {
    return Uid == other.Uid && Level == other.Level;
  }

  /// Its row of `Stories`.
  std::string Uid;
  /// Its place among them.
  int32_t Level = 0;
  /// By their numbers. Missing while the story is locked.
  std::optional<Portway::LinkedHashMap<int32_t, Variants>> Missions = {};
};

}  // namespace Vantor::TarvoShared
