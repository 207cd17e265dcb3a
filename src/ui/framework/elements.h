#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "ui/framework/element.h"
#include "ui/framework/list_box.h"

namespace Pellix::inline Platform {
class Material;
class Sprite;
class Texture;
enum class TextAnchor : int32_t;
struct TextGenerationSettings;
}  // namespace Pellix::inline Platform

// The kinds of elements. A callback may do anything, even replace itself or destroy its screen. It
// isn't called once its element is destroyed, so it may capture the screen's `this`. If it captures
// an object that may be destroyed before the element, bind it to that object's `Lifetime`.

namespace Pellix::inline UI::inline Elements {

class GeneratedElements;

class IButton : public IElement {
 public:
  /// Called at most once in a frame.
  std::function<void()> OnClick;
  // `OnPress` is only called while the button is enabled, `OnRelease` while its object is active.
  std::function<void()> OnPress;
  std::function<void()> OnRelease;
  /// Keeps tutorials from disabling the button. If one already has, call `SetEnabled`.
  bool IsIsolationOverridden = false;

  IButton& CloneButton() { return static_cast<IButton&>(CloneElement()); }

  // These only change the button's look.
  virtual void ToggleHighlight(bool highlight) = 0;
  virtual void TogglePressedState(bool pressed) = 0;
  virtual void ToggleVisuallyDisabledState(bool visually_disabled) = 0;
  /// If `locked`, the label keeps its colour in every state of the button.
  virtual void LockLabelTextColor(bool locked) = 0;
};

class ILabel : public IElement {
 public:
  ILabel& CloneLabel() { return static_cast<ILabel&>(CloneElement()); }

  virtual const std::string& GetText() const = 0;
  virtual void SetText(std::string_view text) = 0;
  virtual Color GetColor() const = 0;
  virtual void SetColor(const Color& color) = 0;
  virtual TextAnchor GetAlignment() const = 0;
  virtual void SetAlignment(TextAnchor alignment) = 0;
  virtual int GetFontSize() const = 0;
  virtual void SetFontSize(int size) = 0;
  // The smallest and largest font size of a label that fits its text to the space.
  virtual int GetResizeTextMinSize() const = 0;
  virtual void SetResizeTextMinSize(int size) = 0;
  virtual int GetResizeTextMaxSize() const = 0;
  virtual void SetResizeTextMaxSize(int size) = 0;
  virtual TextGenerationSettings GetTextGenerationSettings() const = 0;
};

class ISpriteImage : public IElement {
 public:
  virtual Ref<Sprite> GetSprite() const = 0;
  /// Returns the previous sprite, or null if that is destroyed. See also `UIUtils::SetSprite`,
  /// which takes a name.
  virtual Ref<Sprite> SetSprite(const Ref<Sprite>& sprite, bool destroy_current = false) = 0;
  virtual Color GetColor() const = 0;
  virtual void SetColor(const Color& color) = 0;
  virtual Ref<Material> GetMaterial() const = 0;
};

class IProgressImage : public ISpriteImage {
 public:
  IProgressImage& CloneProgressImage() { return static_cast<IProgressImage&>(CloneElement()); }

  /// 0 to 1.
  virtual float GetFillAmount() const = 0;
  virtual void SetFillAmount(float amount) = 0;
};

class ITextureImage : public IElement {
 public:
  ITextureImage& CloneTextureImage() { return static_cast<ITextureImage&>(CloneElement()); }

  virtual Ref<Texture> GetTexture() const = 0;
  /// Returns the previous texture, or null if that is destroyed.
  virtual Ref<Texture> SetTexture(const Ref<Texture>& texture, bool destroy_current = false) = 0;
};

class IInputField : public IElement {
 public:
  /// Called at the end of each edit, unless the element is destroyed.
  std::function<void(const std::string& text)> OnEndEdit;
  /// Also called when code sets the text.
  std::function<void(const std::string& text)> OnValueChanged;
  /// Called for each character that the player adds. Returns the one to insert, or 0 for none.
  std::function<char32_t(char32_t added)> OnValidateInput;

  IInputField& CloneInputField() { return static_cast<IInputField&>(CloneElement()); }

  virtual const std::string& GetText() const = 0;
  virtual void SetText(std::string_view text) = 0;
  virtual Color GetSelectionColor() const = 0;
  virtual void SetSelectionColor(const Color& color) = 0;
  virtual bool ShouldHideMobileInput() const = 0;
  virtual void SetShouldHideMobileInput(bool hide) = 0;

  /// Whether the field is being edited.
  virtual bool IsFocused() const = 0;
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
};

class ISlider : public IElement {
 public:
  /// Called whenever the thumb moves, also by code.
  std::function<void()> OnThumbDrag;
  std::function<void()> OnThumbPress;
  std::function<void()> OnThumbRelease;

  ISlider& CloneSlider() { return static_cast<ISlider&>(CloneElement()); }

  virtual float GetThumbPosition() const = 0;
  virtual void SetThumbPosition(float position) = 0;
  // When the smallest or largest position or the tick count changes, the thumb stays where it is on
  // the screen, or moves to the nearest tick.
  virtual float GetThumbPositionMin() const = 0;
  virtual void SetThumbPositionMin(float min) = 0;
  virtual float GetThumbPositionMax() const = 0;
  virtual void SetThumbPositionMax(float max) = 0;
  /// The number of positions that the thumb can have; 0 if it moves freely.
  virtual int GetSnapTickCount() const = 0;
  virtual void SetSnapTickCount(int count) = 0;
};

/// A place in a template that another template fills.
class ITemplateSlot : public IElement {
 public:
  /// Fills the slot. Does nothing if the slot is already filled.
  virtual void Instantiate(std::unique_ptr<GeneratedElements> instance) = 0;
  /// Null in a spare slot, which is never filled.
  virtual GeneratedElements* GetInstance() const = 0;
};

/// A slot, typed by the binding of the template that fills it. Small; pass it by value.
template <class T>
class ITemplate {
 public:
  explicit ITemplate(IElement& slot) : slot_(static_cast<ITemplateSlot*>(&slot)) {}

  T& GetInstance() const {
    GeneratedElements* instance = slot_->GetInstance();
    if (!instance) throw InvalidOperationException(slot_->GetName() + " is marked as spare");
    return static_cast<T&>(*instance);
  }
  /// The slot itself.
  IElement& GetElement() const { return *slot_; }
  bool IsVisible() const { return slot_->IsVisible(); }
  void SetVisible(bool visible) const { slot_->SetVisible(visible); }

 private:
  ITemplateSlot* slot_;
};

}  // namespace Pellix::inline UI::inline Elements
