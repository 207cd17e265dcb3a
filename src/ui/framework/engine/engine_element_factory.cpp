/*
 * Turns scene objects into elements. `CreateElement` is told the kind and picks the class, whose
 * constructor throws if the object lacks the needed component. `CreateElementSlowly` has to find
 * the kind itself, but first looks for an element that the object already has. Both make buttons
 * through the virtual `CreateButton`, so a derived factory can replace them.
 */
#include "ui/framework/engine/engine_element_factory.h"

#include "core/utils/engine_utils.h"
#include "ui/framework/engine/engine_controls.h"
#include "ui/framework/engine/engine_graphics.h"
#include "ui/framework/engine/engine_list_box.h"
#include "ui/framework/generated_elements.h"

namespace Pellix::inline UI::inline Elements {

namespace {

// A slot that owns at most one instance of a template and shows the instance's first element as
// its child.
class EngineTemplate final : public EngineElement<ITemplateSlot> {
 public:
  using EngineElement::EngineElement;

  void CleanUp() override {
    // The instance goes first, while the slot is still alive. `instance_` stays set, so
    // `Instantiate` has no effect afterwards either.
    if (instance_) instance_->DestroyElements();
    EngineElement::CleanUp();
  }
  void Instantiate(std::unique_ptr<GeneratedElements> instance) override {
    // The first instance stays. A later one is destroyed on return, because the parameter owns it.
    if (instance_) return;
    instance_ = std::move(instance);
    // An image on the slot is only a placeholder.
    Platform::Destroy(GetSceneObject()->Get<Image>());
    AddChildElement(instance_->GetElement(0));
    // `AddChildElement` keeps the local placement from before, so the position is reset after the
    // move.
    EngineUtils::ResetUIPosition(instance_->GetRoot());
  }
  GeneratedElements* GetInstance() const override { return instance_.get(); }

 private:
  std::unique_ptr<GeneratedElements> instance_;
};

}  // namespace

std::unique_ptr<IElement> EngineElementFactory::CreateElement(const Ref<SceneObject>& object,
                                                              ElementType type) {
  switch (type) {
    case ElementType::Element:
      return std::make_unique<EngineElement<IElement>>(object, *this, type);
    case ElementType::Button:
      return CreateButton(object);
    case ElementType::InputField:
      return std::make_unique<EngineInputField>(object, *this);
    case ElementType::Label:
      return std::make_unique<EngineLabel>(object, *this, type);
    case ElementType::ListBox:
      return std::make_unique<EngineListBox>(object, *this);
    case ElementType::ProgressImage:
      return std::make_unique<EngineProgressImage>(object, *this, type);
    case ElementType::Slider:
      return std::make_unique<EngineSlider>(object, *this);
    case ElementType::SpriteImage:
      return std::make_unique<EngineSpriteImage<ISpriteImage>>(object, *this, type);
    case ElementType::Template:
      return std::make_unique<EngineTemplate>(object, *this, type);
    case ElementType::TextureImage:
      return std::make_unique<EngineTextureImage>(object, *this, type);
  }
  // Reached by values without a case above.
  throw Exception("Unknwon element type: " + EnumTable<ElementType>::GetName(type));
}

IElement& EngineElementFactory::CreateElementSlowly(const Ref<SceneObject>& object) {
  // Keeps one element per object, so state and callbacks on the known element stay in use.
  if (const Ref<IElement> known = ElementLink::Find(*object)) return *known;
  // The button is tested first, so an object that is also a list box becomes a button. Other
  // kinds, such as labels and sliders, aren't recognised and become plain elements.
  const ElementType type = object->Get<Button>()            ? ElementType::Button
                           : EngineUtils::IsListBox(object) ? ElementType::ListBox
                                                            : ElementType::Element;
  return ElementLink::Adopt(CreateElement(object, type));
}

std::unique_ptr<IButton> EngineElementFactory::CreateButton(const Ref<SceneObject>& object) {
  return std::make_unique<EngineButton>(object, *this);
}

}  // namespace Pellix::inline UI::inline Elements
