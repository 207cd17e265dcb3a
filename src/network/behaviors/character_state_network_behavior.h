#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Detects desyncs: the server regularly sends a character's position, and clients report when
/// theirs has long been elsewhere. Doesn't change the state, which other behaviours replicate.
class CharacterStateNetworkBehavior final : public DeclaredBehavior<CharacterStateNetworkBehavior> {
 public:
  static constexpr uint32_t READY_DIRTY_BIT = 1;
  static constexpr uint32_t POSITION_DIRTY_BIT = 2;
  static constexpr uint32_t ACTIVE_DIRTY_BIT = 4;
  /// The square of how far apart two copies may be.
  static constexpr float DESYNC_POSITION_VALUE_THRESHOLD = 0.25F;

  static constexpr auto GetFields() {
    using Self = CharacterStateNetworkBehavior;
    return std::tuple{SyncField{&Self::position_, POSITION_DIRTY_BIT},
                      SyncField{&Self::is_active_, ACTIVE_DIRTY_BIT}};
  }

  void OnStartServer() override;
  void OnStartClient() override;
  void FixedUpdate(float dt) override;

 private:
  void ReadConstants();
  void Capture();
  void Compare();

  Vector3 position_;
  bool is_active_ = false;
  /// Seconds.
  float heartbeat_duration_ = 0;
  float heartbeat_timer_ = 0;
  /// So many heartbeats in a row make a difference worth a report.
  int desync_tick_threshold_ = 0;
  int position_desync_ticks_ = 0;
  int is_active_desync_ticks_ = 0;
  bool has_logged_desync_ = false;
};

}  // namespace Vantor
