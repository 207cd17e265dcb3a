/*
 * Holds what canvas graphics share: colour, material, tint and a cached mesh. Changes come in two
 * strengths: MarkMeshChanged discards the mesh, while MarkChanged alone reports a change and keeps
 * it, which is enough for material and tint. GetMesh rebuilds on demand by calling the subclass's
 * Fill and then the enabled mesh effects. Running fades wait in a shared list that StepFades
 * advances.
 */
#include "platform/ui/graphic.h"

#include "platform/rendering/shader.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/mesh_effect.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

/// The graphics whose tint is changing.
static std::vector<Ref<Graphic>> fading;
/// The default of `GetMaterial`. Canvases draw with their own materials instead.
static Ref<Material> standard;

void MeshEffect::MarkChanged() {
  if (const Ref<Graphic> graphic = GetObject()->Get<Graphic>()) graphic->MarkMeshChanged();
}

void Graphic::OnWake() {
  const Ref<SceneObject> object = GetObject();
  if (!object->Get<RectTransform>()) object->Add<RectTransform>();
}

void Graphic::MarkMeshChanged() noexcept {
  has_mesh_ = false;
  MarkChanged();
}

void Graphic::SetColor(const Color& color) {
  // Setting an equal colour must not cost a rebuild of the mesh.
  const bool is_same =
      color_.R == color.R && color_.G == color.G && color_.B == color.B && color_.A == color.A;
  if (is_same) return;
  color_ = color;
  MarkMeshChanged();
}

Ref<Material> Graphic::GetMaterial() const {
  if (material_.Get()) return material_.Get();
  // Created at the first request and then shared by the graphics without a material of their own.
  if (!standard) standard = CreateAsset<Material>(Shader::Find("Pellix/Flat"), "canvas");
  return standard;
}

void Graphic::SetMaterial(const Ref<Material>& material) {
  // Storing null for the standard material keeps GetOwnMaterial null even after
  // `SetMaterial(GetMaterial())`.
  material_ = material == standard ? nullptr : material;
  MarkChanged();
}

void Graphic::CrossFadeColor(const Color& target, float seconds, bool ignores_time_scale,
                             bool fades_alpha) {
  Color reached = target;
  // The alpha stays where it is at this moment, so an alpha fade under way stops there.
  if (!fades_alpha) reached.A = tint_.Get().A;
  StartFade(reached, seconds, ignores_time_scale);
}

void Graphic::CrossFadeAlpha(float target, float seconds, bool ignores_time_scale) {
  Color reached = tint_.Get();
  reached.A = target;
  StartFade(reached, seconds, ignores_time_scale);
}

void Graphic::SetTintAlpha(float alpha) { CrossFadeAlpha(alpha, 0, /*ignores_time_scale=*/true); }

void Graphic::StartFade(const Color& target, float seconds, bool ignores_time_scale) {
  // Asks about the previous fade, so it must come before Start. Adding the graphic on each call
  // would let one pass of StepFades step the same tint several times.
  if (tint_.IsOver() && seconds > 0) fading.emplace_back(this);
  tint_.Start(target, seconds, ignores_time_scale);
  MarkChanged();
}

void Graphic::StepFades() {
  std::erase_if(fading, [](const Ref<Graphic>& graphic) {
    // Drops graphics that are gone and fades that ended without a step, such as one replaced by a
    // change in zero seconds.
    if (!graphic || graphic->tint_.IsOver()) return true;
    graphic->tint_.Step();
    graphic->MarkChanged();
    return graphic->tint_.IsOver();
  });
}

void Graphic::Shape(const Canvas&, CanvasState& state) { state.Shown = this; }

const Rect& Graphic::GetRect() const {
  // Static because the method returns a reference, which must outlive the call.
  static const Rect kNone;
  const Ref<RectTransform> frame = GetObject()->Get<RectTransform>();
  return frame ? frame->GetRect() : kNone;
}

const MeshBuilder& Graphic::GetMesh(float pixels_per_unit) {
  const Rect& rect = GetRect();
  const bool is_same = has_mesh_ && rect == mesh_rect_ && mesh_scale_ == pixels_per_unit &&
                       mesh_source_ == GetSourceVersion();
  if (is_same) return mesh_;
  // Read before `Fill`, which may change the version.
  mesh_source_ = GetSourceVersion();
  // Fill may add nothing, as an image with fill amount 0 does, so old vertices must go first.
  mesh_.Vertices.clear();
  Fill(mesh_, rect, pixels_per_unit);
  static std::vector<Ref<MeshEffect>> effects;
  effects.clear();
  GetObject()->GetAll(effects);
  // Each effect works on the result of those before it, so their order matters.
  for (const Ref<MeshEffect>& effect : effects) {
    if (effect->IsEnabled()) effect->ModifyMesh(mesh_);
  }
  // Taken after the effects, so the bounds include whatever they added or moved.
  mesh_bounds_ = mesh_.GetBounds();
  has_mesh_ = true;
  mesh_rect_ = rect;
  mesh_scale_ = pixels_per_unit;
  return mesh_;
}

}  // namespace Pellix::inline Platform
