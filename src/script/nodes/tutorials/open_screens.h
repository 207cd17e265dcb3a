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

/// The names of all screen classes that scripts may use, open or not.
std::vector<std::string_view> GetScreenNames();
bool IsScreen(std::string_view class_name);

/// Reports a tutorial that can't continue, so that the player doesn't get stuck in it.
inline void ReportBrokenTutorial(const Pellix::Script& script) {
  SendClientEvent(EventId::TutorialCriticalFailureOccurred, Boxed(script.GetName()));
}

}  // namespace Vantor
