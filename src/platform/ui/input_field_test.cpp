/*
 * Drives input fields with simulated keys, typed text and touches, and checks their text, events
 * and drawn caret. Simulated input waits until the canvas steps, so a test can queue several
 * keystrokes for one frame, and `Field::Read` steps before it returns the text. Calls such as
 * `SetText` and `Activate` take effect at once.
 */
#include "platform/ui/input_field.h"

#include <gtest/gtest.h>

#include "platform/device/clipboard.h"
#include "platform/ui/label.h"
#include "testing/test_canvas.h"

namespace Pellix {
namespace {

// Both events fall into the same frame, so a field has to work from the list of keystrokes, not
// from which keys are held.
void Hit(int key, KeyModifiers modifiers = {}) {
  InputEvents::SetKey(key, true, modifiers);
  InputEvents::SetKey(key, false);
}

/// A field that is 200 units wide and refuses "<".
struct Field {
  // The members are initialised in this order, and each needs earlier ones. The placeholder comes
  // before the shown label, so the field must skip it to find the right one.
  TestCanvas Canvas;
  Ref<SceneObject> Object = Canvas.Add({0, 0, 200, 20});
  Ref<InputField> Control = Object->Add<InputField>();
  Ref<Label> Placeholder = AddLabel();
  Ref<Label> Shown = AddLabel();
  Subscription Validation =
      Control->OnValidate.Subscribe([](const std::string&, int, char32_t added, char32_t& answer) {
        if (added == '<') answer = 0;
      });

  Field() { Control->SetPlaceholder(Placeholder); }
  Ref<Label> AddLabel() const {
    const Ref<Label> label = Object->AddChild("text")->Add<Label>();
    label->GetObject()->Get<RectTransform>()->SetSizeDelta({200, 20});
    return label;
  }
  /// The text after another frame.
  const std::string& Read() {
    Canvas.Step();
    return Control->GetText();
  }
};

TEST(InputField, SendsOnEndEditOnceForEachEdit) {
  struct Case {
    const char* Name;
    std::function<void(TestCanvas&, InputField&)> End;
  };
  for (const Case& c : {
           Case{"Return",
                [](TestCanvas&canvas, InputField&) {
                  // Not released, so that the handler of `OnEndEdit` can still see the key held.
                  InputEvents::SetKey(KeyCode::RETURN, true);
                  canvas.Step();
                }},
           Case{"another selection",
                [](TestCanvas&canvas, InputField&) {
                  // Far above or below the field, which is only 20 units high.
                  canvas.Tap({0, 99});
                }},
           Case{"code", [](TestCanvas&, InputField&field) { field.Deactivate(); }},
           Case{"locked", [](TestCanvas&, InputField&field) { field.SetInteractable(false); }},
           Case{"hidden",
                [](TestCanvas&, InputField&field) { field.GetObject()->SetActive(false); }},
           Case{"destroyed", [](TestCanvas&, InputField&field) { Destroy(field.GetObject()); }},
       }) {
    SCOPED_TRACE(c.Name);
    TestCanvas canvas;
    const Ref<InputField> field = canvas.Add({0, 0, 200, 20})->Add<InputField>();
    std::vector<std::string> sent;
    bool is_return_held = false;
    const Subscription end = field->OnEndEdit.Subscribe([&](const std::string& text) {
      sent.push_back(text);
      is_return_held = Input::GetKey(KeyCode::RETURN);
      // Both calls re-enter the field during its event. The first must not send the event again,
      // the second must not alter the text being sent.
      field->Deactivate();
      field->SetText("");
    });
    canvas.Tap({0, 0});
    EXPECT_TRUE(field->IsFocused());
    InputEvents::TypeText("Grüße");
    canvas.Step();
    c.End(canvas, *field);
    // A locked field notices in its own `Step` that it can't interact. For the other cases, this
    // frame would reveal a second event.
    canvas.Step();
    EXPECT_EQ(sent, std::vector<std::string>{"Grüße"});
    EXPECT_EQ(is_return_held, c.Name == std::string("Return"));
  }
}

TEST(InputField, EditsAtItsCaretAndValidatesEachCharacter) {
  Field field;
  EXPECT_TRUE(field.Placeholder->IsEnabled());
  field.Control->SetText("日本");
  EXPECT_FALSE(field.Placeholder->IsEnabled());
  field.Control->Activate();
  // Moves the caret from the end, 2, to 1, between the two characters. "a" and "b" go in there,
  // and "<" is refused.
  Hit(KeyCode::LEFT);
  InputEvents::TypeText("a<b");
  EXPECT_EQ(field.Read(), "日ab本");
  // Removes "b" and "a" before the caret; after "c" is typed, Delete takes the last character
  // behind it.
  Hit(KeyCode::BACKSPACE);
  Hit(KeyCode::BACKSPACE);
  InputEvents::TypeText("c");
  Hit(KeyCode::DELETE);
  EXPECT_EQ(field.Read(), "日c") << "all in its order, however slow the frame was";
  EXPECT_EQ(field.Shown->GetText(), "日c");

  // The field reaches from -100 to 100, so the press puts the caret before the first character and
  // the drag marks up to the last.
  field.Canvas.Press({-99, 0});
  field.Canvas.Move({99, 0});
  field.Canvas.Lift({99, 0});
  InputEvents::TypeText("x");
  EXPECT_EQ(field.Read(), "x") << "all of it was marked";
}

TEST(InputField, SupportsCutCopyAndPaste) {
  Field field;
  int changes = 0;
  const Subscription counter =
      field.Control->OnValueChanged.Subscribe([&](const std::string&) { changes++; });
  field.Control->SetText("one two");
  field.Control->Activate();
  // Marks "two". Cutting it leaves "one ", and pasting at the start gives "twoone ". The three
  // changes are `SetText`, the cut and the whole paste.
  for (int i = 0; i < 3; i++) Hit(KeyCode::LEFT, {.Shift = true});
  Hit('x', {.Control = true});
  Hit(KeyCode::HOME);
  Hit('c', {.Control = true});  // Nothing is selected.
  Hit('v', {.Control = true});
  EXPECT_EQ(field.Read(), "twoone ");
  EXPECT_EQ(changes, 3);

  field.Control->SetCharacterLimit(8);
  // The limit lets the paste take 8 characters: "a", "<", "\r", "\n", "b", the invalid byte as
  // U+FFFD, and two of "c". "<" and "\r" are dropped and "\n" becomes a blank, which leaves 6.
  // Then "x" and "y" fill the text up to 8, and "z" is refused.
  Clipboard::SetText("a<\r\nb\xFF" + std::string(1'000'000, 'c'));
  Hit('a', {.Control = true});
  Hit('v', {.Control = true});
  InputEvents::TypeText("xyz");
  EXPECT_EQ(field.Read(), "a b\uFFFDccxy");
}

TEST(InputField, SurvivesHandlersThatDestroyIt) {
  for (const bool is_validating : {true, false}) {
    Field field;
    int calls = 0;
    const auto destroy = [&](auto&&...) {
      calls++;
      Destroy(field.Object);
    };
    const Subscription handler = is_validating ? field.Control->OnValidate.Subscribe(destroy)
                                               : field.Control->OnValueChanged.Subscribe(destroy);
    field.Control->Activate();
    Clipboard::SetText("pasted");
    Hit('v', {.Control = true});
    InputEvents::TypeText("typed");
    field.Canvas.Step();
    // The first pasted character triggers `OnValidate`, the whole paste `OnValueChanged`. Whatever
    // follows must not reach a handler again.
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(field.Canvas.GetErrors().empty());
  }
}

TEST(InputField, ScrollsALongTextWithItsCaret) {
  Field field;
  field.Control->SetText(std::string(100, 'm'));
  field.Control->Activate();
  for (const int key : {KeyCode::END, KeyCode::HOME}) {
    Hit(key);
    field.Canvas.Step();
    const std::vector<GraphicVertex>& vertices = field.Shown->GetMesh(1).Vertices;
    EXPECT_GT(vertices.size(), 4U * 15);
    for (const GraphicVertex& vertex : vertices) {
      // Half the width is 100; the rest allows for the rounding that `IsInView` tolerates and for
      // letters that jut out.
      EXPECT_LT(std::abs(vertex.Position.X), 103);
      EXPECT_LT(std::abs(vertex.Position.Y), 12);
    }
    // Nothing is marked, so the caret is the first rectangle in the mesh, before the letters.
    const float caret = vertices[0].Position.X;
    EXPECT_NEAR(caret, key == KeyCode::END ? 100 : -100, 1);
  }
}

}  // namespace
}  // namespace Pellix
