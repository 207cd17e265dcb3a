#include "combat/destructibles/damageable_piece_component.h"

#include <algorithm>
#include <vector>

#include "camera_input/camera_layer.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"
#include "game/event_id.h"
#include "network/replication/network_utils.h"

namespace Vantor {

bool DamageablePieceComponent::IsObstacle(const Entity& entity) {
  const auto* location = entity.Get<LocationSimComponent>();
  return entity.Has<DamageablePieceComponent>() ||
         (location && location->GetSimObject()->GetLayer() == CameraLayer::STATICENVIRONMENT);
}

void DamageablePieceComponent::AddState(StateHash& hash) const { hash.Add(RootEntity, Support); }

int DamageableHealthSimComponent::ApplyDamage(int amount, HealthModifierType) {
  if (amount <= 0 || !NetworkUtils::IsAuthoritativeSim()) return 0;
  return Lose(PassSupports(amount));
}

DamageableHealthSimComponent* DamageableHealthSimComponent::FindSupport() const {
  const auto* piece = GetAttachedEntity()->Get<DamageablePieceComponent>();
  auto* support = dynamic_cast<DamageableHealthSimComponent*>(
      piece ? piece->Support.Find<HealthSimComponent>() : nullptr);
  return support && !support->IsDead() ? support : nullptr;
}

int DamageableHealthSimComponent::PassSupports(int amount) const {
  std::vector<DamageableHealthSimComponent*> supports;
  for (auto* support = FindSupport(); support; support = support->FindSupport()) {
    supports.push_back(support);
  }
  // The last support in the chain takes the damage first.
  std::ranges::reverse(supports);
  for (auto* support : supports) amount -= support->Lose(amount);
  return amount;
}

int DamageableHealthSimComponent::Lose(int amount) {
  if (amount <= 0 || IsInvulnerable() || StopAtFloor(amount)) return 0;
  const int dealt = std::min(amount, GetCurrentHealth());
  SetCurrentHealth(GetCurrentHealth() - dealt);
  return dealt;
}

void DamageableHealthSimComponent::Heal(int amount, HealthModifierType, bool) {
  if (amount > 0 && NetworkUtils::IsAuthoritativeSim()) SetCurrentHealth(GetHealed(amount));
}

EventId DamageableHealthSimComponent::GetDeathEvent() const { return EventId::DamageableDestroyed; }

}  // namespace Vantor
