#pragma once

#include <cstdint>

#include "core/vantor.h"
#include "entities/component_base.h"
#include "entities/system.h"

namespace Vantor {

/// How far a character's player has loaded, and whether an arena's intro is over for the entity.
class LoadingSimComponent final : public CustomComponent<LoadingSimComponent> {
 public:
  static constexpr int LOADED = 100;

  /// From 0 to `LOADED`; never decreases.
  void SetCurrentProgress(int progress);
  int GetCurrentProgress() const { return current_progress_; }
  /// Incremented each time the progress is set, so that the network code notices it.
  int GetVersion() const { return version_; }

  /// Sends `EventId::EntityReady`, once.
  void FireEntityReady();
  /// Whether `EntityReady` was sent.
  bool HasStarted() const { return has_started_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool has_started_ = false;
  int version_ = 0;
  int current_progress_ = 0;
};

/// Lets the battle begin when all players have loaded, or after a timeout. In the arena, sends
/// `EntityReady` for each entity when the intro is over.
class LoadingSimSystem final : public SimSystem {
 public:
  explicit LoadingSimSystem(int total_players)
      : SimSystem(SystemId::LoadingSim), total_players_(total_players) {}

  /// From now on, all players count as loaded.
  void StopWaiting() { total_players_ = 0; }

 private:
  void OnSystemIterBegin() override;
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
  void OnSystemIterEnd() override;

  int total_players_;
  int total_loaded_ = 0;
  bool is_intro_over_ = false;
};

}  // namespace Vantor
