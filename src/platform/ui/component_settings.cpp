/*
 * Registers the components of the user interface, each with the names by which content can set its
 * properties. SettingOf ties a name straight to a setter or member, while the Apply functions
 * handle values that need a step in between and return whether they could use the text. Tables of
 * shared settings go into Register as a third argument, next to a type's own list.
 * RegisterUiComponents is the entry point and runs the four groups. Content is written against
 * these names, so renaming one breaks the content that uses it.
 */
#include "platform/ui/component_settings.h"

#include "platform/blueprints/component_types.h"
#include "platform/input/key_code.h"
#include "platform/rendering/camera.h"
#include "platform/text/text.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/shadow.h"
#include "platform/ui/slider.h"

namespace Pellix::inline Platform {

namespace {

// Reads one member into a copy of the control's ColorBlock and sets the whole block, so the change
// goes through SetColors and the other members keep their values. Text that can't be read leaves
// the control untouched. The cast is unchecked, so list this only for types derived from
// Selectable.
template <auto Member>
bool ApplyColorBlock(Component& component, const SettingValue& text) {
  auto& control = static_cast<Selectable&>(component);
  ColorBlock colors = control.GetColors();
  if (!text.Read(colors.*Member)) return false;
  control.SetColors(colors);
  return true;
}

/// The text is four widths: left, right, top and bottom.
bool ApplyPadding(Component& component, const SettingValue& text) {
  Vector4 widths;
  if (!text.Read(widths)) return false;
  // Both horizontal widths come first, so 8, 8, 4, 2 means 8 at the left and right, 4 at the top
  // and 2 at the bottom.
  static_cast<LayoutGroup&>(component).Margins = {widths.X, widths.Y, widths.Z, widths.W};
  return true;
}

bool ApplyKey(Component& component, const SettingValue& text) {
  // 0 means that the name is unknown; the control then keeps its key and the setting counts as
  // failed. Testing for above 0 also turns away a single byte beyond ASCII, which is negative
  // where `char` is signed.
  const int key = FindKey(text.Text);
  if (key > 0) static_cast<Selectable&>(component).SetKey(key);
  return key > 0;
}

/// Fonts ship with the program, not in bundles.
bool ApplyFont(Component& component, const SettingValue& text) {
  static_cast<Label&>(component).SetFont(Font::Find(text.Text));
  return true;
}

// Shared by the graphics that are registered below with this table: Image, RawImage and Label.
constexpr ComponentSetting kGraphicSettings[] = {
    SettingOf<&Graphic::SetColor>("Color"), SettingOf<&Graphic::SetMaterial>("Material"),
    SettingOf<&Graphic::SetRaycastTarget>("RaycastTarget")};

// The colour entries each change one member of the same block, so NormalColor and FadeSeconds can
// be given in either order: the later one starts from the block that the earlier one left. Key has
// its own function because content writes a name where SetKey takes a code.
constexpr ComponentSetting kSelectableSettings[] = {
    SettingOf<&Selectable::SetInteractable>("Interactable"),
    {"Key", ApplyKey},
    SettingOf<&Selectable::SetFace>("Face"),
    SettingOf<&Selectable::PressSound>("PressSound"),
    SettingOf<&Selectable::TakesHeldPresses>("TakesHeldPresses"),
    {"NormalColor", ApplyColorBlock<&ColorBlock::Normal>},
    {"HighlightedColor", ApplyColorBlock<&ColorBlock::Highlighted>},
    {"PressedColor", ApplyColorBlock<&ColorBlock::Pressed>},
    {"DisabledColor", ApplyColorBlock<&ColorBlock::Disabled>},
    {"ColorMultiplier", ApplyColorBlock<&ColorBlock::Multiplier>},
    {"FadeSeconds", ApplyColorBlock<&ColorBlock::FadeSeconds>}};

// Padding is cast to LayoutGroup without a check, so this table fits only types derived from it,
// such as GridLayout and LineLayout.
constexpr ComponentSetting kGroupSettings[] = {{"Padding", ApplyPadding},
                                               SettingOf<&LayoutGroup::Alignment>("Alignment"),
                                               SettingOf<&LayoutGroup::FitsWidth>("FitsWidth"),
                                               SettingOf<&LayoutGroup::FitsHeight>("FitsHeight")};

void RegisterCanvases() {
  ComponentType::Register<Canvas>(
      "Canvas",
      {SettingOf<&Canvas::SetRenderMode>("RenderMode"), SettingOf<&Canvas::SetCamera>("Camera"),
       SettingOf<&Canvas::SetSortingOrder>("SortingOrder"),
       SettingOf<&Canvas::SetSortingLayerId>("SortingLayerId"),
       SettingOf<&Canvas::SetOverridesSorting>("OverridesSorting")});
  ComponentType::Register<CanvasScaler>(
      "CanvasScaler", {SettingOf<&CanvasScaler::SetReferenceResolution>("ReferenceResolution"),
                       SettingOf<&CanvasScaler::SetMatch>("Match")});
  ComponentType::Register<CanvasGroup>(
      "CanvasGroup", {SettingOf<&CanvasGroup::SetAlpha>("Alpha"),
                      SettingOf<&CanvasGroup::SetInteractable>("Interactable"),
                      SettingOf<&CanvasGroup::SetBlocksRaycasts>("BlocksRaycasts")});
  // Has nothing to set, but must be registered so that blueprints can name it.
  ComponentType::Register<GraphicRaycaster>("GraphicRaycaster", {});
  ComponentType::Register<EventSystem>(
      "EventSystem", {SettingOf<&EventSystem::SetDragThreshold>("DragThreshold")});
  ComponentType::Register<PointerInputModule>("PointerInputModule", {});
}

void RegisterGraphics() {
  ComponentType::Register<Image>(
      "Image",
      {SettingOf<&Image::SetSprite>("Sprite"), SettingOf<&Image::SetFillAmount>("FillAmount"),
       SettingOf<&Image::SetFillMethod>("FillMethod"), SettingOf<&Image::SetFit>("Fit"),
       SettingOf<&Image::SetOutset>("Outset"), SettingOf<&Image::SetRounding>("Rounding")},
      kGraphicSettings);
  ComponentType::Register<RawImage>("RawImage", {SettingOf<&RawImage::SetTexture>("Texture")},
                                    kGraphicSettings);
  ComponentType::Register<Label>("Label",
                                 {{"Font", ApplyFont},
                                  SettingOf<&Label::SetText>("Text"),
                                  SettingOf<&Label::SetFontSize>("FontSize"),
                                  SettingOf<&Label::SetBestFit>("BestFit"),
                                  SettingOf<&Label::SetResizeMinSize>("ResizeMinSize"),
                                  SettingOf<&Label::SetResizeMaxSize>("ResizeMaxSize"),
                                  SettingOf<&Label::SetAlignment>("Alignment"),
                                  SettingOf<&Label::SetMarkup>("Markup"),
                                  SettingOf<&Label::SetWraps>("Wraps")},
                                 kGraphicSettings);
  // Color is bound to Shadow's own setter; without the graphic table, content can give it neither
  // Material nor RaycastTarget.
  ComponentType::Register<Shadow>(
      "Shadow", {SettingOf<&Shadow::SetColor>("Color"), SettingOf<&Shadow::SetOffsets>("Offsets")});
  ComponentType::Register<Mask>("Mask", {SettingOf<&Mask::SetOutset>("Outset")});
}

void RegisterControls() {
  ComponentType::Register<Button>("Button", {}, kSelectableSettings);
  ComponentType::Register<Slider>(
      "Slider",
      {SettingOf<&Slider::SetMin>("Min"), SettingOf<&Slider::SetMax>("Max"),
       SettingOf<&Slider::SetWholeNumbers>("WholeNumbers"), SettingOf<&Slider::SetValue>("Value"),
       SettingOf<&Slider::SetHandle>("Handle"), SettingOf<&Slider::SetFill>("Fill")},
      kSelectableSettings);
  ComponentType::Register<InputField>("InputField",
                                      {SettingOf<&InputField::SetText>("Text"),
                                       SettingOf<&InputField::SetCharacterLimit>("CharacterLimit"),
                                       SettingOf<&InputField::SetWraps>("Wraps"),
                                       SettingOf<&InputField::SetPlaceholder>("Placeholder"),
                                       SettingOf<&InputField::SetSelectionColor>("SelectionColor")},
                                      kSelectableSettings);
  // Registered without the Selectable table, so content can't give it a key, colours or a press
  // sound.
  ComponentType::Register<ScrollView>("ScrollView",
                                      {SettingOf<&ScrollView::SetHorizontal>("Horizontal"),
                                       SettingOf<&ScrollView::SetVertical>("Vertical")});
}

void RegisterLayouts() {
  ComponentType::Register<RectTransform>(
      "RectTransform", {SettingOf<&RectTransform::SetAnchorMin>("AnchorMin"),
                        SettingOf<&RectTransform::SetAnchorMax>("AnchorMax"),
                        SettingOf<&RectTransform::SetPivot>("Pivot"),
                        SettingOf<&RectTransform::SetSizeDelta>("SizeDelta"),
                        SettingOf<&RectTransform::SetAnchoredPosition>("AnchoredPosition"),
                        SettingOf<&RectTransform::SetOffsetMin>("OffsetMin"),
                        SettingOf<&RectTransform::SetOffsetMax>("OffsetMax")});
  ComponentType::Register<GridLayout>(
      "GridLayout",
      {SettingOf<&GridLayout::CellSize>("CellSize"), SettingOf<&GridLayout::Spacing>("Spacing"),
       SettingOf<&GridLayout::StartAxis>("StartAxis"),
       SettingOf<&GridLayout::Constraint>("Constraint"),
       SettingOf<&GridLayout::ConstraintCount>("ConstraintCount")},
      kGroupSettings);
  // Spacing is listed for each layout, not in the shared table, because each binds a member of its
  // own by that name.
  ComponentType::Register<LineLayout>(
      "LineLayout",
      {SettingOf<&LineLayout::Direction>("Direction"), SettingOf<&LineLayout::Spacing>("Spacing")},
      kGroupSettings);
  // Content writes Free where the member is called IsFree.
  ComponentType::Register<LayoutItem>("LayoutItem", {SettingOf<&LayoutItem::Width>("Width"),
                                                     SettingOf<&LayoutItem::Height>("Height"),
                                                     SettingOf<&LayoutItem::IsFree>("Free")});
}

}  // namespace

void RegisterUiComponents() {
  RegisterCanvases();
  RegisterGraphics();
  RegisterControls();
  RegisterLayouts();
}

// The array is a constant with static storage, so the span stays valid for the whole run.
std::span<const ComponentSetting> GetSelectableSettings() { return kSelectableSettings; }

int FindKey(std::string_view name) {
  // Makes the names independent of case; a letter gives its small form, so both A and a are 97.
  const std::string key = Text::ToLower(name);
  // A lone character stands for its own code, so the digit 5 gives 53. Empty text, unlisted names
  // such as enter, and characters of several bytes give 0.
  return key == "space"    ? ' '
         : key == "return" ? KeyCode::RETURN
         : key == "escape" ? KeyCode::ESCAPE
         : key.size() == 1 ? key[0]
                           : 0;
}

}  // namespace Pellix::inline Platform
