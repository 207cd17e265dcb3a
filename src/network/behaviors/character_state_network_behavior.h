#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Detects differences between client and server. The server regularly sends a character's
/// position, and whether the character is active. If the client's values differ for too long, the
/// client reports this to the server. The position is corrected by other network behaviours.
class CharacterStateNetworkBehavior final : public DeclaredBehavior<CharacterStateNetworkBehavior> {
 public:
  static constexpr uint32_t READY_DIRTY_BIT = 1;
  static constexpr uint32_t POSITION_DIRTY_BIT = 2;
  static constexpr uint32_t ACTIVE_DIRTY_BIT = 4;
  /// The smallest squared distance between the positions on client and server that counts as a
  /// difference.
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
  /// The time between two messages with the character's state, in seconds.
  float heartbeat_duration_ = 0;
  float heartbeat_timer_ = 0;
  /// A difference is reported when it was found in this number of successive messages.
  int desync_tick_threshold_ = 0;
  int position_desync_ticks_ = 0;
  int is_active_desync_ticks_ = 0;
  bool has_logged_desync_ = false;
};

}  // namespace Vantor
