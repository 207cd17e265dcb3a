/*
 * Keeps the enabled canvases, brings their content up to date and hands it to the draw list.
 * Canvases enter through Add; a changed part is only queued by Note until somebody asks for
 * GetShowing. That call sorts the canvases that draw themselves, if needed, and turns the queued
 * changes into updates or change marks on their content. Drawing goes through it too:
 * CanvasDrawing merges content until a pass leaves the glyph atlas alone, or three passes are
 * over, and then adds what the camera shows.
 */
#include "platform/ui/canvases.h"

#include <algorithm>

#include "platform/rendering/camera.h"
#include "platform/rendering/draw_list.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/text/glyph_atlas.h"

namespace Pellix::inline Platform {

namespace {

std::vector<Canvas*> enabled;
// A subset of `enabled`, rebuilt by Sort and out of date while `is_sorted` is false.
std::vector<Canvas*> showing;

/// Refers to the object as well, since the part may be destroyed before the change is applied.
struct Change {
  Ref<SceneObject> Object;
  Ref<CanvasPart> Part;
  // The canvas at the time of Note, which must be redrawn even if the part has since moved to
  // another one.
  Ref<Canvas> SeenBy;
  bool ShapesOtherCanvases;
};
std::vector<Change> changes;

bool is_sorted = true;

/// Outside the scene, so that searches don't find it.
std::unique_ptr<SceneObject> overlay_camera;

const SceneObject* GetParent(const SceneObject* object) { return object->GetParent().Get(); }

int GetDepth(const SceneObject* object) {
  int depth = 0;
  while ((object = GetParent(object))) depth++;
  return depth;
}

/// Whether `a` comes first in the tree; parents come before their children.
bool IsBefore(const SceneObject* a, const SceneObject* b) {
  // Lifts the deeper object first: with depths 3 and 1, `a` climbs two parents and `b` stays.
  const int depth_a = GetDepth(a);
  const int depth_b = GetDepth(b);
  for (int i = depth_b; i < depth_a; i++) a = GetParent(a);
  for (int i = depth_a; i < depth_b; i++) b = GetParent(b);
  // One contains the other, or both are the same object, for which the result is false, as sorting
  // requires.
  if (a == b) return depth_a < depth_b;
  // Ends at two siblings; objects at the top both have a null parent and so count as siblings too.
  while (GetParent(a) != GetParent(b)) {
    a = GetParent(a);
    b = GetParent(b);
  }
  return a->GetSiblingIndex() < b->GetSiblingIndex();
}

/// The canvas that shows an object; null if none does.
Canvas* FindShowing(const SceneObject* object) {
  for (; object; object = GetParent(object)) {
    const Ref<Canvas> canvas = object->Get<Canvas>();
    // An enabled canvas that leaves its graphics to an outer one is not in `showing`, so the
    // search goes on upwards.
    if (canvas && std::ranges::count(showing, canvas.Get()) > 0) return canvas.Get();
  }
  return nullptr;
}

void MarkAbove(const SceneObject* object) {
  if (Canvas* canvas = FindShowing(object)) canvas->GetContent().MarkChanged();
}

void MarkBelow(const SceneObject* object) {
  for (Canvas* canvas : showing) {
    const SceneObject* ancestor = canvas->GetObject().Get();
    while (ancestor && ancestor != object) ancestor = GetParent(ancestor);
    if (ancestor) canvas->GetContent().MarkChanged();
  }
}

class CanvasDrawing final : public Drawable {
 public:
  void AddTo(DrawList& list) override {
    if (list.IsForShadows()) return;
    // Must come before the loop, since it calls GetShowing and so brings `showing` up to date.
    MergeAll(list);
    for (Canvas* canvas : showing) {
      if (!IsShown(*canvas, list)) continue;
      const Affine& place = canvas->GetObject()->GetWorld();
      // Nested canvases count as being as far away as the outermost one.
      const Vector3& center = canvas->GetRoot().GetObject()->GetPosition();
      canvas->GetContent().AddTo(
          list, place,
          {canvas->GetSortingLayerId(), canvas->GetSortingOrder(), list.GetDistance(center)});
    }
  }

 private:
  static bool IsFor(const Camera& camera, const Canvas& canvas) {
    const Canvas& root = canvas.GetRoot();
    return root.GetRenderMode() == RenderMode::World || root.GetShownBy() == &camera;
  }

  static bool IsShown(Canvas& canvas, const DrawList& list) {
    const Canvas& root = canvas.GetRoot();
    if (!IsFor(list.GetCamera(), canvas)) return false;
    // Skips the layer test below, which the overlay camera's mask of 0 would fail for each layer.
    if (root.IsOverlay()) return true;
    const Ref<SceneObject> object = canvas.GetObject();
    if (root.GetRenderMode() == RenderMode::World) {
      return list.Shows(*object, canvas.GetContent().GetBounds().PlacedBy(object->GetWorld()));
    }
    return (list.GetCamera().GetCullingMask() >> object->GetLayer() & 1) != 0;
  }

  /// A new glyph may empty a full atlas, so canvases that were merged before must be merged again.
  static void MergeAll(const DrawList& list) {
    for (int i = 0; i < 3; i++) {
      const uint32_t generation = GlyphAtlas::Get().GetGeneration();
      for (Canvas* canvas : Canvases::GetShowing()) {
        if (IsFor(list.GetCamera(), *canvas)) canvas->GetContent().Merge(*canvas);
      }
      if (GlyphAtlas::Get().GetGeneration() == generation) return;
    }
  }
};
CanvasDrawing drawing;

}  // namespace

void Canvases::Add(Canvas& canvas) {
  if (enabled.empty()) Drawing::Add(drawing);
  enabled.push_back(&canvas);
  is_sorted = false;
}

void Canvases::Remove(Canvas& canvas) {
  std::erase(enabled, &canvas);
  // Erased at once, since the next Sort may come after the canvas is gone.
  std::erase(showing, &canvas);
  if (enabled.empty()) Drawing::Remove(drawing);
  // Canvases inside the removed one may now have to draw their own graphics.
  is_sorted = false;
}

void Canvases::Note(CanvasPart& part) {
  changes.push_back({part.GetObject(), &part, part.canvas_, part.ShapesOtherCanvases()});
}

void Canvases::Sort() {
  showing.clear();
  std::ranges::copy_if(enabled, std::back_inserter(showing), [](const Canvas* canvas) {
    return canvas->GetOverridesSorting() || &canvas->GetRoot() == canvas;
  });
  std::ranges::sort(showing, [](const Canvas* a, const Canvas* b) {
    return IsBefore(a->GetObject().Get(), b->GetObject().Get());
  });
}

const std::vector<Canvas*>& Canvases::GetShowing() {
  // Sorting comes before the changes are applied, because FindShowing and MarkBelow search
  // `showing`.
  if (std::ranges::any_of(changes, &Change::ShapesOtherCanvases)) is_sorted = false;
  if (!std::exchange(is_sorted, true)) Sort();
  for (const Change& change : changes) {
    if (change.Part) change.Part->is_noted_ = false;
    const SceneObject* object = change.Object.Get();
    Canvas* last = change.SeenBy.Get();
    // Updates just the part if it is still on the same canvas; otherwise, or if Update returns
    // false, the old canvas is marked as a whole.
    const bool is_updated = last && change.Part && last == FindShowing(object) &&
                            last->GetContent().Update(*last, *change.Part);
    if (last && !is_updated) last->GetContent().MarkChanged();
    if (!object) continue;
    if (change.ShapesOtherCanvases) MarkBelow(object);
    if (is_updated) continue;
    // The object may be on another canvas now.
    MarkAbove(object);
    // If the object has a canvas of its own, the first mark may stop there, but the canvas around
    // it can gain or lose graphics too.
    if (change.ShapesOtherCanvases) MarkAbove(GetParent(object));
  }
  changes.clear();
  return showing;
}

static void FitOverlayCamera() {
  const auto width = static_cast<float>(Screen::GetWidth());
  const auto height = static_cast<float>(Screen::GetHeight());
  // On a screen of 1920 by 1080 this gives {960, 540} and half the height is 540, so the view
  // starts at {0, 0}.
  overlay_camera->SetLocalPosition({width / 2, height / 2, 0});
  overlay_camera->Get<Camera>()->SetOrthographicSize(height / 2);
}

const Camera& Canvases::GetOverlayCamera() {
  if (!overlay_camera) {
    overlay_camera = SceneObject::CreateBlueprint("overlay camera");
    const Ref<Camera> camera = overlay_camera->Add<Camera>();
    camera->SetClearMode(ClearMode::Nothing);
    camera->SetCullingMask(0);
    camera->SetOrthographic(true);
    // Reaches as far behind the camera as in front, so graphics at a negative Z are in view as
    // well.
    camera->SetNearPlane(-camera->GetFarPlane());
    Drawing::SetLastCamera(camera.Get());
    FitOverlayCamera();
  }
  return *overlay_camera->Get<Camera>();
}

void Canvases::FitAll() {
  if (overlay_camera) FitOverlayCamera();
  for (Canvas* canvas : enabled) canvas->Fit();
  // Empties the list of changes even if nothing is drawn or touched.
  GetShowing();
}

void Canvases::Stop() {
  // Drawing must let go of the camera before it is destroyed.
  Drawing::SetLastCamera(nullptr);
  overlay_camera.reset();
  changes.clear();
}

}  // namespace Pellix::inline Platform
