#pragma once

#include <string>
#include <vector>

#include "network/behaviors/change_list.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class HealthSimComponent;

/// Replicates which spawner and which entity have created an object, and the health of its pieces.
/// Pieces are parts of the object that can be damaged separately.
class DynamicObjectNetworkBehavior final : public DeclaredBehavior<DynamicObjectNetworkBehavior> {
 public:
  static constexpr uint32_t DAMAGEABLE_PIECE_DAMAGED_COUNT_DIRTY_BIT = 1;

  static constexpr auto GetFields() {
    using Self = DynamicObjectNetworkBehavior;
    return std::tuple{
        SyncField{&Self::spawner_uid_}, SyncField{&Self::source_entity_id_},
        SyncField{&Self::damaged_pieces_, DAMAGEABLE_PIECE_DAMAGED_COUNT_DIRTY_BIT, false}};
  }

  void OnStartServer() override;
  void OnStartClient() override;
  void Update() override;
  void FixedUpdate(float dt) override;
  void ClearAllDirtyBits() override;

 private:
  struct PieceHealth {
    PackedUInt32 PieceIndex;
    PackedUInt32 Health;

    static constexpr std::tuple WIRE_FIELDS{&PieceHealth::PieceIndex, &PieceHealth::Health};
  };

  /// The health of the object's piece at this index. Null if there is no such piece, or if it can't
  /// be damaged.
  HealthSimComponent* GetPieceHealth(size_t index) const;
  void CollectDamage();
  /// Sets the entity that has created this object. Returns false if that entity isn't spawned on
  /// the client.
  bool SetClientSourceEntity();

  std::string spawner_uid_;
  InstanceId source_entity_id_ = InstanceId::Invalid();
  bool is_source_set_ = true;
  ChangeList<PieceHealth> damaged_pieces_;
  /// The health of each piece after the last step, to detect changes.
  std::vector<int> healths_;
};

}  // namespace Vantor
