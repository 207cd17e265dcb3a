/*
 * Receives the device's memory warnings as plug-in messages, logs each as a KPI and tells the
 * memory profiler. `Startup` installs the receiver under the object name that the device calls;
 * from then on messages arrive in `OnPluginMessage`.
 */
#include "analytics/memory_warnings.h"

#include "analytics/analytics.h"
#include "analytics/vantor_profiler.h"
#include "game/game_service.h"
#include "platform/device/plugin_receiver.h"
#include "platform/math/numbers.h"

namespace Vantor {

// The levels at which a phone's memory warning is critical.
constexpr int32_t kTrimMemoryRunningCritical = 15;
constexpr int32_t kTrimMemoryComplete = 80;

class NativeMemoryCallbackComponent final : public PluginReceiver {
  void OnPluginMessage(const std::string& method, const std::string& text) override {
    // While the game reloads, there is no `GameService`.
    if (method != "ReceivedMemoryWarning" || !GameService::HasInstance()) return;
    int32_t level = 0;
    // Text that isn't a number sends no KPI, but the profiler is still told below.
    if (Numbers::ParseInt32(text, level) == Numbers::ParseResult::Ok) {
      // Just these two levels are critical, not the range between them: 15 is, 20 is not.
      const bool is_critical = level == kTrimMemoryRunningCritical || level == kTrimMemoryComplete;
      Analytics::LogKpi(is_critical ? KpiId::MemoryCriticalWarningReceivedLogObject
                                    : KpiId::MemoryWarningReceivedLogObject);
    }
    const auto& profiler = GameService::Get().Profiler;
    if (profiler) profiler->MemoryProfiler.OnLowMemoryWarningReceived();
  }
};

void NativeMemoryCallback::Startup() {
  PluginReceiver::Install<NativeMemoryCallbackComponent>(NATIVE_MEMORY_CALLBACK_OBJECT_NAME);
}

}  // namespace Vantor
