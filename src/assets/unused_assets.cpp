#include "assets/unused_assets.h"

#include "core/host/service.h"
#include "platform/scenes/behaviour.h"

namespace Pellix {

/// Waiting is enough: destroyed objects are freed at the end of the first frame, and the closed
/// bundles that they used by the end of the second.
static Routine CallWhenFree(std::function<void()> on_complete) {
  co_await NextFrame();
  co_await NextFrame();
  on_complete();
}

void UnusedAssets::Unload(std::function<void()> on_complete) {
  Service::GetRoutineFactory().StartRoutine(CallWhenFree(std::move(on_complete)));
}

}  // namespace Pellix
