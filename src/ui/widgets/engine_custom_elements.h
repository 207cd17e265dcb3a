#pragma once

#include "game/event_observers.h"
#include "ui/framework/engine/engine_element_factory.h"
#include "ui/framework/list_box.h"

namespace Vantor {

/// Makes the game's elements. Its buttons send `ButtonPressed` for each click, with their name as a
/// `Boxed<std::string>`. Tutorials can disable all buttons, or all existing ones but one, except
/// for those with `IsIsolationOverridden`. Meanwhile buttons ignore `SetEnabled`; afterwards each
/// is enabled or disabled as before.
class EngineCustomElementFactory final : public EngineElementFactory {
 public:
  /// State that all buttons share, for the commands of tutorials.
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
