#pragma once

#include "core/vantor.h"
#include "ui/framework/elements.h"
#include "ui/framework/ui_bundle.h"

namespace Vantor {

/// Gives the list one item for each entry, and calls `fill(item, entry)`. Existing items are
/// reused, and must be of this template.
template <class T, class Entries>
void FillList(IListBox& list, const TemplateLoader<T>& item_template, const Entries& entries,
              auto fill) {
  const auto count = static_cast<int>(entries.size());
  while (list.GetItemCount() > count) list.RemoveItemAt(0, /*destroy=*/true);
  int i = 0;
  for (const auto& entry : entries) {
    fill(i < list.GetItemCount() ? *list.GetItem<T>(i) : list.CreateItem(item_template), entry);
    i++;
  }
}

}  // namespace Vantor
