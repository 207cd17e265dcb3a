/*
 * Walks over the rectangles below a root and describes what a player could not read or press.
 * `Inspect` picks the visible texts and buttons, tests whether texts fit and whether the objects
 * lie on the screen, and passes buttons on to a touch test. That test asks the current event
 * system, so the view must be active and laid out when this runs.
 */
#include "gallery/inspection.h"

#include "platform/rendering/screen.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"

namespace Vantor {

namespace {

/// The shortest allowed side of a button, in units.
constexpr float kLeastSide = 44;

// Each group up to the top is tested by itself; the alphas are not multiplied.
bool IsSeen(const SceneObject& object) {
  for (const SceneObject* above = &object; above; above = above->GetParent().Get()) {
    const Ref<CanvasGroup> group = above->Get<CanvasGroup>();
    if (group && group->GetAlpha() < 0.1F) return false;
  }
  return true;
}

/// Whether a mask hides the object's middle, such as that of an item scrolled out of its list.
bool IsClipped(const SceneObject& object) {
  const Ref<Mask> mask = object.GetUpward<Mask>();
  if (!mask) return false;
  const Ref<SceneObject> window = mask->GetObject();
  const Vector2 middle = GetPointOn(*window, {0, GetMiddleOnScreen(object)});
  // Goes on above the window, so the middle must lie within every mask around the object.
  return !window->Get<RectTransform>()->GetRect().Contains(middle) ||
         IsClipped(*window->GetParent());
}

// Objects under a mask are exempt, since lists may scroll them away. Others may stick out by one
// unit: if the screen ends at 667, an edge at 668 still passes.
bool IsOutside(const SceneObject& object) {
  if (object.GetUpward<Mask>()) return false;
  const Canvas& canvas = object.GetUpward<Canvas>()->GetRoot();
  const Rect bounds = GetBoundsOn(canvas, object, object.Get<RectTransform>()->GetRect());
  const Rect& screen = canvas.GetObject()->Get<RectTransform>()->GetRect();
  return bounds.X < screen.X - 1 || bounds.Y < screen.Y - 1 ||
         bounds.GetRight() > screen.GetRight() + 1 || bounds.GetTop() > screen.GetTop() + 1;
}

void InspectButton(const SceneObject& object, std::vector<std::string>& findings) {
  const Rect& rect = object.Get<RectTransform>()->GetRect();
  // Half a unit is left for rounding: 43.6 passes, 43.4 does not.
  if (std::min(rect.Width, rect.Height) < kLeastSide - 0.5F) {
    findings.push_back(object.GetName() + " is too small for a finger");
  }
  // Buttons as wide as the screen may be covered: they get the touches that nothing else takes.
  if (IsClipped(object) || rect.Width >= static_cast<float>(Screen::GetWidth())) return;
  std::vector<RaycastResult> hits;
  EventSystem::GetCurrent()->RaycastAll({0, GetMiddleOnScreen(object)}, hits);
  if (hits.empty()) return findings.push_back(object.GetName() + " takes no touches");
  // The first hit may be a part of the button, such as its picture, so the selectable that owns it
  // is compared. A plain image in front has no such owner and counts as a cover.
  const Ref<Selectable> taker = hits[0].Object->GetUpward<Selectable>();
  if (!taker || taker->GetObject().Get() != &object) {
    findings.push_back(object.GetName() + " is covered by " + hits[0].Object->GetName());
  }
}

}  // namespace

std::vector<std::string> Inspect(const SceneObject& root) {
  std::vector<std::string> findings;
  std::vector<Ref<RectTransform>> frames;
  root.FindAll(frames);
  for (const Ref<RectTransform>& frame : frames) {
    const SceneObject& object = *frame->GetObject();
    const Ref<Label> label = object.Get<Label>();
    const bool has_text = label && !label->GetText().empty() && label->GetTint().A > 0.1F;
    const bool is_button = object.Get<Button>() != nullptr;
    if (!(has_text || is_button) || !IsSeen(object)) continue;
    if (has_text && !label->Fits()) {
      findings.push_back("the text of " + object.GetName() + " does not fit");
    }
    // A button that reaches outside skips the touch test, which could report the same fault again.
    if (IsOutside(object)) {
      findings.push_back(object.GetName() + " reaches beyond the screen");
    } else if (is_button) {
      InspectButton(object, findings);
    }
  }
  return findings;
}

}  // namespace Vantor
