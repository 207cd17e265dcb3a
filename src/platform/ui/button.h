#pragma once

#include "platform/ui/callback_list.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

/// Tells when it is clicked: pressed and released in the same place, or pressed by a letter's key.
class Button : public CopyableComponent<Button, Selectable> {
 public:
  Event<> OnClick;

  void OnClicked() override {
    if (CanInteract()) OnClick.Send();
  }
};

}  // namespace Pellix::inline Platform
