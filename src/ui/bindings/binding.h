/*
 * Turns one list of elements per layout into a class with a typed getter for each element. The
 * list is expanded three times: into indices, into rows that describe the elements, and into
 * getters. A getter passes its index to `GetElement` and hands the result to `BoundElement`, which
 * converts it to the listed interface. An interface without a `BoundElement` specialization fails
 * to compile, as the primary template is only declared.
 */
#pragma once

#include <string_view>

#include "core/vantor.h"
#include "ui/framework/generated_elements.h"
#include "ui/framework/template_description.h"

namespace Vantor {

/// Traits of the interface that a binding lists for an element.
template <class Interface>
struct BoundElement;

// The cast in `From` isn't checked at run time. It relies on the element having the kind that
// `TYPE` put in its row, so both must come from the same `Kind`.
#define VANTOR_BOUND_ELEMENT(Kind)                                             \
  template <>                                                                  \
  struct BoundElement<I##Kind> {                                               \
    static constexpr ElementType TYPE = ElementType::Kind;                     \
    static constexpr const TemplateDescription* SLOT = nullptr;                \
    using Result = I##Kind&;                                                   \
    static Result From(IElement& bound) { return static_cast<Result>(bound); } \
  }
VANTOR_BOUND_ELEMENT(Element);
VANTOR_BOUND_ELEMENT(Button);
VANTOR_BOUND_ELEMENT(InputField);
VANTOR_BOUND_ELEMENT(Label);
VANTOR_BOUND_ELEMENT(ListBox);
VANTOR_BOUND_ELEMENT(ProgressImage);
VANTOR_BOUND_ELEMENT(Slider);
VANTOR_BOUND_ELEMENT(SpriteImage);
VANTOR_BOUND_ELEMENT(TextureImage);
#undef VANTOR_BOUND_ELEMENT

// A nested template is wrapped by value, not returned as a reference. `Binding` must be complete
// here, so its header has to come before the list that uses it.
template <class Binding>
struct BoundElement<ITemplate<Binding>> {
  static constexpr ElementType TYPE = ElementType::Template;
  // The address is a constant even though `DESCRIPTION` is defined elsewhere, which keeps the rows
  // `constexpr`.
  static constexpr const TemplateDescription* SLOT = &Binding::DESCRIPTION;
  using Result = ITemplate<Binding>;
  static Result From(IElement& bound) { return Result(bound); }
};

}  // namespace Vantor

// Index and row share the list's order: a second entry `BackButton` gives `kBackButton` = 1 and
// `ROWS[1]`.
#define VANTOR_BINDING_INDEX(Interface, Name) k##Name,
#define VANTOR_BINDING_ROW(Interface, Name) \
  {BoundElement<Interface>::TYPE, #Name, false, BoundElement<Interface>::SLOT},
// Same as a used row except for the `true` flag that marks it as spare.
#define VANTOR_BINDING_SPARE_ROW(Interface, Name) \
  {BoundElement<Interface>::TYPE, #Name, true, BoundElement<Interface>::SLOT},
#define VANTOR_BINDING_GETTER(Interface, Name)                 \
  BoundElement<Interface>::Result Get##Name() const {          \
    return BoundElement<Interface>::From(GetElement(k##Name)); \
  }
#define VANTOR_BINDING_SPARE_GETTER(Interface, Name)                                        \
  [[deprecated("layouts may lack it: make it USED in its binding")]] VANTOR_BINDING_GETTER( \
      Interface, Name)

/// Declares a binding, with a getter for each element. For each element, the root first,
/// `LIST(USED, SPARE)` calls one of these two macros with the element's interface and name.
/// `VANTOR_DEFINE_BINDING` defines the `DESCRIPTION`, so that it is compiled only once.
#define VANTOR_BINDING(Class, asset_name, LIST)                      \
  namespace Vantor {                                                 \
  class Class final : public GeneratedElements {                     \
    enum Index { LIST(VANTOR_BINDING_INDEX, VANTOR_BINDING_INDEX) }; \
    static constexpr ElementDescription ROWS[] = {                   \
        LIST(VANTOR_BINDING_ROW, VANTOR_BINDING_SPARE_ROW)};         \
                                                                     \
   public:                                                           \
    static constexpr std::string_view ASSET_NAME = asset_name;       \
    static const TemplateDescription DESCRIPTION;                    \
    Class() : GeneratedElements(DESCRIPTION) {}                      \
    LIST(VANTOR_BINDING_GETTER, VANTOR_BINDING_SPARE_GETTER)         \
  };                                                                 \
  }
