#pragma once

#include <memory>

#include "entities/entity.h"

namespace Vantor {
class VFXManager;
}

namespace Pellix {

class ViewRand;
class ViewSystemManager;
class ViewTimeEngine;
class ViewTimerManager;

inline namespace Services {

/// What the presentation has of its own beside the simulations.
class View {
 public:
  /// `physics_frame_time`: the longest sub-step of view time, in seconds.
  View(float physics_frame_time, float start_time);
  View(const View&) = delete;
  View& operator=(const View&) = delete;
  ~View();

  ViewRand& GetViewRand() const { return *view_rand_; }
  ViewTimeEngine& GetViewTime() const { return *view_time_; }
  ViewTimerManager& GetViewTimers() const { return *view_timers_; }
  ViewSystemManager& GetViewSystems() const { return *view_systems_; }

  /// Null where nobody looks, as on a server.
  Vantor::VFXManager* GetVFXManager() const { return vfx_manager_.get(); }
  void SetVFXManager(std::unique_ptr<Vantor::VFXManager> manager);

  /// Whom the player of this device leads at the moment, or null.
  Entity* GetLocalPlayerCharacter() const { return local_player_character_.Get(); }
  void SetLocalPlayerCharacter(Entity* character) { local_player_character_ = character; }

 private:
  std::unique_ptr<ViewRand> view_rand_;
  std::unique_ptr<ViewTimeEngine> view_time_;
  std::unique_ptr<ViewTimerManager> view_timers_;
  std::unique_ptr<ViewSystemManager> view_systems_;
  std::unique_ptr<Vantor::VFXManager> vfx_manager_;
  EntityHandle local_player_character_;
};

}  // namespace Services
}  // namespace Pellix
