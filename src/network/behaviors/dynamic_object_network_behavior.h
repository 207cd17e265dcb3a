#pragma once

#include <string>
#include <vector>

#include "network/behaviors/change_list.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class HealthSimComponent;

/// Where a thing of the map comes from, and how its pieces are.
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

  /// Null for a piece that cannot be damaged, and for an index without a piece.
  HealthSimComponent* GetPieceHealth(size_t index) const;
  void CollectDamage();
  /// False while the client does not know that entity yet.
  bool SetClientSourceEntity();

  std::string spawner_uid_;
  InstanceId source_entity_id_ = InstanceId::Invalid();
  bool is_source_set_ = true;
  ChangeList<PieceHealth> damaged_pieces_;
  /// Last values sent to the clients, by the piece's index.
  std::vector<int> healths_;
};

}  // namespace Vantor
