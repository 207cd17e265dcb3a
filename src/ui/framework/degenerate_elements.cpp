/*
 * Provides user interface elements without any visuals, so that code written against the element
 * interfaces can run where nothing is drawn. Most setters just store a value for the matching
 * getter, while purely visual or interactive calls do nothing. The factory at the end picks the
 * class for an element type and ignores the scene object it is given. Textures, sprites and
 * template instances are still real objects, so replacing and cleaning them up follows ownership
 * rules here too.
 */
#include "ui/framework/degenerate_elements.h"

#include <utility>

#include "platform/ui/label.h"
#include "platform/ui/sprite.h"
#include "ui/framework/generated_elements.h"

namespace Pellix::inline UI::inline Elements {

namespace {

// Reported as the color of labels, sprites and input selections until one is set.
constexpr Color kNoColor = {0, 0, 0, 0};

// Stores `next` and returns what was shown before. Setting the same object again does not destroy
// it, even with `destroy_current`, because it is still in use. When the former object was
// destroyed, callers must not use the returned reference.
template <class T>
Ref<T> ReplaceShown(Ref<T>& shown, const Ref<T>& next, bool destroy_current) {
  if (destroy_current && shown != next) Destroy(shown);
  return std::exchange(shown, next);
}

// These states only affect how a button looks, so they are not remembered.
class DegenerateButton final : public DegenerateElement<IButton> {
 public:
  using DegenerateElement::DegenerateElement;

  void ToggleHighlight(bool) override {}
  void TogglePressedState(bool) override {}
  void ToggleVisuallyDisabledState(bool) override {}
  void LockLabelTextColor(bool) override {}
};

class DegenerateLabel final : public DegenerateElement<ILabel> {
 public:
  using DegenerateElement::DegenerateElement;

  // The reference is to the member, so its content changes with the next `SetText`. Copy the text
  // to keep it.
  const std::string& GetText() const override { return text_; }
  void SetText(std::string_view text) override { text_ = text; }
  Color GetColor() const override { return color_; }
  void SetColor(const Color& color) override { color_ = color; }
  TextAnchor GetAlignment() const override { return settings_.Alignment; }
  void SetAlignment(TextAnchor alignment) override { settings_.Alignment = alignment; }
  int GetFontSize() const override { return settings_.FontSize; }
  void SetFontSize(int size) override { settings_.FontSize = size; }
  int GetResizeTextMinSize() const override { return settings_.ResizeMinSize; }
  void SetResizeTextMinSize(int size) override { settings_.ResizeMinSize = size; }
  int GetResizeTextMaxSize() const override { return settings_.ResizeMaxSize; }
  void SetResizeTextMaxSize(int size) override { settings_.ResizeMaxSize = size; }
  // Returns default settings, independent of the values stored through the setters above.
  TextGenerationSettings GetTextGenerationSettings() const override { return {}; }

 private:
  std::string text_;
  Color color_ = kNoColor;
  TextGenerationSettings settings_;
};

// Shared by plain sprite images and progress images, which differ only in their interface and the
// fill amount. The accessors are final, so a derived class can add state but not change how
// sprites are replaced.
template <class Interface>
class DegenerateSpriteImage : public DegenerateElement<Interface> {
 public:
  using DegenerateElement<Interface>::DegenerateElement;

  Ref<Sprite> GetSprite() const final { return sprite_; }
  Ref<Sprite> SetSprite(const Ref<Sprite>& sprite, bool destroy_current) final {
    return ReplaceShown(sprite_, sprite, destroy_current);
  }
  Color GetColor() const final { return color_; }
  void SetColor(const Color& color) final { color_ = color; }
  // There is no material without a renderer, so callers have to cope with null.
  Ref<Material> GetMaterial() const final { return nullptr; }

 private:
  Ref<Sprite> sprite_;
  Color color_ = kNoColor;
};

class DegenerateProgressImage final : public DegenerateSpriteImage<IProgressImage> {
 public:
  using DegenerateSpriteImage::DegenerateSpriteImage;

  float GetFillAmount() const override { return fill_amount_; }
  // The amount is not clamped: 1.5 is read back as 1.5.
  void SetFillAmount(float amount) override { fill_amount_ = amount; }

 private:
  float fill_amount_ = 0;
};

class DegenerateTextureImage final : public DegenerateElement<ITextureImage> {
 public:
  using DegenerateElement::DegenerateElement;

  // `GeometryControl` compares this with its own texture to decide whether to replace it, and
  // reads it once to restore it later. The texture therefore has to be kept although nothing shows
  // it.
  Ref<Texture> GetTexture() const override { return texture_; }
  Ref<Texture> SetTexture(const Ref<Texture>& texture, bool destroy_current) override {
    return ReplaceShown(texture_, texture, destroy_current);
  }

 private:
  Ref<Texture> texture_;
};

class DegenerateInputField final : public DegenerateElement<IInputField> {
 public:
  using DegenerateElement::DegenerateElement;

  const std::string& GetText() const override { return text_; }
  void SetText(std::string_view text) override { text_ = text; }
  Color GetSelectionColor() const override { return selection_color_; }
  void SetSelectionColor(const Color& color) override { selection_color_ = color; }
  bool ShouldHideMobileInput() const override { return hides_mobile_input_; }
  void SetShouldHideMobileInput(bool hide) override { hides_mobile_input_ = hide; }
  // `Activate` has no effect on this, so code that waits for the focus would wait forever.
  bool IsFocused() const override { return false; }
  void Activate() override {}
  void Deactivate() override {}

 private:
  std::string text_;
  Color selection_color_ = kNoColor;
  bool hides_mobile_input_ = false;
};

// Stores the four values independently of each other. The position is neither limited to the range
// nor snapped to ticks: with a range of 0 to 10, a position of 12 is read back as 12. Until the
// limits are set, the range is empty, so dividing by its length would fail.
class DegenerateSlider final : public DegenerateElement<ISlider> {
 public:
  using DegenerateElement::DegenerateElement;

  float GetThumbPosition() const override { return position_; }
  void SetThumbPosition(float position) override { position_ = position; }
  float GetThumbPositionMin() const override { return min_; }
  void SetThumbPositionMin(float min) override { min_ = min; }
  float GetThumbPositionMax() const override { return max_; }
  void SetThumbPositionMax(float max) override { max_ = max; }
  int GetSnapTickCount() const override { return tick_count_; }
  void SetSnapTickCount(int count) override { tick_count_ = count; }

 private:
  float position_ = 0;
  float min_ = 0;
  float max_ = 0;
  int tick_count_ = 0;
};

class DegenerateTemplate final : public DegenerateElement<ITemplateSlot> {
 public:
  using DegenerateElement::DegenerateElement;

  void CleanUp() override {
    // The nested elements are cleaned up before the slot itself. There is no instance if the
    // template was never instantiated.
    if (instance_) instance_->DestroyElements();
    DegenerateElement::CleanUp();
  }
  void Instantiate(std::unique_ptr<GeneratedElements> instance) override {
    // The first instance stays for the life of the slot. A later one is deleted on return, because
    // the parameter owns it, so callers should use `GetInstance` rather than keep a pointer to
    // what they passed.
    if (!instance_) instance_ = std::move(instance);
  }
  // The slot keeps ownership. Null before `Instantiate`.
  GeneratedElements* GetInstance() const override { return instance_.get(); }

 private:
  std::unique_ptr<GeneratedElements> instance_;
};

// Without a layout, items have no size and nothing scrolls, so sizes, positions and velocity are
// zero whatever the list contains. Code that divides by an item's width or height must expect 0.
// Only the fixed row count is remembered.
class DegenerateListBox final : public DegenerateElement<IListBox> {
 public:
  using DegenerateElement::DegenerateElement;

  float GetItemWidth() const override { return 0; }
  float GetItemHeight() const override { return 0; }
  float GetItemSpacingX() const override { return 0; }
  float GetItemSpacingY() const override { return 0; }
  int GetFixedRowCount() const override { return fixed_row_count_; }
  void SetFixedRowCount(int count) override { fixed_row_count_ = count; }
  bool IsHorizontal() const override { return false; }
  bool IsVertical() const override { return false; }
  Vector2 GetScrollPosition() const override { return {}; }
  Vector2 GetVelocity() const override { return {}; }
  void ScrollTo(float, float) override {}
  void ResetScrollPosition() override {}
  Vector2 ScrollPositionOfItemAt(int) const override { return {}; }

 private:
  // Items have no parent object in the scene, and `OnItemsChanged` has nothing to arrange.
  Ref<SceneObject> GetContent() const override { return nullptr; }
  void OnItemsChanged() override {}

  int fixed_row_count_ = 0;
};

}  // namespace

// The object is unused and may be null. A new element type needs a case here; the switch has no
// default, so that compilers can warn about a missing one.
std::unique_ptr<IElement> DegenerateElementFactory::CreateElement(const Ref<SceneObject>&,
                                                                  ElementType type) {
  switch (type) {
    case ElementType::Element:
      return std::make_unique<DegenerateElement<>>(type);
    case ElementType::Button:
      return std::make_unique<DegenerateButton>(type);
    case ElementType::InputField:
      return std::make_unique<DegenerateInputField>(type);
    case ElementType::Label:
      return std::make_unique<DegenerateLabel>(type);
    case ElementType::ListBox:
      return std::make_unique<DegenerateListBox>(type);
    case ElementType::ProgressImage:
      return std::make_unique<DegenerateProgressImage>(type);
    case ElementType::Slider:
      return std::make_unique<DegenerateSlider>(type);
    case ElementType::SpriteImage:
      return std::make_unique<DegenerateSpriteImage<ISpriteImage>>(type);
    case ElementType::Template:
      return std::make_unique<DegenerateTemplate>(type);
    case ElementType::TextureImage:
      return std::make_unique<DegenerateTextureImage>(type);
  }
  // Reached only by a value that has no case above.
  throw Exception("Unknwon element type: " + EnumTable<ElementType>::GetName(type));
}

// The factory owns the element, so the reference must not be used after the factory is gone. Each
// call adds another element, even for the same object, so callers should keep the result instead
// of asking again.
IElement& DegenerateElementFactory::CreateElementSlowly(const Ref<SceneObject>& object) {
  return *unnamed_.emplace_back(CreateElement(object, ElementType::Element));
}

}  // namespace Pellix::inline UI::inline Elements
