/*
 * Runs a character's interactions with map objects. Zone events select `current_`,
 * `StartInteraction` begins it, and the system's `Update` advances each interaction in the list,
 * including those whose zone was left. Events such as shots, abilities or death interrupt them
 * all. Since observers may destroy the character meanwhile, the code holds local shared pointers
 * and changes its own state before it calls an interaction.
 */
#include "entities/zones/interactables.h"

#include <algorithm>

#include "entities/state_hash.h"
#include "game/game_service.h"

namespace Vantor {

static void TellPlayer(EventId event, const Entity* character) {
  const Entity* player = GameService::GetView().LocalPlayerCharacter.Get();
  if (player && player == character) SendClientEvent(event);
}

template <class Call>
void InteractableSimComponent::VisitInteractions(Call&& call) {
  // The handle ends the loop once the character is gone, even if a new one with a filled list
  // already uses the same entity. Both sizes bound it: with 2 interactions, a third added by a
  // call waits for the next pass, and a cleared list ends the loop.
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
  // Counted before the start: if an event detaches the component, `OnDetached` sets the version to
  // 0, and a later increment would count for the next character.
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
    // Reusing the object keeps its state, such as a running cooldown.
    current_ = *known;
  } else {
    current_ = std::make_shared<Interaction>(*GetAttachedEntity(), interaction_id);
    interactions_.push_back(current_);
    if (interruptions_.IsEmpty()) ListenForInterruptions();
  }
}

void InteractableSimComponent::ExitZone() {
  // Cleared first, so observers of the interruption find no current interaction, and nothing here
  // touches the component afterwards.
  const std::shared_ptr<Interaction> left = std::exchange(current_, nullptr);
  if (left) left->Interrupt();
}

void InteractableSimComponent::SyncWith(const InteractableSimComponent& other) {
  // Only the id is taken over; the progress stays with `other`.
  if (other.current_) EnterZone(other.current_->GetId());
}

void InteractableSimComponent::OnAttached(Entity&) {
  zones_.OnSim(EventId::InteractableZoneEntered,
               [this](const InteractionEventInfo& info) { OnZoneEntered(info); });
  zones_.OnSim(EventId::InteractableZoneExited,
               [this](const InteractionEventInfo& info) { OnZoneExited(info); });
}

void InteractableSimComponent::OnZoneEntered(const InteractionEventInfo& info) {
  if (info.Entity != GetAttachedEntity()) return;
  EnterZone(info.InteractionId);
  TellPlayer(EventId::InteractableValidZoneEntered, info.Entity);
}

void InteractableSimComponent::OnZoneExited(const InteractionEventInfo& info) {
  if (info.Entity != GetAttachedEntity()) return;
  // After entering "door" and then "window", a late exit from "door" must not end "window".
  if (!current_ || current_->GetId() != info.InteractionId) return;
  ExitZone();
  TellPlayer(EventId::InteractableValidZoneExited, info.Entity);
}

/// Not called before the first interaction, or every fighter would receive every shot's event.
void InteractableSimComponent::ListenForInterruptions() {
  using enum EventId;
  for (const EventId id : {AbilityActivated, CharacterDeactivated, CharacterDeathTriggered,
                           IncapacitateStateChanged, NodeMovementOrderIssued, WeaponShotFired}) {
    interruptions_.OnSim(id, [this](const Entity& character) {
      if (&character != GetAttachedEntity()) return;
      VisitInteractions([](Interaction& interaction) { interaction.Interrupt(); });
    });
  }
}

void InteractableSimComponent::OnDetached(Entity&) {
  zones_.Clear();
  interruptions_.Clear();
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
