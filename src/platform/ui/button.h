#pragma once

#include "platform/ui/callback_list.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

/// Sends `OnClick` after a press and release. For its keyboard key see `Selectable::GetKey`.
class Button : public CopyableComponent<Button, Selectable> {
 public:
  Event<> OnClick;

  void OnClicked() override {
    if (CanInteract()) OnClick.Send();
  }
};

}  // namespace Pellix::inline Platform
