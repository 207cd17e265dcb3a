#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/system/lifetime.h"
#include "ui/bindings/btn_template_secondary_text_icon_end_elements.h"
#include "ui/bindings/template_dropdown_list_item_elements.h"
#include "ui/framework/ui_bundle.h"

namespace Vantor {

/// A button that shows the current choice, and opens the list of options. The owner must call
/// `Close` when `Parts::Scrim` is clicked.
class SettingsDropDown {
 public:
  /// These elements must outlive the `SettingsDropDown`.
  struct Parts {
    ITemplate<BtnTemplateSecondaryTextIconEndElements> Button;
    IListBox& List;
    IElement& Backdrop;
    IElement& Grid;
    IButton& Scrim;
    /// The list stays above the lower edge of this element.
    const IElement& Viewport;
    const TemplateLoader<TemplateDropdownListItemElements>& Item;
  };
  struct Entry {
    std::string Value;
    std::string Text;
  };

  explicit SettingsDropDown(const Parts& parts);

  /// `on_chosen` gets the entry's value, after the list has closed.
  void SetEntries(const std::vector<Entry>& entries,
                  const std::function<void(const std::string& value)>& on_chosen);
  void SetText(std::string_view text);
  void Close();

 private:
  static constexpr std::string_view DROPDOWN_IMAGE = "Icon_tri_double";

  void Toggle();

  const Parts parts_;
  Lifetime lifetime_;
};

}  // namespace Vantor
