#include "assets/unused_assets.h"

#include "core/host/service.h"
#include "platform/scenes/behaviour.h"

namespace Pellix {

/// There is only to wait: the end of one frame frees destroyed objects, and with them or at the end
/// of the next go the closed bundles that these showed.
static Routine CallWhenFree(std::function<void()> on_complete) {
  co_await NextFrame();
  co_await NextFrame();
  on_complete();
}

void UnusedAssets::Unload(std::function<void()> on_complete) {
  Service::GetRoutineFactory().StartRoutine(CallWhenFree(std::move(on_complete)));
}

}  // namespace Pellix
