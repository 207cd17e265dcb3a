/*
 * Gives clients the data of a character that its `CharacterComponent` holds on the server. The
 * server copies it into the synchronised fields when the entity starts there, and a client writes
 * it back into its own component in `OnStartClient`. After that only the forced despawn is still
 * tracked, in `FixedUpdate`.
 */
#include "network/behaviors/character_network_behavior.h"

#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "player_model/model/character_data.h"
#include "teams/bench.h"

namespace Vantor {

using TarvoShared::CharacterData;

void CharacterNetworkBehavior::CharacterStrength::WriteTo(NetworkWriter& writer) const {
  writer.Write(Level);
  writer.Write(Rank);
  writer.Write(Xp);
  writer.WritePackedUInt32(static_cast<uint32_t>(SlotTiers.size()));
  // The casts keep negative tiers intact: -1 travels as 4294967295 and is -1 again after
  // `ReadFrom`.
  for (const int32_t tier : SlotTiers) writer.WritePackedUInt32(static_cast<uint32_t>(tier));
}

void CharacterNetworkBehavior::CharacterStrength::ReadFrom(NetworkReader& reader) {
  reader.Read(Level);
  reader.Read(Rank);
  reader.Read(Xp);
  // The count comes from the message, so it is checked before it sizes the vector.
  SlotTiers.resize(reader.CheckCount(reader.ReadPackedUInt32()));
  for (int32_t& tier : SlotTiers) tier = static_cast<int32_t>(reader.ReadPackedUInt32());
}

void CharacterNetworkBehavior::OnStartServer() {
  const auto* character = GetEntity().Get<CharacterComponent>();
  if (!character) return;
  player_number_ = character->PlayerNumber;
  player_name_ = character->PlayerName;
  spawner_uid_ = character->SpawnerUid;
  is_forced_despawn_ = character->IsForcedDespawn();
  if (!character->Data) return;
  const CharacterData& data = *character->Data;
  // This is the only place where the server fills `data_`, so later changes to the character's
  // `Data` aren't picked up. Missing tiers become an empty list.
  data_ = {static_cast<uint32_t>(data.Level), static_cast<uint32_t>(data.Rank),
           static_cast<uint32_t>(data.Xp), data.SlotTiers.value_or(std::vector<int32_t>())};
  // A wrong number of tiers is only logged; the list is still sent as it is.
  if (data_.SlotTiers.size() != CharacterData::SLOT_COUNT) {
    Debug::LogErrorFormat("Mismatching character tier count for {0}. Expected {1} instead of {2}",
                          character->CharacterUid, CharacterData::SLOT_COUNT,
                          data_.SlotTiers.size());
  }
}

void CharacterNetworkBehavior::OnStartClient() {
  auto* character = GetEntity().Get<CharacterComponent>();
  if (!character) return;
  character->PlayerNumber = player_number_;
  character->PlayerName = player_name_;
  // Player numbers start at 0; the default of -1 marks a character without a player.
  character->SetIsPlayer(player_number_ >= 0);
  character->SpawnerUid = spawner_uid_;
  // Level 0 counts as no data, and the component's `Data` is left alone.
  if (data_.Level == 0) return;
  // The client builds its own object, in which fields other than these five keep their defaults.
  auto data = std::make_shared<CharacterData>();
  data->Uid = character->CharacterUid;
  data->Level = static_cast<int32_t>(data_.Level);
  data->Rank = static_cast<int32_t>(data_.Rank);
  data->Xp = static_cast<int32_t>(data_.Xp);
  data->SlotTiers = data_.SlotTiers;
  character->Data = std::move(data);
}

void CharacterNetworkBehavior::FixedUpdate(float) {
  const auto* character = GetEntity().Get<CharacterComponent>();
  if (!character) return;
  if (IsServer()) {
    SetSyncVar(is_forced_despawn_, character->IsForcedDespawn(), CHARACTER_FORCE_DESPAWN_DIRTY_BIT);
  } else if (TakeReceived(CHARACTER_FORCE_DESPAWN_DIRTY_BIT) && is_forced_despawn_) {
    Bench::DespawnCharacter(GetEntity());
  }
}

}  // namespace Vantor
