#pragma once

#include <string_view>
#include <vector>

#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "platform/scenes/type.h"
#include "script/script.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// The rearmost open screen of the class with this name, or of one derived from it; null if there
/// is none.
Ref<IScreen> FindOpenScreen(std::string_view class_name);

/// Those that scripts may name, be they open or not.
std::vector<std::string_view> GetScreenNames();
bool IsScreen(std::string_view class_name);

/// A tutorial that has lost its way must not leave the player alone with it.
inline void ReportBrokenTutorial(const Pellix::Script& script) {
  SendClientEvent(EventId::TutorialCriticalFailureOccurred, Boxed(script.GetName()));
}

}  // namespace Vantor
