/*
 * Derives from a character's movement, claimed spot and stance whether it is in cover, and reports
 * changes as events. `Update` has to be called regularly, since it finds a change only by
 * comparing the present answer with the one it stored last time.
 */
#include "entities/movement/cover_user_component.h"

#include "entities/entity.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/state_hash.h"

namespace Vantor {

bool CoverUserComponent::IsAtCover() const {
  const auto* movement = GetAttachedEntity()->Get<MovementSimComponent>();
  const auto* nodes = GetAttachedEntity()->Get<NodeMovementComponent>();
  // A character whose movement is disabled on its way to the cover has not arrived.
  if (!movement || movement->IsEnrouteToDestination() || !nodes) return false;
  const NodePoint* spot = nodes->GetNodeDestinationSpot();
  return spot && (spot->Type == NodePointType::CoverCrouching || has_personal_cover_);
}

bool CoverUserComponent::IsInCover() const {
  const auto* stance = GetAttachedEntity()->Get<StanceSimComponent>();
  return IsEnabled() && stance && stance->IsIdle() && IsAtCover();
}

void CoverUserComponent::Update() {
  const bool is_in_cover = IsInCover();
  if (is_in_cover == was_in_cover_) return;
  // Stored before the event is sent: if an observer detaches the component, the reset in
  // `OnDetached` must not be overwritten afterwards.
  was_in_cover_ = is_in_cover;
  SendEvent(is_in_cover ? EventId::EntityEnteredCover : EventId::EntityExitedCover);
}

void CoverUserComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  // Components are pooled, so the next owner must not inherit these flags.
  has_personal_cover_ = was_in_cover_ = false;
}

void CoverUserComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(has_personal_cover_, was_in_cover_);
}

}  // namespace Vantor
