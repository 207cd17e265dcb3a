#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "platform/input/reaction_time.h"
#include "screens/base/script_dialog.h"
#include "ui/bindings/dialog_elements.h"
#include "ui/bindings/fue_dialog_elements.h"
#include "ui/bindings/fue_text_dialog_elements.h"

// The dialogs of tutorials and missions. Open a dialog first, then set its parameters. Texts are
// string ids, and a graphic is the uid of a character; each may be empty.

namespace Vantor {

/// A speech box.
class GameDialogScreen : public ScriptDialog<FueTextDialogElements> {
 public:
  /// The title shows only with a graphic.
  void SetParams(bool tap_to_continue, std::string_view title_id, std::string_view body_id,
                 std::string_view graphic_id, const DialogPlace& place = {});
  /// Prepares the glyphs of both texts. Does nothing before the screen has loaded.
  void CacheText(std::string_view title_id, std::string_view body_id) const;
  /// Whether the player could react to the box before the latest touch began. Always true if the
  /// box could not be loaded, so that its script can go on.
  bool WasNoticedAtTouch() const;
  /// Hides the box and calls back after a second. Another call meanwhile replaces the callback.
  void AnimateOut(std::function<void()> on_animated_out);

 private:
  void SetUpElements() override;
  void OnScreenOpened() override {}
  void OnVisibilityChanged() override;

  bool tap_to_continue_ = false;
  std::string title_text_;
  std::string body_text_;
  std::string graphic_id_;
  DialogPlace place_;
  DialogBox box_;
  ReactionTime reaction_time_;
  std::function<void()> on_animated_out_;
  TrueTimer out_timer_;
};

/// A message in the middle of the screen. Its layout depends on the parts that it has.
class GenericDialogScreen final : public ScriptDialog<DialogElements> {
 public:
  GenericDialogScreen() { covers_screens_ = true; }

  /// `on_confirm` is called at most once. `is_small` is ignored if there is a button.
  void SetParams(std::function<void()> on_confirm, std::string_view title_id,
                 std::string_view body_id, std::string_view button_id, std::string_view graphic_id,
                 bool is_small = false);
  /// Presses its button, if it has one.
  bool OnBackButton() override;

 private:
  void SetUpElements() override;
  void OnVisibilityChanged() override;
  void Confirm();
  const char* GetLayout() const;

  std::function<void()> on_confirm_;
  std::string title_text_;
  std::string body_text_;
  std::string button_text_;
  std::string graphic_id_;
  bool is_small_ = false;
};

/// A small bubble anywhere on the screen.
class GenericInfoScreen final : public ScriptDialog<FueDialogElements> {
 public:
  /// In pixels from the middle. `relative_position`: in screen heights; {0, 0.5} is the middle.
  static Vector2 GetCanvasPosition(Vector2 relative_position);

  void SetParams(std::string_view body_id, std::string_view graphic_id);
  void SetScreenPosition(Vector2 relative_position);

 private:
  void SetUpElements() override;
  void Move();

  std::string body_text_;
  std::string graphic_id_;
  std::optional<Vector2> pending_position_;
};

}  // namespace Vantor
