#pragma once

#include <string>
#include <vector>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates a character's player, spawner, level and upgrades, and whether the character was
/// removed from the battle.
class CharacterNetworkBehavior final : public DeclaredBehavior<CharacterNetworkBehavior> {
 public:
  static constexpr uint32_t CHARACTER_FORCE_DESPAWN_DIRTY_BIT = 1;

  static constexpr auto GetFields() {
    using Self = CharacterNetworkBehavior;
    return std::tuple{SyncField{&Self::player_number_}, SyncField{&Self::player_name_},
                      SyncField{&Self::spawner_uid_}, SyncField{&Self::data_},
                      SyncField{&Self::is_forced_despawn_, CHARACTER_FORCE_DESPAWN_DIRTY_BIT}};
  }

  void OnStartServer() override;
  void OnStartClient() override;
  void FixedUpdate(float dt) override;

 private:
  /// The fields of `CharacterData` that are sent to clients.
  struct CharacterStrength {
    PackedUInt32 Level;
    PackedUInt32 Rank;
    PackedUInt32 Xp;
    std::vector<int32_t> SlotTiers;

    void WriteTo(NetworkWriter& writer) const;
    void ReadFrom(NetworkReader& reader);
  };

  int32_t player_number_ = -1;
  std::string player_name_;
  std::string spawner_uid_;
  CharacterStrength data_;
  bool is_forced_despawn_ = false;
};

}  // namespace Vantor
