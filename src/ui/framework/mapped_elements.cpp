/*
 * Maps names to elements and to the `MappedElements` of list items. In both maps the first holder
 * of a name keeps it until it is removed. Sub screens are also kept in a vector that preserves
 * their order, so the map and the vector must change together.
 */
#include "ui/framework/mapped_elements.h"

#include <algorithm>

#include "core/logging/debug.h"

namespace Pellix::inline UI::inline Elements {

void MappedElements::AddScriptableElement(std::string_view unique_id, Ref<IElement> element) {
  if (elements_.emplace(unique_id, element).second) return;
  Debug::LogErrorFormat(
      "[MappedElements] AddSubScreen - An element by the name {0} already exists!", unique_id);
}

void MappedElements::RemoveScriptableElement(std::string_view unique_id) {
  if (elements_.erase(std::string(unique_id)) > 0) return;
  Debug::LogErrorFormat(
      "[MappedElements] RemoveScriptableElement - No element by the name {0} exists!", unique_id);
}

Ref<IElement> MappedElements::GetScriptableElement(std::string_view unique_id) const {
  const auto found = elements_.find(unique_id);
  if (found != elements_.end()) return found->second;
  Debug::LogErrorFormat("[MappedElements] GetScriptableElement - No element found by the name {0}",
                        unique_id);
  return nullptr;
}

void MappedElements::AddSubScreen(std::string_view unique_id, Ref<MappedElements> sub_screen) {
  // The vector grows only if the map accepted the name, so a refused sub screen appears in
  // neither.
  if (sub_screens_.emplace(unique_id, sub_screen).second) {
    sub_screens_list_.push_back(sub_screen);
    return;
  }
  Debug::LogErrorFormat(
      "[MappedElements] AddSubScreen - A subscreen by the name {0} already exists!", unique_id);
}

void MappedElements::RemoveSubScreen(std::string_view unique_id) {
  const auto found = sub_screens_.find(unique_id);
  // Lists call this for each item they remove, even one that never had an id, so a missing name is
  // normal.
  if (found == sub_screens_.end()) return;
  // The vector comes first, because erasing from the map invalidates `found`.
  sub_screens_list_.erase(std::ranges::find(sub_screens_list_, found->second));
  sub_screens_.erase(found);
}

Ref<MappedElements> MappedElements::GetSubScreen(std::string_view unique_id) const {
  const auto found = sub_screens_.find(unique_id);
  if (found != sub_screens_.end()) return found->second;
  Debug::LogErrorFormat(
      "[MappedElements] GetScriptableElement - No sub screen found by the name {0}", unique_id);
  return nullptr;
}

}  // namespace Pellix::inline UI::inline Elements
