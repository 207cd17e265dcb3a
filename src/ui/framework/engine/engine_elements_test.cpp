/*
 * Tests the elements on a simulated canvas, with touches, typed text and frames, as well as the
 * gradient on a bare mesh. The fixture binds scene objects to one-element templates, so that
 * elements are created as they are for generated screens. Lists are tested in a grid whose window
 * holds exactly six items, which makes the seventh the first that needs scrolling. Several tests
 * destroy a binding from inside its own callback and then check that the canvas has recorded no
 * errors.
 */
#include <gtest/gtest.h>

#include "platform/system/clock.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/slider.h"
#include "testing/error_of.h"
#include "testing/test_canvas.h"
#include "ui/framework/element_info.h"
#include "ui/framework/engine/engine_element_factory.h"
#include "ui/framework/engine/engine_gradient.h"
#include "ui/framework/generated_elements.h"
#include "ui/framework/long_list.h"

namespace Pellix {
namespace {

template <ElementType Type>
class Single final : public GeneratedElements {
  // Static, because the base constructor receives the description before any member of the object
  // would exist.
  static constexpr ElementDescription ROWS[] = {{Type, "Root"}};
  static constexpr TemplateDescription DESCRIPTION = {"single", "Single", ROWS};

 public:
  Single() : GeneratedElements(DESCRIPTION) {}
};

class EngineElements : public testing::Test {
 protected:
  /// Returns a binding with `object` as its only element.
  template <ElementType Type = ElementType::Element>
  GeneratedElements& Bind(const Ref<SceneObject>& object) {
    // Lists one object for the one row of `Single`. `AssignElements` refuses a different number.
    object->Add<ElementInfo>()->Objects = {object};
    // The fixture owns the binding before elements are assigned, so it is also released if
    // `AssignElements` throws.
    GeneratedElements& item = items_.Add(std::make_unique<Single<Type>>());
    item.AssignElements(object, factory_);
    return item;
  }
  GeneratedElements& MakeItem() { return Bind(canvas_.Add({0, 0, 10, 10})); }

  /// Cells of 100 × 50, 10 apart, in a window of 320 × 130.
  IListBox& MakeGrid() {
    // Three columns take 3 × 100 + 2 × 10 = 320, the full width. Two rows take 2 × 50 + 10 = 110
    // and fit into 130, but three take 170 and don't.
    const Ref<SceneObject> list = canvas_.Add({0, 0, 320, 130});
    const Ref<SceneObject> window = canvas_.Add({0, 0, 320, 130}, list);
    window->Add<Mask>();
    grid_ = canvas_.Add({}, window)->Add<GridLayout>();
    grid_->CellSize = {100, 50};
    grid_->Spacing = {10, 10};
    list->Add<ScrollView>()->SetHorizontal(false);
    return static_cast<IListBox&>(Bind<ElementType::ListBox>(list).GetElement(0));
  }

  TestCanvas canvas_;
  EngineElementFactory factory_;
  // Members are destroyed in reverse order, so the items go while the factory and the canvas still
  // exist.
  OwnedItems items_;
  Ref<GridLayout> grid_;
};

TEST_F(EngineElements, AButtonReportsTouchesWhileItIsEnabledAndMayDestroyItself) {
  const Ref<SceneObject> object = canvas_.Add({0, 0, 100, 100});
  object->Add<Button>();
  GeneratedElements& binding = Bind<ElementType::Button>(object);
  // A `Ref` turns empty when its element ends, which the last part of this test relies on.
  const Ref<IButton> button = &static_cast<IButton&>(binding.GetElement(0));
  std::string heard;
  button->OnPress = [&] { heard += "press "; };
  button->OnRelease = [&] { heard += "release "; };
  button->OnClick = [&] { heard += "click "; };

  // The tap on the disabled button must leave no trace, so the text below comes from the second
  // tap alone.
  button->SetEnabled(false);
  canvas_.Tap({});
  button->SetEnabled(true);
  canvas_.Tap({});
  EXPECT_EQ(std::exchange(heard, ""), "press release click ");

  // The first finger presses before the button is disabled. Its press gets exactly one release but
  // no click, and the second finger isn't heard at all.
  canvas_.Press({}, 1);
  button->SetEnabled(false);
  canvas_.Press({}, 2);
  canvas_.Lift({}, 2);
  canvas_.Lift({}, 1);
  button->SetEnabled(true);
  EXPECT_EQ(std::exchange(heard, ""), "press release ") << "a second finger while it is disabled";

  // Without these two callbacks, clicks still have to be reported.
  button->OnPress = button->OnRelease = nullptr;
  canvas_.Press({}, 1);
  canvas_.Press({}, 2);
  InputEvents::LiftFinger(1, {500, 250});
  canvas_.Lift({}, 2);
  EXPECT_EQ(std::exchange(heard, ""), "click ") << "two fingers in one frame";

  // Two taps in a row count as two clicks even though scaled time stands still. The scale is
  // global, so it is set back at once.
  Clock::SetTimeScale(0);
  canvas_.Tap({});
  canvas_.Tap({});
  Clock::SetTimeScale(1);
  EXPECT_EQ(std::exchange(heard, ""), "click click ") << "in a pause";

  // The handler destroys the button that is calling it. The reference is empty immediately, and
  // using the binding's element afterwards must not cause an error.
  button->OnClick = [&] {
    binding.DestroyElements();
    EXPECT_FALSE(button);
    binding.GetElement(0).SetEnabled(false);
  };
  canvas_.Tap({});
  EXPECT_FALSE(object);
  EXPECT_TRUE(canvas_.GetErrors().empty());
}

TEST_F(EngineElements, AnObjectKeepsItsButtonElementAndItsCloneGetsANewOne) {
  const Ref<SceneObject> object = canvas_.Add({0, 0, 100, 100});
  object->Add<Button>();
  auto& button = static_cast<IButton&>(Bind<ElementType::Button>(object).GetElement(0));
  // The object is already linked to its element, so the same one comes back instead of a second.
  EXPECT_EQ(&factory_.CreateElementSlowly(object), &button);

  const Ref<IButton> clone = &button.CloneButton();
  int clicks = 0;
  // The different amounts show who was clicked: 1 is the clone, 100 the original and 101 both. The
  // clone lies over the original and takes the tap.
  button.OnClick = [&] { clicks += 100; };
  clone->OnClick = [&] { clicks++; };
  canvas_.Tap({});
  EXPECT_EQ(clicks, 1);
  // Destroying the scene object also ends the element that belongs to it.
  Destroy(clone->GetSceneObject());
  EXPECT_FALSE(clone);
}

TEST_F(EngineElements, ATemplateThatDoesNotFitItsBindingIsRefused) {
  // The object has no label, so the exception comes from the element's constructor and passes
  // through `AssignElements`.
  EXPECT_EQ(ErrorOf([&] { Bind<ElementType::Label>(canvas_.Add({})); }),
            "Components cannot be null when creating Engine UI elements");
  Single<ElementType::Element> binding;
  const Ref<SceneObject> object = canvas_.Add({});
  // The info lists no objects, while the binding describes one element.
  object->Add<ElementInfo>();
  EXPECT_EQ(ErrorOf([&] { binding.AssignElements(object, factory_); }),
            "ElementCount mismatch for Single elements=1 objects=0");
}

TEST_F(EngineElements, PixelSizesIncludeTheScaleOfTheCanvas) {
  const Ref<CanvasScaler> scaler = canvas_.GetObject()->Add<CanvasScaler>();
  IElement& element = Bind(canvas_.Add({50, 20, 100, 40})).GetElement(0);
  // This resolution gives a scale of 2, so the position {50, 20} becomes {100, 40} on the screen.
  scaler->SetReferenceResolution({500, 250});
  EXPECT_EQ(element.GetScreenPosition(), (Vector3{100, 40, 0}));
  // 60 pixels at a scale of 2 are 30 units. The height keeps its 40.
  element.SetPixelWidth(60);
  EXPECT_EQ(element.GetSize(), (Vector2{30, 40}));

  // Now the scale is 1, so the same 30 units are 30 pixels.
  scaler->SetReferenceResolution({1000, 500});
  EXPECT_EQ(element.GetPixelWidth(), 30);
  // The middle of the right edge. Screen positions count from the centre of the canvas here, hence
  // a height of 0.
  element.ViewportToAnchoredPosition({1, 0.5F});
  EXPECT_EQ(element.GetScreenPosition(), (Vector3{500, 0, 0}));
}

TEST_F(EngineElements, ASliderKeepsItsThumbInPlaceWhenItsTicksChange) {
  const Ref<SceneObject> object = canvas_.Add({0, 0, 100, 20});
  const Ref<Slider> control = object->Add<Slider>();
  control->SetMax(10);
  // Whole numbers from 0 to 10 make 11 ticks.
  control->SetWholeNumbers(true);
  auto& slider = static_cast<ISlider&>(Bind<ElementType::Slider>(object).GetElement(0));
  EXPECT_EQ(slider.GetSnapTickCount(), 11);
  // Beyond the maximum, so the thumb stops at 10. With five ticks the control counts from 0 to 4,
  // and the thumb has to move from index 10 to index 4 to stay at the end.
  slider.SetThumbPosition(12);
  slider.SetSnapTickCount(5);
  EXPECT_EQ(control->GetValue(), 4);
  EXPECT_EQ(slider.GetThumbPosition(), 10);
  // Five ticks from 0 to 10 are 2.5 apart. 4.5 / 2.5 = 1.8 is nearest to tick 2, which is at 5.
  slider.SetThumbPosition(4.5F);
  EXPECT_EQ(slider.GetThumbPosition(), 5);
}

TEST_F(EngineElements, AGridScrollsOnlyWhileItsItemsDoNotFit) {
  IListBox& list = MakeGrid();
  // Six items fill two rows. The seventh starts a third, which turns scrolling on, and removing
  // one turns it off again.
  for (int i = 0; i < 6; i++) list.AddItem(MakeItem());
  EXPECT_FALSE(list.IsEnabled());
  list.AddItem(MakeItem());
  EXPECT_TRUE(list.IsVertical());
  EXPECT_FALSE(list.IsHorizontal());
  list.RemoveItemAt(0, /*destroy=*/true);
  EXPECT_FALSE(list.IsEnabled());
  // Six items are left, so 5 is the last valid index.
  EXPECT_THROW(list.RemoveItemAt(6, true), ArgumentException);
}

TEST_F(EngineElements, AFullGridBeginsToScrollWhenItsWindowShrinks) {
  IListBox& list = MakeGrid();
  for (int i = 0; i < 6; i++) list.AddItem(MakeItem());
  const Ref<RectTransform> window = grid_->GetObject()->GetParent()->Get<RectTransform>();
  // The two rows need 110, so they overflow a window of 100 and fit again into 130. The list
  // notices the new size in the next step.
  for (const float height : {100.0F, 130.0F}) {
    window->SetSizeDelta({320, height});
    canvas_.Step();
    EXPECT_EQ(list.IsVertical(), height < 110) << height;
  }
}

TEST_F(EngineElements, AnInputFieldFiltersTypedTextAndMayBeDestroyedAtTheEndOfAnEdit) {
  const Ref<SceneObject> object = canvas_.Add({0, 0, 200, 50});
  object->AddChild("typed")->Add<Label>();
  object->Add<InputField>();
  GeneratedElements& binding = Bind<ElementType::InputField>(object);
  auto& field = static_cast<IInputField&>(binding.GetElement(0));
  std::string changed;
  std::vector<std::string> ended;
  // Returning a null character drops the typed one. The "ö" below checks that characters outside
  // ASCII arrive whole.
  field.OnValidateInput = [](char32_t added) { return added == U'<' ? U'\0' : added; };
  field.OnValueChanged = [&](std::string_view text) { changed = text; };
  field.OnEndEdit = [&](std::string_view text) {
    ended.emplace_back(text);
    binding.DestroyElements();
  };

  canvas_.Tap({});
  ASSERT_TRUE(field.IsFocused());
  InputEvents::TypeText("R<ök");
  canvas_.Step();
  EXPECT_EQ(changed, "Rök");
  // The field reaches 100 to each side of the centre, so this tap misses it and ends the edit. The
  // handler then destroys the field, and the end must be reported just once.
  canvas_.Tap({300, 0});
  EXPECT_EQ(ended, std::vector<std::string>{"Rök"});
  EXPECT_FALSE(object || InputField::IsAnyFocused());
  EXPECT_TRUE(canvas_.GetErrors().empty());
}

TEST_F(EngineElements, AGridComputesTheScrollPositionsOfItsItems) {
  IListBox& list = MakeGrid();
  for (int i = 0; i < 10; i++) list.AddItem(MakeItem());
  // The expected scroll position of index 7, as a share of the way from the first column and row
  // to the last.
  struct Case {
    Axis Start;
    GridConstraint Constraint;
    Vector2 OfTheEighth;
  };
  grid_->ConstraintCount = 3;
  // Three columns make four rows: index 7 is in column 1 of 0 to 2 and row 2 of 0 to 3, so {1/2,
  // 2/3}. The second case swaps the axes. In the third, three rows make four columns, and index 7
  // is last in its row. In the fourth, the ten items form a single column, so 7/9.
  for (const Case& c : {Case{Axis::Horizontal, GridConstraint::FixedColumns, {0.5F, 2 / 3.0F}},
                        Case{Axis::Vertical, GridConstraint::FixedRows, {2 / 3.0F, 0.5F}},
                        Case{Axis::Horizontal, GridConstraint::FixedRows, {1, 0.5F}},
                        Case{Axis::Vertical, GridConstraint::Flexible, {0, 7 / 9.0F}}}) {
    grid_->StartAxis = c.Start;
    grid_->Constraint = c.Constraint;
    EXPECT_EQ(list.ScrollPositionOfItemAt(7), c.OfTheEighth);
  }
}

TEST_F(EngineElements, AListSortsItsIdsWithItsItemsAndDoesNotDestroyItemsMadeElsewhere) {
  IListBox& list = MakeGrid();
  MappedElements& owner = list.RootElements->GetMappedElements();
  const Ref<GeneratedElements> b = &MakeItem();
  const Ref<GeneratedElements> a = &MakeItem();
  const Ref<GeneratedElements> c = &MakeItem();
  list.AddItem(*b, "b");
  list.AddItem(*a, "a");
  // The order is now c, b, a, and sorting by name has to reverse it.
  list.InsertItem(0, *c, "c");
  list.SortItems([](auto& x, auto& y) { return x.GetName().compare(y.GetName()); });
  EXPECT_EQ(grid_->GetObject()->GetChild(0), a->GetRoot());
  // The owner's list of sub-screens is sorted along with the items, so c is last there too.
  EXPECT_EQ(owner.GetSubScreensList().back().Get(), &c->GetMappedElements());

  // An item destroyed from outside leaves the list by itself, and b moves up to index 0.
  a->DestroyElements();
  EXPECT_EQ(list.GetItem(0), b.Get());
  // Without `destroy`, the item is hidden but still exists.
  list.RemoveItem(*c, /*destroy=*/false);
  EXPECT_FALSE(c->GetRoot()->IsActive());
  // The list doesn't own b, which `MakeItem` created, so b survives the end of the list.
  list.RootElements->DestroyElements();
  canvas_.Step();
  EXPECT_TRUE(b->GetRoot());
}

TEST_F(EngineElements, ALongListHasItemsOnlyNearTheVisibleRows) {
  IListBox& box = MakeGrid();
  std::vector<std::string> rows;
  bool has_strange_row = false;
  // The list calls this for a row that needs an item, and the flag makes it fail on demand.
  LongList list(box, [&](size_t row) -> GeneratedElements& {
    if (has_strange_row) throw Exception("A strange table");
    GeneratedElements& item = MakeItem();
    item.SetName(rows[row]);
    return item;
  });
  const auto insert = [&](int row, const std::string& name) {
    // The data changes first, because the list may ask for the new row's item during `InsertRow`.
    rows.insert(rows.begin() + row, name);
    list.InsertRow(row);
  };
  const auto remove = [&](int row) {
    rows.erase(rows.begin() + row);
    list.RemoveRow(row);
  };
  for (int i = 0; i < 200; i++) insert(i, std::to_string(i));
  list.ScrollToEnd();
  has_strange_row = true;
  // Calls the list directly, so `rows` stays as it is. The failed insertion must not count as a
  // row or move the list away from its end.
  EXPECT_THROW(list.InsertRow(170), Exception);
  EXPECT_TRUE(list.IsAtEnd());
  has_strange_row = false;
  insert(0, "above");
  insert(170, "between");
  // After two insertions there are 202 rows, so this index appends. It would not be the end if the
  // failed row had been counted.
  insert(202, "below");
  remove(1);
  remove(180);

  int shown = 0;
  // Checks that each item still shows its own row after the shifts, and that the box holds the
  // items in the same order.
  list.VisitItems([&](size_t row, GeneratedElements& item) {
    EXPECT_EQ(item.GetName(), rows[row]);
    EXPECT_EQ(box.GetItem(shown++), &item);
  });
  // Of the 201 rows, just 60 have items.
  EXPECT_EQ(shown, 60);
}

TEST(EngineGradient, ColoursVerticesAlongItsAxis) {
  EngineGradient gradient;
  gradient.Direction = GradientDirection::Horizontal;
  MeshBuilder mesh;
  mesh.Add({10, 0, 100, 50}, {}, {200, 100, 0});
  gradient.ModifyMesh(mesh);
  // With the default colours, black at the left multiplies to black, and white at the right leaves
  // the tint unchanged.
  EXPECT_EQ(mesh.Vertices[1].Tint, Color32(0, 0, 0));
  EXPECT_EQ(mesh.Vertices[2].Tint, Color32(200, 100, 0));

  gradient.BlendMode = GradientBlendMode::Override;
  // The left end is now at -0.5 and stays black. The right end is at 1 - 0.5 = 0.5, halfway to
  // white, which rounds to 128. `Override` ignores the tints that the first pass left behind.
  gradient.Offset = 0.5F;
  gradient.ModifyMesh(mesh);
  EXPECT_EQ(mesh.Vertices[1].Tint, Color32(0, 0, 0));
  EXPECT_EQ(mesh.Vertices[2].Tint, Color32(128, 128, 128));
}

}  // namespace
}  // namespace Pellix
