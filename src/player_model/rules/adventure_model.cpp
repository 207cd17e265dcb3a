/*
 * Collects the variants of a story's missions by number and difficulty, and asks the campaign's
 * rules whether one of the normal variants is unlocked.
 */
#include "player_model/rules/adventure_model.h"

#include <algorithm>
#include <cassert>

#include "player_model/rules/campaign_rules.h"

namespace Vantor::TarvoShared {

void AdventureModel::AddMission(std::string_view uid, int32_t number,
                                MissionDifficulty difficulty) {
  assert(Missions && "a locked story has no missions");
  // Variants of one mission arrive in separate calls and share an entry. A repeated difficulty
  // replaces the earlier uid.
  if (!Missions->ContainsKey(number)) Missions->Add(number, {});
  Missions->Get(number)[difficulty] = uid;
}

bool AdventureModel::IsUnlocked(const Campaign& campaign) const {
  // False for a locked story, before its missing missions are touched.
  return Missions && std::any_of(Missions->begin(), Missions->end(), [&](const auto& mission) {
           const Variants& variants = mission.second;
           const auto normal = variants.find(MissionDifficulty::Normal);
           // `IsMissionUnlocked` throws for an empty uid.
           return normal != variants.end() && !normal->second.empty() &&
                  IsMissionUnlocked(campaign, normal->second);
         });
}

}  // namespace Vantor::TarvoShared
