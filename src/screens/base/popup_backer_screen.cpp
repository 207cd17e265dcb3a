#include "screens/base/popup_backer_screen.h"

#include "ui/widgets/ui_utils.h"

namespace Vantor {

void PopupBackerScreen::OnGameScreenLoaded() {
  const TemplatePopupElements& elements = GetElements();
  elements.GetPopupTitle2RowElement().SetVisible(false);
  elements.GetScrimButton().OnClick = [this] {
    if (reaction_time_.WasOverAtTouch()) AskToClose();
  };
  elements.GetCloseButton().OnClick = [this] {
    AskToClose();
    SendClientEvent(EventId::PopupCloseButtonClicked);
  };
}

void PopupBackerScreen::AskToClose() const {
  // `OnClose` stays set, since the popup may refuse to close this time. Closing calls `Release`.
  if (const auto on_close = OnClose) on_close();
}

void PopupBackerScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  reaction_time_.Start();
  StartRoutine(AnnounceLater());
}

Routine PopupBackerScreen::AnnounceLater() {
  // Tutorials point at the buttons, which have no positions before the next frame.
  co_await NextFrame();
  AnnounceOpening();
}

void PopupBackerScreen::Show(const PopupFrame& frame) {
  if (!IsInstantiated()) return;
  const TemplatePopupElements& elements = GetElements();
  elements.GetPopupElement().SetVisible(frame.HasPanel);
  elements.GetBlurImage().SetVisible(frame.HasPanel);
  elements.GetCloseButton().SetVisible(frame.HasCloseButton);

  elements.GetPopupTitleLabel().SetText(frame.Title);
  const bool has_icon = !frame.TitleIcon.empty();
  elements.GetIconElement().SetVisible(has_icon);
  elements.GetIconImage().SetVisible(has_icon);
  if (has_icon) UIUtils::SetSprite(frame.TitleIcon, elements.GetIconImage());

  const bool has_back = frame.OnBack != nullptr;
  elements.GetBackButton().OnClick = frame.OnBack;
  elements.GetBackButton().SetVisible(has_back);
  elements.GetPopupTitleBackLabel().SetVisible(has_back);
  if (has_back) elements.GetPopupTitleBackLabel().SetText(GetText(StringId::BACK));

  GetButton(elements.GetInfoPopupTemplate().GetInstance()).OnClick = frame.OnInfo;
  elements.GetInfoPopupTemplate().SetVisible(frame.OnInfo != nullptr);
}

void PopupBackerScreen::SetSizeAnimation(int size) {
  if (!IsInstantiated()) return;
  GetElements().GetRootElement().SetAnimatorInteger(PopupScreenConstants::ANIM_PARAM_SIZE, size);
}

void PopupBackerScreen::SetVisibilityAnimation(bool visible) {
  if (!IsInstantiated()) return;
  IElement& root = GetElements().GetRootElement();
  root.ResetAnimatorTrigger(visible ? "hideSkrim" : "showSkrim");
  root.SetAnimatorTrigger(visible ? "showSkrim" : "hideSkrim");
}

void PopupBackerScreen::Release() {
  OnClose = nullptr;
  Show({});
}

}  // namespace Vantor
