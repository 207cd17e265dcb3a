#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// Base of the dialogs that scripts take from a pool. Their parameters, their elements and the
/// portraits come in any order; `SetUpElements` runs whenever all three are there.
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
  /// Nobody for an empty uid.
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

/// Where a speech box stands, in heights of the screen.
struct DialogPlace {
  /// May be null.
  Ref<IElement> RelativeElement = {};
  /// Offset from that element, or from the middle of the screen. Without an element, zero stands
  /// for the template's own position.
  Vector2 Position = {};
  /// Zero stands for the template's.
  Vector2 Size = {};
};

/// Moves a speech box, and remembers how its template had it.
class DialogBox {
 public:
  void Place(IElement& box, const DialogPlace& place);

 private:
  struct Default {
    Vector2 Position;  // From its anchor, so that it also holds in a window of another shape.
    Vector2 Size;
  };

  std::optional<Default> default_;  // In units of the canvas.
};

}  // namespace Vantor
