#include "teams/tag_team_info.h"

#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "core/logging/debug.h"
#include "network/replication/network_utils.h"

namespace Vantor {

bool TagTeamInfo::IsDead(const EntityHandle& member) {
  return !member || !member.Get()->Is(&HealthSimComponent::IsAlive);
}

Entity* TagTeamInfo::GetCharacterAt(int index) const {
  return index >= 0 && index < std::ssize(Characters) ? Characters[static_cast<size_t>(index)].Get()
                                                      : nullptr;
}

int TagTeamInfo::GetNextIndex(bool only_living) const {
  if (!IsValid()) {
    Debug::LogError("No characters initialized yet in tag team info to retrieve next index!");
    return -1;
  }
  const int count = static_cast<int>(Characters.size());
  if (!only_living) return (ActiveIndex + 1) % count;
  for (int ahead = 1; ahead < count; ahead++) {
    const int index = (ActiveIndex + ahead) % count;
    if (!IsDead(GetCharacterAt(index))) return index;
  }
  return -1;
}

bool TagTeamInfo::TagIn(int next_index) {
  Entity* next = GetCharacterAt(next_index);
  if (next_index == ActiveIndex || !next) return false;
  if (IsDead(next) && NetworkUtils::IsAuthoritativeSim()) return false;
  PreviousEntity = GetActiveCharacter();
  ActiveIndex = next_index;
  return true;
}

void TagTeamInfo::ReviveAllMembers() const {
  for (const EntityHandle& member : Characters) {
    if (member && IsDead(member)) EntityUtils::ReviveEntity(member.Get());
  }
}

}  // namespace Vantor
