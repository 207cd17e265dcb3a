/*
 * Takes a snapshot of the visible graphics and answers questions about it. The constructor walks
 * the showing canvases, clips each graphic, projects it to pixels and keeps what is left. Lookups,
 * texts and descriptions then work on that list, climbing from a graphic to its parents, so an
 * object is found only if it or something below it is visible. The search for a touch point asks
 * the current event system instead, so a snapshot should be used before the scene moves.
 */
#include "testing/play/sight.h"

#include <algorithm>

#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/screen.h"
#include "platform/text/format.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvases.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/selectable.h"

namespace Vantor {

namespace {

// Compared with the product of the alphas: a group at 0.2 with a color at 0.2 gives 0.04 and
// counts as gone.
constexpr float kFaintestAlpha = 0.05F;

Rect Between(Vector2 least, Vector2 greatest) {
  return {least.X, least.Y, greatest.X - least.X, greatest.Y - least.Y};
}

// Rectangles that don't meet give a negative size: 0 to 10 and 15 to 20 give a width of 10 - 15 =
// -5. Callers must check for that.
Rect Overlap(const Rect& a, const Rect& b) {
  return Between({std::max(a.X, b.X), std::max(a.Y, b.Y)},
                 {std::min(a.GetRight(), b.GetRight()), std::min(a.GetTop(), b.GetTop())});
}

Rect Enclose(const Rect& a, const Rect& b) {
  return Between({std::min(a.X, b.X), std::min(a.Y, b.Y)},
                 {std::max(a.GetRight(), b.GetRight()), std::max(a.GetTop(), b.GetTop())});
}

// An object counts as within itself.
bool IsWithin(const SceneObject& object, const SceneObject& ancestor) {
  for (const SceneObject* at = &object; at; at = at->GetParent().Get()) {
    if (at == &ancestor) return true;
  }
  return false;
}

/// Empty if the object has no enabled label.
std::string_view GetLabelText(const SceneObject& object) {
  const Ref<Label> label = object.Get<Label>();
  return label && label->IsEnabled() ? std::string_view(label->GetText()) : "";
}

/// True if `control` is null.
bool IsEnabled(const Ref<Selectable>& control) {
  // A null control passes, so that a picture outside of any control is not reported as disabled.
  return !control || (control->IsEnabled() && control->IsInteractable() && control->CanInteract());
}

std::optional<Rect> FindOnScreen(const Canvas& canvas, const CanvasEntry& entry) {
  const Camera* camera = canvas.GetRoot().GetShownBy();
  const bool is_looking =
      canvas.GetRoot().IsOverlay() ||
      (camera && camera->IsEnabled() && camera->GetObject()->IsActiveInHierarchy());
  const Graphic& graphic = *entry.Owner;
  // A fully transparent graphic that takes touches counts as visible, since it can be used.
  const bool is_area = graphic.GetColor().A == 0 && graphic.IsRaycastTarget();
  // The color of a touch area is ignored, but not the entry's own alpha, so fading out a group
  // hides its touch areas too.
  const float alpha = entry.Alpha * (is_area ? 1 : graphic.GetColor().A * graphic.GetTint().A);
  if (!is_looking || alpha < kFaintestAlpha) return std::nullopt;

  // Bounds and clip are both in the canvas's units, so they must be cut before the projection to
  // pixels.
  const Rect shown =
      Overlap(GetBoundsOn(canvas, *graphic.GetObject(), graphic.GetRect()), entry.Clip);
  if (shown.Width <= 0 || shown.Height <= 0) return std::nullopt;
  // Returns a rectangle without size, so that `Enclose` can join two projected corners, whichever
  // is lower.
  const auto project = [&](Vector2 share) {
    const Vector2 point = shown.GetPoint(share);
    const Vector3 pixel =
        camera->WorldToScreenPoint(canvas.GetObject()->GetWorld() * Vector3{point.X, point.Y, 0});
    return Rect{pixel.X, pixel.Y, 0, 0};
  };
  // A graphic that only touches the edge has no width or height left, and counts as outside.
  const Rect place = Overlap(
      Enclose(project({0, 0}), project({1, 1})),
      {0, 0, static_cast<float>(Screen::GetWidth()), static_cast<float>(Screen::GetHeight())});
  return place.Width > 0 && place.Height > 0 ? std::optional(place) : std::nullopt;
}

}  // namespace

Sight::Sight() {
  for (Canvas* canvas : Canvases::GetShowing()) {
    // The order of canvases and entries here decides which match comes first, and so what "#2"
    // means.
    for (const CanvasEntry& entry : canvas->GetContent().Collect(*canvas)) {
      if (!entry.GetShown()) continue;
      const std::optional<Rect> place = FindOnScreen(*canvas, entry);
      if (place) graphics_.push_back({entry.Owner->GetObject(), *place});
    }
  }
}

// Climbs from each graphic towards the root and stops below `within`, which therefore never
// matches itself. A button with an image and a label is reached twice, but listed once, with a
// place that encloses both.
template <class Matches>
std::vector<Sight::Thing> Sight::Gather(const SceneObject* within, Matches matches) const {
  std::vector<Thing> things;
  for (const Thing& graphic : graphics_) {
    if (within && !IsWithin(*graphic.Object, *within)) continue;
    for (Ref<SceneObject> at = graphic.Object; at && at.Get() != within; at = at->GetParent()) {
      if (!matches(*at)) continue;
      const auto known = std::ranges::find(things, at, &Thing::Object);
      if (known == things.end()) {
        things.push_back({at, graphic.Place});
      } else {
        known->Place = Enclose(known->Place, graphic.Place);
      }
    }
  }
  return things;
}

std::vector<Sight::Thing> Sight::FindAll(std::string_view path) const {
  // The null object makes the first piece search the whole scene.
  std::vector<Thing> things = {Thing()};
  for (std::string name : StringUtils::StringToList(path, "/")) {
    int32_t number = 0;
    if (const size_t mark = name.rfind('#'); mark != std::string::npos) {
      Numbers::ParseInt32(name.substr(mark + 1), number);
      // Only a positive number is cut off; "card#0" is looked up as it stands.
      if (number > 0) name.resize(mark);
    }
    const auto matches = [&](const SceneObject& object) {
      return object.GetName() == name || GetLabelText(object) == name;
    };
    for (const Thing& above : std::exchange(things, {})) {
      std::ranges::move(Gather(above.Object.Get(), matches), std::back_inserter(things));
    }
    // The number counts the matches below all parents together: "row/card#2" is the second card of
    // all rows, not of each row. Too high a number ends the search.
    if (number > std::ssize(things)) return {};
    if (number > 0) things = {things[number - 1]};
  }
  return things;
}

std::optional<Sight::Thing> Sight::Find(std::string_view path) const {
  const std::vector<Thing> things = FindAll(path);
  return things.empty() ? std::nullopt : std::optional(things.front());
}

std::string Sight::Read(const Thing& thing) const {
  std::vector<std::string> lines;
  for (const Thing& graphic : graphics_) {
    const std::string_view text = GetLabelText(*graphic.Object);
    if (!text.empty() && IsWithin(*graphic.Object, *thing.Object)) lines.emplace_back(text);
  }
  return StringUtils::ListToString(lines, "\n");
}

std::string Sight::ReadClosely(const Thing& thing) const {
  std::string text;
  for (const Thing& graphic : graphics_) {
    const SceneObject& object = *graphic.Object;
    if (!IsWithin(object, *thing.Object)) continue;
    const Ref<Image> image = object.Get<Image>();
    const Ref<Sprite> sprite = image ? image->GetSprite() : nullptr;
    text += Format("{0} {1}{2}", object.GetName(), GetLabelText(object),
                   sprite ? sprite->GetName() : "");
    // The nearest control upward decides, so the text on a disabled button is marked too.
    if (!IsEnabled(object.GetUpward<Selectable>())) text += " (disabled)";
    text += '\n';
  }
  return text;
}

// Tries the center first, then four points halfway to the edges, since something small may cover
// the center. On failure `why_not` describes the last point at which something was hit.
std::optional<Vector2> Sight::FindTouchPoint(const Thing& thing, std::string& why_not) {
  const Ref<EventSystem> events = EventSystem::GetCurrent();
  // For a text or an icon on a control, a touch anywhere on the control counts.
  const Ref<Selectable> around = thing.Object->GetUpward<Selectable>();
  why_not = "it takes no touches";
  std::vector<RaycastResult> hits;
  for (const Vector2 share :
       {Vector2{0.5F, 0.5F}, {0.25F, 0.5F}, {0.75F, 0.5F}, {0.5F, 0.25F}, {0.5F, 0.75F}}) {
    const Vector2 point = thing.Place.GetPoint(share);
    if (events) events->RaycastAll({.Position = point}, hits);
    if (hits.empty()) continue;
    const SceneObject& top = *hits.front().Object;
    const Ref<Selectable> control = top.GetUpward<Selectable>();
    // Without the check of `around`, a thing outside of any control would accept touches on any
    // other picture without one, since both controls would be null.
    if (!IsWithin(top, *thing.Object) && (!around || control != around)) {
      why_not = "touches there go to " + StringUtils::BuildSceneObjectPath(top);
    } else if (!IsEnabled(control)) {
      why_not = "it is disabled";
    } else {
      return point;
    }
  }
  return std::nullopt;
}

std::string Sight::Describe() const {
  std::string text;
  const auto is_notable = [](const SceneObject& object) {
    return object.Get<Selectable>() || !GetLabelText(object).empty();
  };
  for (const Thing& thing : Gather(nullptr, is_notable)) {
    const std::string_view label = GetLabelText(*thing.Object);
    text += "\n  " + StringUtils::BuildSceneObjectPath(*thing.Object);
    if (!label.empty()) text += " \"" + std::string(label) + "\"";
  }
  // Begins with a space or a line break, so that it can directly follow a heading.
  return text.empty() ? " nothing" : text;
}

}  // namespace Vantor
