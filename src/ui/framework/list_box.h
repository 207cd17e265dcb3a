#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "ui/framework/element.h"

namespace Pellix::inline UI::inline Elements {

class GeneratedElements;
class MappedElements;
template <class T>
class TemplateLoader;

/// Instances of templates in a row, a column or a grid. An item's `unique_id`, unless it is empty,
/// becomes the name of its root, by which scripts and tutorials find it. Getting, inserting or
/// removing at an invalid position throws an `ArgumentException`.
///
/// The list owns the items that it creates, even after they were removed, and `CleanUp` destroys
/// them. Items that were created elsewhere, such as those of a pool, are only removed.
class IListBox : public IElement {
 public:
  ~IListBox() override;

  /// The binding that contains the list. Its `MappedElements` find the items by id.
  Ref<GeneratedElements> RootElements;

  template <class T>
  T& CreateItem(const TemplateLoader<T>& item_template, bool add = true,
                std::string_view unique_id = {}) {
    T& item = static_cast<T&>(Adopt(item_template.InstantiateTemplateItem(), unique_id));
    if (add) AddItem(item);
    return item;
  }
  template <class T>
  T& CreateItemAtIndex(const TemplateLoader<T>& item_template, int index,
                       std::string_view unique_id = {}) {
    T& item = CreateItem(item_template, /*add=*/false, unique_id);
    InsertItem(index, item);
    return item;
  }
  void AddItem(GeneratedElements& item, std::string_view unique_id = {}) {
    InsertItem(GetItemCount(), item, unique_id);
  }
  void InsertItem(int index, GeneratedElements& item, std::string_view unique_id = {});

  // If `destroy` is false, items are only hidden, and can be added again.
  void RemoveItem(GeneratedElements& item, bool destroy) {
    RemoveItemAt(IndexOfItem(item), destroy);
  }
  void RemoveItemAt(int index, bool destroy);
  void ClearItems(bool destroy);

  void SetItemId(GeneratedElements& item, std::string_view unique_id);
  void ResetItemId(const GeneratedElements& item);
  /// The elements of the items that were created or added with a `unique_id`.
  const std::vector<Ref<MappedElements>>& GetListBoxElements() const { return named_; }

  int GetItemCount() const { return static_cast<int>(GetItems().size()); }
  /// -1 if the item is not in the list.
  int IndexOfItem(const GeneratedElements& item) const;
  /// Null if the item is not a `T`.
  template <class T = GeneratedElements>
  T* GetItem(int index) const {
    return dynamic_cast<T*>(&GetItemAt(index));
  }
  /// `compare`: below 0 if the first item comes first. Equal items keep their order.
  void SortItems(const std::function<int(GeneratedElements&, GeneratedElements&)>& compare);

  // Layout

  // These are the size of a grid's cells (0 in a row or column) and the space between items.
  virtual float GetItemWidth() const = 0;
  virtual float GetItemHeight() const = 0;
  virtual float GetItemSpacingX() const = 0;
  virtual float GetItemSpacingY() const = 0;
  /// 0 unless it is a grid with a fixed number of rows.
  virtual int GetFixedRowCount() const = 0;
  virtual void SetFixedRowCount(int count) = 0;

  // Scrolling. A grid scrolls only while its items do not all fit.

  virtual bool IsHorizontal() const = 0;
  virtual bool IsVertical() const = 0;
  /// (0, 1) is the upper left corner, (1, 0) the lower right one.
  virtual Vector2 GetScrollPosition() const = 0;
  virtual Vector2 GetVelocity() const = 0;
  /// 0 to 1, from the left and from the top.
  virtual void ScrollTo(float x, float y) = 0;
  virtual void ResetScrollPosition() = 0;
  /// For `ScrollTo`; zero if `index` is outside the list.
  virtual Vector2 ScrollPositionOfItemAt(int index) const = 0;
  void ScrollToItemAt(int index);
  void ScrollToItem(const GeneratedElements& item) { ScrollToItemAt(IndexOfItem(item)); }
  /// Does nothing if no item has this id.
  void ScrollToItemByName(std::string_view name);

 protected:
  IListBox();

  /// For `CleanUp`: takes out all items, and destroys those that the list owns.
  void ReleaseItems();

 private:
  /// The parent of the items' objects; may be null.
  virtual Ref<SceneObject> GetContent() const = 0;
  virtual void OnItemsChanged() = 0;

  GeneratedElements& Adopt(std::unique_ptr<GeneratedElements> item, std::string_view unique_id);
  void Register(GeneratedElements& item, std::string_view unique_id);
  /// Without destroyed items.
  std::vector<Ref<GeneratedElements>>& GetItems() const;
  GeneratedElements& GetItemAt(int index) const;

  mutable std::vector<Ref<GeneratedElements>> items_;
  std::vector<Ref<MappedElements>> named_;
  std::unique_ptr<class OwnedItems> created_;
};

}  // namespace Pellix::inline UI::inline Elements
