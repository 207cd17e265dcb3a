#pragma once

#include "platform/ui/callback_list.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

/// Sends `OnClick` when clicked by a touch or by its key, see `Selectable::GetKey`.
class Button : public CopyableComponent<Button, Selectable> {
 public:
  Event<> OnClick;

  void OnClicked() override {
    if (CanInteract()) OnClick.Send();
  }
};

}  // namespace Pellix::inline Platform
