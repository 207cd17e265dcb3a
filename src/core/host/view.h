#pragma once

#include <memory>

namespace Pellix {

class ViewRand;
class ViewSystemManager;
class ViewTimeEngine;
class ViewTimerManager;

inline namespace Services {

/// The presentation's own clock, timers and systems, beside those of the simulations.
class View {
 public:
  /// `physics_frame_time`: the longest sub-step of view time, in seconds.
  View(float physics_frame_time, double start_time);
  View(const View&) = delete;
  View& operator=(const View&) = delete;
  ~View();

  ViewRand& GetViewRand() const { return *view_rand_; }
  ViewTimeEngine& GetViewTime() const { return *view_time_; }
  ViewTimerManager& GetViewTimers() const { return *view_timers_; }
  ViewSystemManager& GetViewSystems() const { return *view_systems_; }

 private:
  std::unique_ptr<ViewRand> view_rand_;
  std::unique_ptr<ViewTimeEngine> view_time_;
  std::unique_ptr<ViewTimerManager> view_timers_;
  std::unique_ptr<ViewSystemManager> view_systems_;
};

}  // namespace Services
}  // namespace Pellix
