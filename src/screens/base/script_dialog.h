#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// Base of the dialogs that scripts take from a pool. Their parameters, elements and portraits may
/// arrive in any order; `SetUpElements` is called whenever all three are there.
template <class T>
class ScriptDialog : public GameScreen<T> {
 protected:
  /// Empty for an empty id.
  static std::string GetTextOrNothing(std::string_view id) {
    return id.empty() ? "" : GameScreenBase::GetText(id);
  }

  void OnParamsSet() {
    has_params_ = true;
    TrySetUpElements();
  }
  bool IsSetUp() const { return has_params_ && this->IsInstantiated() && sprites_.IsReady(); }
  /// Hides `images` if the uid is empty.
  void ShowPortrait(std::string_view character_uid, std::initializer_list<ISpriteImage*> images) {
    for (ISpriteImage* image : images) image->SetVisible(!character_uid.empty());
    if (character_uid.empty()) return;
    const Ref<Sprite> portrait = sprites_.GetCharacterSprite(character_uid);
    for (ISpriteImage* image : images) sprites_.SetSprite(*image, portrait);
  }

  void OnGameScreenLoaded() override { TrySetUpElements(); }
  void OnGameScreenUnloaded() override { sprites_.ResetSprites(); }

 private:
  virtual void SetUpElements() = 0;

  void TrySetUpElements() {
    if (IsSetUp()) SetUpElements();
  }

  bool has_params_ = false;
  SpriteHelper sprites_{[this] { TrySetUpElements(); }};
};

/// The position and size of a speech box, in multiples of the screen's height.
struct DialogPlace {
  /// May be null.
  Ref<IElement> RelativeElement = {};
  /// Offset from `RelativeElement`. If that is null: from the middle of the screen; zero then means
  /// the template's own position.
  Vector2 Position = {};
  /// Zero for the template's own size.
  Vector2 Size = {};
};

/// Places a speech box, and remembers its template's position and size.
class DialogBox {
 public:
  void Place(IElement& box, const DialogPlace& place);

 private:
  struct Default {
    Vector2 Position;  // From its anchor, so that it also fits after the window is resized.
    Vector2 Size;
  };

  std::optional<Default> default_;  // In units of the canvas.
};

}  // namespace Vantor
