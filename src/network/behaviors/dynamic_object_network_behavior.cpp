/*
 * Passes an object's origin and the health of its pieces from the server to clients.
 * `OnStartServer` records both; from then on `CollectDamage` compares the pieces with `healths_`
 * and queues the changes, which clients write into their own pieces. The creator may not be
 * spawned yet when the object starts on a client, so `Update` repeats the lookup until it
 * succeeds.
 */
#include "network/behaviors/dynamic_object_network_behavior.h"

#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "entities/characters/dynamic_object_component.h"

namespace Vantor {

void DynamicObjectNetworkBehavior::OnStartServer() {
  if (const auto* object = GetEntity().Get<DynamicObjectComponent>()) {
    spawner_uid_ = object->SpawnerUid;
    source_entity_id_ = NetworkUtils::GetNetId(object->SourceSpawner.Get());
  }
  const auto* damageable = GetEntity().Get<DamageableSimComponent>();
  if (!damageable) return;
  // Pieces are identified by their index, so server and client must list them in the same order.
  // Entries of pieces without a health component stay 0 and are skipped later.
  healths_.resize(damageable->GetDamageableSimPieceList().size());
  for (size_t i = 0; i < healths_.size(); i++) {
    if (const auto* health = GetPieceHealth(i)) healths_[i] = health->GetCurrentHealth();
  }
}

void DynamicObjectNetworkBehavior::OnStartClient() {
  if (auto* object = GetEntity().Get<DynamicObjectComponent>()) object->SpawnerUid = spawner_uid_;
  is_source_set_ = SetClientSourceEntity();
}

bool DynamicObjectNetworkBehavior::SetClientSourceEntity() {
  // An object without a creator counts as done, so that `Update` doesn't search again and again.
  if (source_entity_id_.IsEmpty() || source_entity_id_ == InstanceId::Invalid()) return true;
  Entity* source = GetIdentity().GetClient()->FindLocalObject(source_entity_id_);
  auto* object = GetEntity().Get<DynamicObjectComponent>();
  if (source && object) object->SourceSpawner = source;
  return source != nullptr;
}

void DynamicObjectNetworkBehavior::Update() {
  if (IsClient() && !is_source_set_) is_source_set_ = SetClientSourceEntity();
}

HealthSimComponent* DynamicObjectNetworkBehavior::GetPieceHealth(size_t index) const {
  const auto* damageable = GetEntity().Get<DamageableSimComponent>();
  if (!damageable || index >= damageable->GetDamageableSimPieceList().size()) return nullptr;
  const Entity* piece = damageable->GetDamageableSimPieceList()[index].GetEntity();
  return piece ? piece->Get<HealthSimComponent>() : nullptr;
}

void DynamicObjectNetworkBehavior::FixedUpdate(float) {
  if (IsServer()) return CollectDamage();
  // Only clients apply received health values. `!IsServer()` isn't enough: it is also true for the
  // server's objects after a shutdown.
  if (!IsClient()) return;
  damaged_pieces_.TakeAll([this](const PieceHealth& piece) {
    if (auto* health = GetPieceHealth(piece.PieceIndex)) {
      health->SetCurrentHealth(static_cast<int>(piece.Health));
    }
  });
}

void DynamicObjectNetworkBehavior::CollectDamage() {
  for (size_t i = 0; i < healths_.size(); i++) {
    const auto* health = GetPieceHealth(i);
    if (!health || health->GetCurrentHealth() == healths_[i]) continue;
    healths_[i] = health->GetCurrentHealth();
    // The new health is queued, not the loss: if piece 2 drops from 50 to 30, the entry is {2,
    // 30}.
    damaged_pieces_.Items.push_back({static_cast<uint32_t>(i), static_cast<uint32_t>(healths_[i])});
    SetDirtyBit(DAMAGEABLE_PIECE_DAMAGED_COUNT_DIRTY_BIT);
  }
}

void DynamicObjectNetworkBehavior::ClearAllDirtyBits() {
  NetworkBehavior::ClearAllDirtyBits();
  // Has to follow the call of the base class, which would otherwise clear this bit again.
  if (damaged_pieces_.DropSent()) SetDirtyBit(DAMAGEABLE_PIECE_DAMAGED_COUNT_DIRTY_BIT);
}

}  // namespace Vantor
