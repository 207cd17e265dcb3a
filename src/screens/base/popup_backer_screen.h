#pragma once

#include <functional>

#include "platform/input/reaction_time.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/template_popup_elements.h"

namespace Vantor {

/// The frame of popups: scrim, panel, title, and the buttons to close, go back and learn more.
/// Ignores calls before it has loaded; its popup repeats them then.
class PopupBackerScreen final : public GameScreen<TemplatePopupElements> {
 public:
  /// Called by the close button and the scrim.
  std::function<void()> OnClose;

  void Show(const PopupFrame& frame);
  /// `size`: one of the sizes in `PopupScreenConstants`.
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

  ReactionTime reaction_time_;
};

}  // namespace Vantor
