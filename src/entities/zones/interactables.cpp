#include "entities/zones/interactables.h"

#include <algorithm>

#include "entities/state_hash.h"
#include "game/game_service.h"

namespace Vantor {

template <class Call>
void InteractableSimComponent::VisitInteractions(Call&& call) {
  const EntityHandle character(GetAttachedEntity());
  const size_t count = interactions_.size();
  for (size_t i = 0; i < std::min(count, interactions_.size()) && character; i++) {
    const std::shared_ptr<Interaction> interaction = interactions_[i];
    call(*interaction);
  }
}

void InteractableSimComponent::StartInteraction() {
  const std::shared_ptr<Interaction> interaction = current_;
  if (!interaction || !interaction->IsAvailable() || interaction->IsInCooldown() ||
      interaction->IsActive()) {
    return;
  }
  version_++;
  interaction->Start();
}

void InteractableSimComponent::Update(int dt) {
  VisitInteractions([dt](Interaction& interaction) { interaction.Update(dt); });
}

void InteractableSimComponent::EnterZone(std::string_view interaction_id) {
  if (interaction_id.empty()) return;
  const auto known = std::ranges::find_if(interactions_, [&](const auto& interaction) {
    return interaction->GetId() == interaction_id;
  });
  if (known != interactions_.end()) {
    current_ = *known;
  } else {
    current_ = std::make_shared<Interaction>(*GetAttachedEntity(), interaction_id);
    interactions_.push_back(current_);
    interruptions_.Begin();
  }
}

void InteractableSimComponent::ExitZone() {
  const std::shared_ptr<Interaction> left = std::exchange(current_, nullptr);
  if (left) left->Interrupt();
}

void InteractableSimComponent::SyncWith(const InteractableSimComponent& other) {
  if (other.current_) EnterZone(other.current_->GetId());
}

EatResponse InteractableSimComponent::OnEvent(int id, Object* cookie) {
  if (const auto* info = dynamic_cast<const InteractionEventInfo*>(cookie)) {
    if (info->Entity == GetAttachedEntity()) OnZoneEvent(static_cast<EventId>(id), *info);
  } else if (cookie == GetAttachedEntity()) {
    VisitInteractions([](Interaction& interaction) { interaction.Interrupt(); });
  }
  return EatResponse::NotEaten;
}

void InteractableSimComponent::OnZoneEvent(EventId id, const InteractionEventInfo& info) {
  EventId player_event = EventId::InteractableValidZoneEntered;
  if (id == EventId::InteractableZoneEntered) {
    EnterZone(info.InteractionId);
  } else {
    if (!current_ || current_->GetId() != info.InteractionId) return;
    player_event = EventId::InteractableValidZoneExited;
    ExitZone();
  }
  const Entity* player = GameService::GetView().LocalPlayerCharacter.Get();
  if (player && player == info.Entity) Service::GetClientEventManager().SendEvent(player_event);
}

void InteractableSimComponent::OnDetached(Entity&) {
  zones_.End();
  interruptions_.End();
  interactions_.clear();
  current_ = nullptr;
  version_ = 0;
}

void InteractableSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  if (auto* component = entity.Get<InteractableSimComponent>()) {
    component->Update(static_cast<int>(dt));
  }
}

void InteractableSimComponent::AddState(StateHash& hash) const {
  for (const auto& interaction : interactions_) hash.Add(*interaction);
  hash.Add(current_.get(), version_);
}

}  // namespace Vantor
