#include "platform/ui/canvas_page.h"

#include <algorithm>
#include <cmath>

#include "platform/rendering/draw_list.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/shader.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"

namespace Pellix::inline Platform {

namespace {

bool Overlap(const Rect& a, const Rect& b) {
  return a.X < b.GetRight() && b.X < a.GetRight() && a.Y < b.GetTop() && b.Y < a.GetTop();
}

/// Converts `place` from the world into `space`.
Affine GetPlaceIn(const Affine& space, const Affine& place) {
  return {space.UndoTurnAndScale(place.AxisX), space.UndoTurnAndScale(place.AxisY),
          space.UndoTurnAndScale(place.AxisZ), space.UndoTurnAndScale(place.Origin - space.Origin)};
}

Color32 Multiply(const Color32& a, const Color& b) {
  const auto part = [](uint8_t value, float factor) {
    return static_cast<float>(value) / 255 * factor;
  };
  return Color32(Color{part(a.R, b.R), part(a.G, b.G), part(a.B, b.B), part(a.A, b.A)});
}

/// Two triangles for every four vertices, from a list that grows as needed.
std::span<const int32_t> GetTriangles(size_t vertex_count) {
  static std::vector<int32_t> triangles;
  while (triangles.size() < vertex_count / 4 * 6) {
    const auto first = static_cast<int32_t>(triangles.size() / 6 * 4);
    for (const int32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
  }
  return std::span(triangles).first(vertex_count / 4 * 6);
}

/// The smallest rectangle that contains `rect` after its transformation by `place`.
Rect GetBoundsAt(const Affine& place, const Rect& rect) {
  const Vector2 center = rect.GetPoint({0.5F, 0.5F});
  const Bounds bounds =
      Bounds{{center.X, center.Y, 0}, {rect.Width / 2, rect.Height / 2, 0}}.PlacedBy(place);
  return {bounds.Center.X - bounds.HalfSize.X, bounds.Center.Y - bounds.HalfSize.Y,
          bounds.HalfSize.X * 2, bounds.HalfSize.Y * 2};
}

}  // namespace

Rect GetBoundsOn(const Canvas& canvas, const SceneObject& object, const Rect& rect) {
  return GetBoundsAt(GetPlaceIn(canvas.GetObject()->GetWorld(), object.GetWorld()), rect);
}

Graphic* CanvasEntry::GetShown() const {
  return Owner && Owner->IsEnabled() && Owner->GetObject()->IsActiveInHierarchy() ? Owner.Get()
                                                                                  : nullptr;
}

CanvasPage::Batch& CanvasPage::FindBatch(const CanvasEntry& entry, const Rect& bounds) {
  // Destroyed assets count as null.
  const Ref<Material> own = entry.Owner->GetOwnMaterial().Get();
  const Ref<Texture> picture = entry.Owner->GetTexture().Get();
  const auto covers = [&](const Rect& member) { return Overlap(member, bounds); };
  // A graphic may join an earlier batch that looks alike, unless it covers part of a later batch.
  for (size_t i = batch_count_; i > 0; i--) {
    Batch& batch = *batches_[i - 1];
    if (batch.Own == own && batch.Picture == picture && batch.Clip == entry.Clip) return batch;
    if (std::ranges::any_of(batch.Members, covers)) break;
  }
  if (batch_count_ == batches_.size()) batches_.push_back(std::make_unique<Batch>());
  Batch& batch = *batches_[batch_count_++];
  batch.Own = own;
  batch.Picture = picture;
  batch.Clip = entry.Clip;
  batch.Members.clear();
  batch.Positions.clear();
  batch.Coordinates.clear();
  batch.Colors.clear();
  return batch;
}

void CanvasPage::Add(const CanvasEntry& entry, const Affine& canvas, float pixels_per_unit) {
  if (!entry.GetShown()) return;
  Graphic& graphic = *entry.Owner;
  Color tint = graphic.GetTint();
  tint.A *= entry.Alpha;
  // Hidden screens keep changing, but need no meshes.
  if (tint.A <= 0) return;
  const std::vector<GraphicVertex>& vertices = graphic.GetMesh(pixels_per_unit).Vertices;
  if (vertices.empty()) return;

  const Affine place = GetPlaceIn(canvas, graphic.GetObject()->GetWorld());
  const Rect bounds = GetBoundsAt(place, graphic.GetMeshBounds());
  if (std::isnan(bounds.GetRight() + bounds.GetTop())) {
    return Drawing::ReportNowhere(graphic.GetObject());
  }
  if (!Overlap(bounds, entry.Clip)) return;
  Batch& batch = FindBatch(entry, bounds);
  batch.Members.push_back(bounds);
  // Makes the overlapping copies of an outline together as opaque as the text.
  const Color copy_tint = {tint.R, tint.G, tint.B,
                           GetOpacityOfCopy(tint.A, vertices.front().Copies)};
  const bool is_tinted = tint.R != 1 || tint.G != 1 || tint.B != 1 || tint.A != 1;
  for (const GraphicVertex& vertex : vertices) {
    batch.Positions.push_back(place * vertex.Position);
    batch.Coordinates.push_back(vertex.Coordinate);
    batch.Colors.push_back(is_tinted ? Multiply(vertex.Tint, vertex.Copies > 1 ? copy_tint : tint)
                                     : vertex.Tint);
  }
}

bool CanvasPage::HasLostAsset() const {
  return std::ranges::any_of(std::span(batches_).first(batch_count_), [](const auto& batch) {
    return (batch->Own.IsSet() && !batch->Own) || (batch->Picture.IsSet() && !batch->Picture);
  });
}

void CanvasPage::Merge(const Canvas& canvas, std::span<const CanvasEntry> entries) {
  if (std::exchange(is_merged_, true) && !HasLostAsset()) return;
  batch_count_ = 0;
  const Affine& place = canvas.GetObject()->GetWorld();
  const float pixels_per_unit = canvas.GetPixelsPerUnit();
  for (const CanvasEntry& entry : entries) Add(entry, place, pixels_per_unit);

  static const int kPicture = Shader::GetPropertyId("_MainTex");
  for (size_t i = 0; i < batch_count_; i++) {
    Batch& batch = *batches_[i];
    if (!batch.Standard.GetShader()) batch.Standard.SetShader(Shader::Find("Pellix/Flat"));
    Material& surface = batch.Own ? *batch.Own : batch.Standard;
    if (!batch.Own || batch.Picture) surface.SetTexture(kPicture, batch.Picture);
    Mesh& mesh = batch.Geometry;
    // Unchanged data is not uploaded again.
    if (mesh.GetVertices() != batch.Positions) mesh.SetVertices(batch.Positions);
    if (mesh.GetTextureCoordinates() != batch.Coordinates) {
      mesh.SetTextureCoordinates(batch.Coordinates);
    }
    if (mesh.GetColors() != batch.Colors) mesh.SetColors(batch.Colors);
    const std::span<const int32_t> triangles = GetTriangles(batch.Positions.size());
    if (mesh.GetTriangles().size() != triangles.size()) mesh.SetTriangles(triangles);
  }
}

void CanvasPage::AddTo(DrawList& list, const Affine& place, const DrawOrder& order) const {
  for (size_t i = 0; i < batch_count_; i++) {
    const Batch& batch = *batches_[i];
    const Rect& clip = batch.Clip;
    list.Add({.Geometry = &batch.Geometry,
              .Surface = batch.Own ? batch.Own.Get() : &batch.Standard,
              .Place = &place,
              .Extra = {clip.X, clip.Y, clip.GetRight(), clip.GetTop()}},
             order);
  }
}

void CanvasPage::AddBounds(Box& box) const {
  for (size_t i = 0; i < batch_count_; i++) box.Add(batches_[i]->Geometry.GetBounds());
}

}  // namespace Pellix::inline Platform
