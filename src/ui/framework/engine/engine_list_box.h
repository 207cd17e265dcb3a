#pragma once

#include "platform/ui/layout_group.h"
#include "platform/ui/scroll_view.h"
#include "ui/framework/engine/engine_element.h"
#include "ui/framework/list_box.h"

namespace Pellix::inline UI::inline Elements {

/// The list's object has a layout group, or a scroll view whose contents have one.
class EngineListBox : public EngineElement<IListBox> {
 public:
  EngineListBox(const Ref<SceneObject>& object, IElementFactory& factory);

  void CleanUp() override;
  bool IsEnabled() const final { return IsHorizontal() || IsVertical(); }
  void SetEnabled(bool enabled) final;

  float GetItemWidth() const final { return grid_ ? grid_->CellSize.X : 0; }
  float GetItemHeight() const final { return grid_ ? grid_->CellSize.Y : 0; }
  float GetItemSpacingX() const final { return GetSpacing().X; }
  float GetItemSpacingY() const final { return GetSpacing().Y; }
  int GetFixedRowCount() const final;
  void SetFixedRowCount(int count) final;

  bool IsHorizontal() const final { return view_ && view_->IsHorizontal(); }
  bool IsVertical() const final { return view_ && view_->IsVertical(); }
  Vector2 GetScrollPosition() const final {
    return view_ ? view_->GetNormalizedPosition() : Vector2();
  }
  Vector2 GetVelocity() const final { return view_ ? view_->GetVelocity() : Vector2(); }
  void ScrollTo(float x, float y) final;
  void ResetScrollPosition() final;
  Vector2 ScrollPositionOfItemAt(int index) const final;

 protected:
  /// May be null.
  const Ref<ScrollView>& GetScrollRect() const { return view_; }

 private:
  Ref<SceneObject> GetContent() const final { return layout_ ? layout_->GetObject() : nullptr; }
  void OnItemsChanged() final;
  Vector2 GetSpacing() const;

  Ref<ScrollView> view_;
  Ref<LayoutGroup> layout_;
  // `layout_`, cast to its actual class; the other one is null.
  Ref<GridLayout> grid_;
  Ref<LineLayout> line_;
  // The directions in which the template lets the list scroll.
  bool scrolls_horizontally_ = false;
  bool scrolls_vertically_ = false;
};

}  // namespace Pellix::inline UI::inline Elements
