#pragma once

#include "platform/ui/callback_list.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

/// Sends `OnClick` when it is pressed and released again, or when its letter's key is pressed.
class Button : public CopyableComponent<Button, Selectable> {
 public:
  Event<> OnClick;

  void OnClicked() override {
    if (CanInteract()) OnClick.Send();
  }
};

}  // namespace Pellix::inline Platform
