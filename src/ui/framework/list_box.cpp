/*
 * Keeps the items of a list in order, together with the sibling order of their objects and the
 * names registered in `RootElements`. Items enter through `InsertItem` and leave through
 * `RemoveItemAt`, and both then let the subclass adapt in `OnItemsChanged`. Those that the list
 * made also stay in `created_` until they are released. `GetItems` first drops items that were
 * destroyed elsewhere, so an index may shift between calls.
 */
#include "ui/framework/list_box.h"

#include <algorithm>

#include "platform/scenes/scene_object.h"
#include "platform/text/format.h"
#include "ui/framework/generated_elements.h"

namespace Pellix::inline UI::inline Elements {

namespace {

void CheckItemPosition(int index, int count) {
  if (index >= 0 && index < count) return;
  throw ArgumentException(Format("The list has no position {0}", index));
}

}  // namespace

IListBox::IListBox() : created_(std::make_unique<OwnedItems>()) {}
IListBox::~IListBox() = default;

GeneratedElements& IListBox::Adopt(std::unique_ptr<GeneratedElements> item,
                                   std::string_view unique_id) {
  Register(*item, unique_id);
  return created_->Add(std::move(item));
}

void IListBox::InsertItem(int index, GeneratedElements& item, std::string_view unique_id) {
  // One more than the count, because an item may also go after the last one: a list of 3 accepts 0
  // to 3.
  CheckItemPosition(index, GetItemCount() + 1);
  Register(item, unique_id);
  items_.insert(items_.begin() + index, &item);
  if (const Ref<SceneObject> root = item.GetRoot()) {
    root->SetParent(GetContent(), Keep::Local);
    root->SetSiblingIndex(index);
    root->SetActive(true);
  }
  OnItemsChanged();
}

void IListBox::RemoveItemAt(int index, bool destroy) {
  GeneratedElements& item = GetItemAt(index);
  items_.erase(items_.begin() + index);
  // The names are withdrawn before `DestroyElements`, which ends the `MappedElements` that
  // `named_` is searched for.
  ResetItemId(item);
  std::erase(named_, Ref<MappedElements>(&item.GetMappedElements()));
  item.PutAway();
  if (destroy) item.DestroyElements();
  OnItemsChanged();
}

void IListBox::ClearItems(bool destroy) {
  while (!GetItems().empty()) RemoveItemAt(GetItemCount() - 1, destroy);
  // Items that were created with an id but never inserted are still registered here.
  named_.clear();
}

void IListBox::ReleaseItems() {
  // First takes out every item without destroying it, so those from a pool survive. Then only the
  // list's own are destroyed, including those removed earlier.
  ClearItems(/*destroy=*/false);
  created_->Clear();
}

void IListBox::Register(GeneratedElements& item, std::string_view unique_id) {
  // `CreateItem` registers the item before it is inserted without an id, so an empty id must leave
  // that registration alone.
  if (unique_id.empty()) return;
  SetItemId(item, unique_id);
  named_.emplace_back(&item.GetMappedElements());
}

void IListBox::SetItemId(GeneratedElements& item, std::string_view unique_id) {
  item.SetName(unique_id);
  if (!RootElements) return;
  RootElements->GetMappedElements().AddSubScreen(item.GetName(), &item.GetMappedElements());
}

void IListBox::ResetItemId(const GeneratedElements& item) {
  if (RootElements) RootElements->GetMappedElements().RemoveSubScreen(item.GetName());
}

std::vector<Ref<GeneratedElements>>& IListBox::GetItems() const {
  std::erase(items_, nullptr);
  return items_;
}

GeneratedElements& IListBox::GetItemAt(int index) const {
  // Counting also removes null entries, so the position that passes the check holds an existing
  // item.
  CheckItemPosition(index, GetItemCount());
  return *items_[index];
}

int IListBox::IndexOfItem(const GeneratedElements& item) const {
  const auto found = std::ranges::find(GetItems(), &item, &Ref<GeneratedElements>::Get);
  return found == items_.end() ? -1 : static_cast<int>(found - items_.begin());
}

void IListBox::SortItems(
    const std::function<int(GeneratedElements&, GeneratedElements&)>& compare) {
  std::ranges::stable_sort(GetItems(),
                           [&](const auto& a, const auto& b) { return compare(*a, *b) < 0; });
  // Registers the items again in their new order, in which scripts visit them.
  const bool has_ids = !std::exchange(named_, {}).empty();
  // All names are released before the first is added again, since a name that is still taken would
  // be refused.
  for (const Ref<GeneratedElements>& item : items_) ResetItemId(*item);
  int index = 0;
  for (const Ref<GeneratedElements>& item : items_) {
    if (const Ref<SceneObject> root = item->GetRoot()) root->SetSiblingIndex(index++);
    // The name is copied because `Register` sets it on the same object from which it was read.
    if (has_ids) Register(*item, std::string(item->GetName()));
  }
}

void IListBox::ScrollToItemAt(int index) {
  const Vector2 position = ScrollPositionOfItemAt(index);
  ScrollTo(position.X, position.Y);
}

void IListBox::ScrollToItemByName(std::string_view name) {
  const auto found =
      std::ranges::find_if(GetItems(), [&](const auto& item) { return item->GetName() == name; });
  if (found != items_.end()) ScrollToItem(**found);
}

}  // namespace Pellix::inline UI::inline Elements
