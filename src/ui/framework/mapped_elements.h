#pragma once

#include <string_view>
#include <vector>

#include "core/collections/text_map.h"
#include "ui/framework/element.h"

namespace Pellix::inline UI::inline Elements {

/// Finds the elements and items of a screen or list item by their names. It owns none of them.
class MappedElements final : public EngineObject {
 public:
  // If a name is added twice, the first element stays and an error is logged. Asking for a missing
  // name also logs an error, and returns null.

  void AddScriptableElement(std::string_view unique_id, Ref<IElement> element);
  void RemoveScriptableElement(std::string_view unique_id);
  Ref<IElement> GetScriptableElement(std::string_view unique_id) const;
  bool HasScriptableElement(std::string_view unique_id) const {
    return elements_.contains(unique_id);
  }

  void AddSubScreen(std::string_view unique_id, Ref<MappedElements> sub_screen);
  /// Logs nothing if the name is missing.
  void RemoveSubScreen(std::string_view unique_id);
  Ref<MappedElements> GetSubScreen(std::string_view unique_id) const;
  /// In the order in which they were added.
  const std::vector<Ref<MappedElements>>& GetSubScreensList() const { return sub_screens_list_; }

 private:
  TextMap<Ref<IElement>> elements_;
  TextMap<Ref<MappedElements>> sub_screens_;
  std::vector<Ref<MappedElements>> sub_screens_list_;
};

}  // namespace Pellix::inline UI::inline Elements
