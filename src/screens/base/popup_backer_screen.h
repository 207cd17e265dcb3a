#pragma once

#include <functional>

#include "screens/base/popup_screen.h"
#include "ui/bindings/template_popup_elements.h"

namespace Vantor {

/// The frame of popups: scrim, panel, title, and the buttons to close, go back and learn more. It
/// ignores what it is told before it has loaded; its popup tells it all again then.
class PopupBackerScreen final : public GameScreen<TemplatePopupElements> {
 public:
  /// For the close button and the scrim.
  std::function<void()> OnClose;

  void Show(const PopupFrame& frame);
  /// One of `PopupScreenConstants`.
  void SetSizeAnimation(int size);
  /// Fades the scrim in or out.
  void SetVisibilityAnimation(bool visible);
  /// Forgets the callbacks of its popup.
  void Release();

 private:
  void OnGameScreenLoaded() override;
  void OnScreenOpened() override {}
  void OnVisibilityChanged() override;

  Routine AnnounceLater();
  void AskToClose() const;
};

}  // namespace Vantor
