#pragma once

#include "game/event_observers.h"
#include "ui/framework/engine/engine_element_factory.h"
#include "ui/framework/list_box.h"

namespace Vantor {

/// Makes the game's elements. Its buttons announce each click as `ButtonPressed`, with their name
/// as a `Boxed<std::string>`, and obey the tutorials: these can disable all of them, or all but
/// one. Meanwhile a button ignores `SetEnabled`, and afterwards it is as it was.
class EngineCustomElementFactory final : public EngineElementFactory {
 public:
  /// The state of the tutorial's commands that all buttons share.
  struct Lock {
    bool IsButtonDisableActive = false;
    /// Of all buttons that refuse a command, only the first logs a warning.
    bool HasIsolationWarningLogged = false;
  };

  /// A list that tutorials can keep from scrolling. No template uses it.
  std::unique_ptr<IListBox> CreateCustomListBox(const Ref<SceneObject>& object);

 private:
  std::unique_ptr<IButton> CreateButton(const Ref<SceneObject>& object) override;

  Lock lock_;
  EventObservers events_;
};

}  // namespace Vantor
