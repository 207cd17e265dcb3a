/*
 * Turns the enabled cameras and drawables into calls to the back end. `DrawFrame` clears the
 * screen, draws the cameras in order and presents the picture. For each camera, `DrawCamera` fills
 * a `DrawView` with sorted items and, where needed, shadows, hands it to the back end and then
 * runs the image effects. `Start` has to come first, since drawing without a back end does
 * nothing. The draw lists are shared by all cameras, so a view is good only until the next camera
 * is drawn.
 */
#include "platform/rendering/drawing.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "platform/rendering/camera.h"
#include "platform/rendering/cube.h"
#include "platform/rendering/image_effect.h"
#include "platform/rendering/light.h"
#include "platform/rendering/lighting.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/render_settings.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

std::unique_ptr<BackEnd> back_end;

// All enabled drawables and cameras.
std::vector<Drawable*> drawables;
std::vector<Camera*> cameras;
// Drawn after the others whatever its depth. This is a plain pointer, so it must be replaced
// through `SetLastCamera` before the camera is destroyed.
Camera* last_camera = nullptr;
bool skips_frames = false;

// These lists are refilled for each camera, and only kept to reuse their memory.
DrawList seen;
DrawList casters;

// Call `Begin` or `BeginShadows` on the list first, as they set the camera and empty it. The
// result points into the list's own memory and holds until the list is sorted again. A drawable
// that throws loses only what it had yet to add; the others are still asked.
std::span<const DrawItem> Collect(DrawList& list) {
  for (Drawable* drawable : drawables) {
    try {
      drawable->AddTo(list);
    } catch (...) {
      Console::WriteException(std::current_exception(), "a Drawable");
    }
  }
  return list.Sort();
}

/// The sky is a cube around the camera, which the back end draws behind everything.
void AddSky(DrawList& list, const Camera& camera) {
  const Material* material = RenderSettings::Get().SkyMaterial.Get();
  if (!material || !material->GetShader()) return;
  // Static because the item keeps a pointer to it until the back end has drawn. Each camera
  // overwrites it.
  static Affine place;
  // The cube has size 1, so with a far plane of 1000 its sides are 500 away and its corners about
  // 866, still within the far plane.
  place =
      Affine::Place(camera.GetObject()->GetPosition(), {}, Vector3::One() * camera.GetFarPlane());
  list.Add({.Geometry = GetCubeMesh().Get(), .SubMesh = 0, .Surface = material, .Place = &place});
}

// Fills in the view's shadows, or leaves them unset if shadows are off or nothing casts any.
void AddShadows(DrawView& view, const Camera& camera, const Light& sun) {
  const QualitySettings& quality = QualitySettings::Get();
  if (sun.GetShadows() == LightShadows::None || quality.Shadows == ShadowQuality::Disable) return;
  const int size = quality.ShadowSize == ShadowResolution::High ? 2048 : 1024;
  const ShadowBox box = FitShadows(camera, sun, size);
  casters.BeginShadows(camera, Frustum(box.Projection));
  const std::span<const DrawItem> items = Collect(casters);
  if (items.empty()) return;
  view.Shadows = {items, size};
  view.Values.ShadowProjection = box.Projection;
  // Turns the bias from a length into a fraction of the box's depth: 0.05 in a box of length 50
  // becomes 0.001.
  view.Values.Eye.W = sun.GetShadowBias() / box.Length;
  view.Values.LightDirection.W = sun.GetShadowStrength();
  view.Values.LightColor.W = sun.GetShadowNormalBias();
}

/// False, and warns once, if the camera's position or projection is infinite or NaN.
bool CanLook(const Camera& camera) {
  const Matrix4 view = camera.GetViewProjection();
  // Adding up a column finds a bad element anywhere in it, because infinity and NaN survive the
  // sum; infinity minus infinity gives NaN.
  const bool is_sound = std::ranges::all_of(view.Columns, [](const Vector4& column) {
    return std::isfinite(Dot(column, Vector4{1, 1, 1, 1}));
  });
  if (!is_sound) Drawing::ReportNowhere(camera.GetObject());
  return is_sound;
}

void ApplyEffects(const Camera& camera) {
  // The list is moved out while in use: an effect may draw a camera, which calls `ApplyEffects`.
  static std::vector<Ref<ImageEffect>> memory;
  std::vector<Ref<ImageEffect>> effects = std::exchange(memory, {});
  camera.GetObject()->GetAll(effects);
  for (const Ref<ImageEffect>& effect : effects) {
    // An effect may switch off or destroy the effects after it.
    if (!effect || !effect->IsEnabled()) continue;
    // Read again for each effect, since an earlier one may have changed the camera's target.
    const Ref<RenderTexture> target = camera.GetTargetTexture();
    const Ref<RenderTexture> source =
        RenderTexture::GetTemporary(camera.GetPixelWidth(), camera.GetPixelHeight(), 0);
    // The effect reads this copy while it writes to the target. Each effect thus starts from the
    // result of the one before.
    back_end->CopyTarget(target.Get(), *source);
    try {
      effect->OnRenderImage(source, target);
    } catch (...) {
      // Caught here so that the temporary texture is still released and the later effects still
      // run.
      Console::WriteException(std::current_exception(), "an image effect");
    }
    RenderTexture::ReleaseTemporary(source);
  }
  // Empties the list before it is kept, so that no effects are referenced between calls. If calls
  // were nested, the outer one ends last and its memory is the one that stays.
  effects.clear();
  memory = std::move(effects);
}

}  // namespace

BackEnd* Drawing::GetBackEnd() { return back_end.get(); }

void Drawing::Start(std::unique_ptr<BackEnd> new_back_end) {
  back_end = std::move(new_back_end);
  skips_frames = false;
  // Must precede `BeginFrame`, which reads the number of samples from these settings.
  QualitySettings::Start();
  RenderSettings::Get() = {};
  // Prepares the screen now, since cameras may draw before the first frame.
  BeginFrame();
}

void Drawing::Stop() { back_end.reset(); }

void Drawing::BeginFrame() {
  if (!back_end) return;
  back_end->SetScreen(Screen::GetWidth(), Screen::GetHeight(), QualitySettings::Get().Samples);
}

void Drawing::SetSkipsFrames(bool skips) { skips_frames = skips; }

void Drawing::DrawFrame() {
  if (!back_end || skips_frames) return;
  back_end->Clear(nullptr, Screen::GetClearColor(), /*depth=*/true);
  // Compares depths first and numbers only when these are equal: cameras 1, 2 and 3 with depths 1,
  // 0 and 0 are drawn as 2, 3, 1.
  std::ranges::sort(cameras, {}, [](const Camera* camera) {
    return std::tuple(camera->depth_, camera->number_.Value);
  });
  // Holds `Ref`s, since image effects may switch off or destroy any camera.
  static std::vector<Ref<Camera>> waiting;
  waiting.assign(cameras.begin(), cameras.end());
  for (const Ref<Camera>& camera : waiting) {
    // The first test skips cameras that were destroyed during this loop, the second those that
    // were switched off and so left `cameras`.
    if (camera && std::ranges::count(cameras, camera.Get()) > 0) DrawCamera(*camera);
  }
  if (last_camera) DrawCamera(*last_camera);
  RenderTexture::FinishFrame();
  back_end->Present();
}

// Only the pointer is kept, so a drawable must be removed before it is destroyed. Removing one
// that isn't in the list does nothing.
void Drawing::Add(Drawable& drawable) { drawables.push_back(&drawable); }
void Drawing::Remove(Drawable& drawable) { std::erase(drawables, &drawable); }

void Drawing::SetLastCamera(Camera* camera) { last_camera = camera; }

void Drawing::ReportNowhere(const Ref<SceneObject>& object) {
  // Entries are never taken out, so an object is reported once even if its place recovers and
  // fails again.
  static std::vector<Ref<SceneObject>> reported;
  if (std::ranges::find(reported, object) != reported.end()) return;
  reported.push_back(object);
  Console::Write(ConsoleType::Warning,
                 object->GetName() + " cannot be drawn: its place is not a number");
}

void Drawing::AddCamera(Camera& camera) { cameras.push_back(&camera); }
void Drawing::RemoveCamera(Camera& camera) { std::erase(cameras, &camera); }

void Drawing::DrawCamera(Camera& camera) {
  if (!back_end || !CanLook(camera)) return;
  const ClearMode clears = camera.GetClearMode();
  const Light* sun = Light::GetSun();
  const RenderSettings& settings = RenderSettings::Get();
  // The view below holds plain pointers to the textures, so this `Ref` is kept for the whole
  // method.
  const Ref<Texture> surroundings = settings.GetReflection();
  const Ref<Texture>& of_figures = settings.CharacterReflection;
  DrawView view = {.Target = camera.GetTargetTexture().Get(),
                   .Background = std::nullopt,
                   .ClearsDepth = clears != ClearMode::Nothing,
                   .Values = GetViewValues(camera, sun),
                   .Shadows = std::nullopt,
                   .InWorld = {surroundings.Get(), settings.ReflectionIntensity},
                   .InFigures = {(of_figures ? of_figures : surroundings).Get(),
                                 settings.CharacterReflectionIntensity},
                   .Items = {}};
  // Also sets the colour for `Skybox`, because `AddSky` adds nothing if there is no sky material.
  // The other modes leave the background unset, which keeps the existing colours.
  if (clears == ClearMode::Skybox || clears == ClearMode::SolidColor) {
    view.Background = camera.GetBackgroundColor();
    // `DrawFrame` clears the next frame with this colour.
    if (!view.Target) Screen::SetClearColor(*view.Background);
  }
  seen.Begin(camera);
  if (clears == ClearMode::Skybox) AddSky(seen, camera);
  view.Items = Collect(seen);
  // Shadows need a second pass over all drawables, which is skipped if no visible item receives
  // them. It fills `casters`, so the items in `seen` stay intact.
  if (sun && std::ranges::any_of(view.Items, &DrawItem::ReceivesShadows)) {
    AddShadows(view, camera, *sun);
  }
  back_end->Draw(view);
  // Must follow `Draw`: an effect may draw another camera, which refills the lists that `view`
  // points into.
  ApplyEffects(camera);
}

void Drawing::ClearScreen(bool depth, bool color, const Color& value) {
  if (back_end) back_end->Clear(nullptr, color ? std::optional(value) : std::nullopt, depth);
}

// Without a back end every shader counts as runnable.
bool Drawing::CanRun(const Shader& shader) { return !back_end || back_end->CanRun(shader); }

void Draw(const Ref<Texture>& source, const Ref<RenderTexture>& target,
          const Ref<Material>& material, int pass) {
  if (back_end && source) {
    back_end->DrawFullScreen(*source, target.Get(), material.Get(), pass);
  }
}

// Falls back to a default device, so callers get a valid reference even before `Start`.
const GraphicsDevice& GraphicsDevice::Get() {
  static const GraphicsDevice none;
  return back_end ? back_end->GetDevice() : none;
}

}  // namespace Pellix::inline Platform
