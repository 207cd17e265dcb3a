#pragma once

#include "entities/enable_disable_component.h"
#include "entities/movement/combat_order_log.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// How ready a character is to fire.
PELLIX_ENUM(ReadyState, Idle, Deflect, WarmUp, Ready);

/// How a character holds its weapon: lowered, on the way up, or ready to fire. Characters that do
/// not use cover can also deflect shots for a while, and are ready after that.
class StanceSimComponent final
    : public EnableDisableComponent<StanceSimComponent, EventId::StanceChangingEnabledOrDisabled> {
 public:
  /// How long it takes to rise out of cover, in seconds.
  static constexpr float WARM_UP_TIME = 0.333F;

  ReadyState GetReadyState() const { return ready_state_; }
  bool IsIdle() const { return ready_state_ == ReadyState::Idle; }
  bool IsDeflecting() const { return ready_state_ == ReadyState::Deflect; }
  bool IsWarmingUp() const { return ready_state_ == ReadyState::WarmUp; }
  bool IsReady() const { return ready_state_ == ReadyState::Ready; }
  /// Seconds until the character stops deflecting.
  float GetDeflectToReadyTimer() const { return IsDeflecting() ? timer_ : 0; }

  /// `dt` is in seconds.
  void Update(float dt);

  // These return false if the character is in the state, changing to it, or can't enter it.

  bool TransitionToReady();
  bool TransitionToIdle();
  bool TransitionToDeflect();

  // Commands, which are replicated to peers. Ignored while stance changes are disabled.

  void CommandSwitchToReady() { Command(CombatOrder::Ready); }
  void CommandSwitchToIdle() { Command(CombatOrder::Idle); }
  void CommandSwitchToDeflect() { Command(CombatOrder::Deflect); }

  // The number of commands of each kind that had an effect, as in `CombatOrderLog::Entry::Version`.

  int GetTransitionToReadyVersion() const { return GetVersion(CombatOrder::Ready); }
  int GetTransitionToIdleVersion() const { return GetVersion(CombatOrder::Idle); }
  int GetTransitionToDeflectVersion() const { return GetVersion(CombatOrder::Deflect); }
  /// Includes the weapon's orders; replicated to peers.
  CombatOrderLog& GetOrders() { return orders_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;
  void Command(CombatOrder order);
  bool TransitionTo(CombatOrder order);
  int GetVersion(CombatOrder order) const { return versions_[static_cast<size_t>(order)]; }

  ReadyState ready_state_ = ReadyState::Idle;
  /// Seconds until the state ends by itself.
  float timer_ = 0;
  std::array<int, 3> versions_{};  // By `CombatOrder`.
  CombatOrderLog orders_;
};

}  // namespace Vantor
