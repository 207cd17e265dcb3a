#include "core/host/view.h"

#include "core/time/timer_manager.h"
#include "core/time/view_time_engine.h"
#include "core/utils/sim_rand.h"
#include "entities/system_manager.h"

namespace Pellix::inline Services {

View::View(float physics_frame_time, double start_time)
    : view_rand_(std::make_unique<ViewRand>()),
      view_time_(std::make_unique<ViewTimeEngine>(physics_frame_time, start_time)),
      view_timers_(std::make_unique<ViewTimerManager>()),
      view_systems_(std::make_unique<ViewSystemManager>()) {
  view_time_->RegisterFrameTimeObserver(view_timers_.get());
  view_time_->RegisterFrameTimeObserver(view_systems_.get());
}

View::~View() = default;

}  // namespace Pellix::inline Services
