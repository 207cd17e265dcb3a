#include "combat/destructibles/damageable_piece_component.h"

#include <algorithm>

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

void DamageablePieceComponent::AddState(StateHash& hash) const {
  hash.Add(RootEntity, SupportedPiece);
}

int DamageableHealthSimComponent::ApplyDamage(int amount, HealthModifierType) {
  if (amount <= 0 || !NetworkUtils::IsAuthoritativeSim()) return 0;
  return Lose(PassSupports(amount));
}

int DamageableHealthSimComponent::PassSupports(int amount) const {
  const auto* piece = GetAttachedEntity()->Get<DamageablePieceComponent>();
  auto* support = dynamic_cast<DamageableHealthSimComponent*>(
      piece ? piece->SupportedPiece.Find<HealthSimComponent>() : nullptr);
  if (!support || support->IsDead()) return amount;
  const int passed = support->PassSupports(amount);
  return passed - support->Lose(passed);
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
