/*
 * Fills the speech box, the message and the bubble that scripts show. Setting parameters turns
 * string ids into texts, stores them and reports to the base class; the setup step then copies the
 * stored values into the elements, so parameters may arrive before the elements have loaded.
 * Callbacks are moved out of their fields before they run, which limits each to one call and lets
 * it install a successor.
 */
#include "screens/base/dialog_screens.h"

#include <utility>

#include "game/game_service.h"
#include "platform/rendering/screen.h"
#include "ui/widgets/text_manager.h"

namespace Vantor {

void GameDialogScreen::SetParams(bool tap_to_continue, std::string_view title_id,
                                 std::string_view body_id, std::string_view graphic_id,
                                 const DialogPlace& place) {
  tap_to_continue_ = tap_to_continue;
  title_text_ = GetTextOrNothing(title_id);
  body_text_ = GetTextOrNothing(body_id);
  graphic_id_ = graphic_id;
  place_ = place;
  OnParamsSet();
}

void GameDialogScreen::SetUpElements() {
  const FueTextDialogElements& elements = GetElements();
  IElement& box = elements.GetFueDialogElement();
  box.SetAnimatorBool("HasThumb", !graphic_id_.empty());
  box.SetAnimatorTrigger(ANIMATION_TRIGGER_SHOW);
  box.SetAnimatorBool("TapToContinue", tap_to_continue_);
  elements.GetTapToContinueLabel().SetText(GetText(StringId::OBF_TAP_TO_CONTINUE));
  ShowPortrait(graphic_id_, {&elements.GetThumbImage()});
  // Without a graphic the label keeps its former text, as `HasThumb` is false then.
  if (!graphic_id_.empty()) elements.GetTitleLabel().SetText(title_text_);
  elements.GetBodyLabel().SetText(body_text_);
  box_.Place(box, place_);
  // Restarts with each setup, so a touch meant for the previous text doesn't count as a reaction
  // to this one.
  reaction_time_.Start();
}

// A hidden box counts as noticed. A visible one doesn't until it is set up and its reaction time
// was over when the touch began.
bool GameDialogScreen::WasNoticedAtTouch() const {
  return !IsVisible() || (IsSetUp() && reaction_time_.WasOverAtTouch());
}

void GameDialogScreen::CacheText(std::string_view title_id, std::string_view body_id) const {
  if (!IsInstantiated()) return;
  TextManager& texts = *GameService::Get().TextManager;
  if (!title_id.empty()) texts.CacheText(GetText(title_id), GetElements().GetTitleLabel());
  if (!body_id.empty()) texts.CacheText(GetText(body_id), GetElements().GetBodyLabel());
}

void GameDialogScreen::AnimateOut(std::function<void()> on_animated_out) {
  // Stored before the timer check, so a later call replaces the callback but doesn't extend the
  // wait: with calls at 0 and 0.6 seconds, the second callback runs at 1 second. The timer also
  // runs without loaded elements, so the caller still gets its call.
  on_animated_out_ = std::move(on_animated_out);
  if (IsInstantiated()) {
    GetElements().GetFueDialogElement().SetAnimatorTrigger(ANIMATION_TRIGGER_HIDE);
    GetElements().GetFueDialogElement().SetAnimatorBool("TapToContinue", false);
  }
  if (out_timer_.IsRunning()) return;
  out_timer_.Start(ANIMATION_TIME, [this] {
    if (const auto callback = std::exchange(on_animated_out_, nullptr)) callback();
  });
}

void GameDialogScreen::OnVisibilityChanged() {
  if (IsVisible()) AnnounceOpening();
}

void GenericDialogScreen::SetParams(std::function<void()> on_confirm, std::string_view title_id,
                                    std::string_view body_id, std::string_view button_id,
                                    std::string_view graphic_id, bool is_small) {
  on_confirm_ = std::move(on_confirm);
  title_text_ = GetTextOrNothing(title_id);
  body_text_ = GetTextOrNothing(body_id);
  button_text_ = GetTextOrNothing(button_id);
  graphic_id_ = graphic_id;
  is_small_ = is_small;
  OnParamsSet();
}

void GenericDialogScreen::OnVisibilityChanged() {
  // The navigation bar updates its counters after this dialog, as after a popup.
  SendClientEvent(IsVisible() ? EventId::PopupOpened : EventId::PopupClosed);
}

// Without a button, only `is_small_` decides. With one, a graphic takes precedence over the title:
// title, button and graphic give "graphic"; without the graphic they give "text", and without the
// title too, "textNoTitle".
const char* GenericDialogScreen::GetLayout() const {
  if (button_text_.empty()) return is_small_ ? "msgGraphicSmall" : "msgGraphic";
  if (!graphic_id_.empty()) return "graphic";
  return title_text_.empty() ? "textNoTitle" : "text";
}

void GenericDialogScreen::SetUpElements() {
  const DialogElements& e = GetElements();
  e.GetDialogElement().SetAnimatorTrigger(GetLayout());
  ShowPortrait(graphic_id_, {&e.GetDialogGraphicGraphicContentItemGenericImage(),
                             &e.GetDialogMsgGraphicItemGenericImage(),
                             &e.GetDialogMsgGraphicSmallItemGenericImage()});
  // Every layout has its own labels and buttons. All are filled, whichever layout the trigger
  // selects, so nothing here depends on `GetLayout`, and no layout keeps the text of an earlier
  // message.
  const auto fill = [](const std::string& text, std::initializer_list<ILabel*> labels) {
    for (ILabel* label : labels) label->SetText(text);
  };
  fill(title_text_, {&e.GetGraphicTitleLabel(), &e.GetTextTitleLabel()});
  fill(body_text_, {&e.GetGraphicBodyLabel(), &e.GetDialogTextTextContentTextBodyLabel(),
                    &e.GetDialogTextNoTitleTextNoTitleContentTextBodyLabel(),
                    &e.GetDialogMsgGraphicMsgGraphicBodyLabel(),
                    &e.GetDialogMsgGraphicSmallMsgGraphicBodyLabel()});
  fill(button_text_,
       {&e.GetGraphicConfirmLabel(), &e.GetTextConfirmLabel(), &e.GetTextNoTitleConfirmLabel()});
  for (IButton* button : {&e.GetGraphicConfirmButton(), &e.GetTextConfirmButton(),
                          &e.GetTextNoTitleConfirmButton()}) {
    button->OnClick = [this] { Confirm(); };
  }
}

// Shared by the three buttons and the back button. After the first press it does nothing until
// `SetParams` brings a new callback.
void GenericDialogScreen::Confirm() {
  if (const auto callback = std::exchange(on_confirm_, nullptr)) callback();
}

bool GenericDialogScreen::OnBackButton() {
  if (button_text_.empty()) return false;
  // Before the setup the press still returns true, but it doesn't confirm a message whose elements
  // aren't filled yet.
  if (IsSetUp()) Confirm();
  return true;
}

// Both axes scale with the height, so the distance from the middle doesn't depend on the window's
// width. At a height of 750, {0.2, 0.7} gives {150, 150}: 0.2 * 750 and (0.7 - 0.5) * 750.
Vector2 GenericInfoScreen::GetCanvasPosition(Vector2 relative_position) {
  const auto height = static_cast<float>(Screen::GetHeight());
  return {relative_position.X * height, (relative_position.Y - 0.5F) * height};
}

void GenericInfoScreen::SetParams(std::string_view body_id, std::string_view graphic_id) {
  body_text_ = GetTextOrNothing(body_id);
  graphic_id_ = graphic_id;
  OnParamsSet();
}

void GenericInfoScreen::SetScreenPosition(Vector2 relative_position) {
  // Kept until the elements are set up; `SetUpElements` then applies it through `Move`.
  pending_position_ = relative_position;
  if (IsSetUp()) Move();
}

void GenericInfoScreen::SetUpElements() {
  constexpr int kTextContent = 1;
  const FueDialogElements& elements = GetElements();
  ShowPortrait(graphic_id_, {&elements.GetIconImage(), &elements.GetIconAndTextIconImage()});
  elements.GetTextLabel().SetText(body_text_);
  elements.GetIconAndTextTextLabel().SetText(body_text_);
  elements.GetFueDialogImage().SetAnimatorInteger("content", kTextContent);
  Move();
}

void GenericInfoScreen::Move() {
  // A position is used up by one move. A later `SetParams` without a new position therefore leaves
  // the bubble where it is.
  if (!pending_position_) return;
  const Vector2 pixels = GetCanvasPosition(*std::exchange(pending_position_, std::nullopt));
  GetElements().GetFueDialogImage().SetScreenPosition({pixels.X, pixels.Y, 0});
}

}  // namespace Vantor
