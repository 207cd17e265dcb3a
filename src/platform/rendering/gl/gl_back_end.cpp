/*
 * Draws views, full-screen passes and copies with OpenGL, into render textures or a screen of its
 * own that Present scales to the window. A view goes through its shadow map, then its target, then
 * its items in batches, each with a material's program, state and properties. OpenGL keeps the
 * bound framebuffer, viewport, depth mask and view values from one call to the next, so each step
 * sets what it relies on. SetScreen must come before any drawing, since the screen has no value
 * until then.
 */
#include "platform/rendering/gl/gl_back_end.h"

#include <malloc.h>

#include <array>
#include <utility>

#include "platform/rendering/material.h"
#include "platform/rendering/render_settings.h"

namespace Pellix::inline Platform {

namespace {

/// Drivers, above all software renderers, allocate and free megabytes in each frame. Keeping the
/// memory is faster than returning it to the system each time.
void KeepFreedMemory() {
  // Blocks below 32 MiB come from the heap instead of separate mappings, and up to 128 MiB of free
  // memory at its end is kept.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
}

/// 0 if the driver doesn't report it.
int GetMemoryMb() {
  GLint kilobytes = 0;
  if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
    glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
  }
  return kilobytes / 1024;
}

// Needs a current context, as OpenGL answers no queries without one.
GraphicsDevice DescribeDevice() {
  const auto text = [](GLenum name) {
    return std::string(reinterpret_cast<const char*>(glGetString(name)));
  };
  GLint texture_size = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &texture_size);
  return {.Name = text(GL_RENDERER),
          .Version = text(GL_VERSION),
          .MemoryMb = GetMemoryMb(),
          .MaxTextureSize = texture_size,
          .IsSoftware = text(GL_RENDERER).find("llvmpipe") != std::string::npos ||
                        text(GL_RENDERER).find("softpipe") != std::string::npos,
          .ShaderLevel = epoxy_is_desktop_gl() ? 33 : 30,
          .Supports3DTextures = true,
          .SupportsImageEffects = true};
}

void SetEnabled(GLenum ability, bool enabled) {
  if (enabled) {
    glEnable(ability);
  } else {
    glDisable(ability);
  }
}

void SetNearestDepth(float depth) {
  if (epoxy_is_desktop_gl()) {
    glDepthRange(depth, 1);
  } else {
    // OpenGL ES has only the variant that takes floats.
    glDepthRangef(depth, 1);
  }
}

void SetBlend(BlendMode mode) {
  SetEnabled(GL_BLEND, mode != BlendMode::Off);
  // The target's alpha is computed separately, so that a render texture can itself be blended.
  switch (mode) {
    case BlendMode::Off:
      break;
    case BlendMode::Alpha:
      // Alpha adds up like coverage: 0.5 drawn over 0.5 gives 0.5 + 0.5 · 0.5 = 0.75. Using the
      // source's alpha as its own factor would give just 0.5.
      return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                                 GL_ONE_MINUS_SRC_ALPHA);
    case BlendMode::Add:
      // The factors zero and one leave the target's alpha as it is, here and for Multiply.
      return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    case BlendMode::Multiply:
      return glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
  }
}

// Sets every ability either on or off, because whatever the previous material chose is still in
// force.
void SetState(const ShaderSource& source) {
  SetBlend(source.Blend);
  SetEnabled(GL_CULL_FACE, source.Cull != CullMode::Off);
  glCullFace(source.Cull == CullMode::Front ? GL_FRONT : GL_BACK);
  SetEnabled(GL_DEPTH_TEST, source.Depth != DepthMode::Off);
  // Equal depths must pass: the sky lies at 1, which is also the value of a cleared depth buffer.
  glDepthFunc(GL_LEQUAL);
  glDepthMask(source.Depth == DepthMode::Write);
  // The sky stands at the greatest depth there is, behind everything.
  SetNearestDepth(source.Queue == DrawQueue::Sky ? 1 : 0);
}

}  // namespace

GlBackEnd::GlBackEnd(std::unique_ptr<GlContext> context)
    : context_(std::move(context)), device_(DescribeDevice()) {
  KeepFreedMemory();
  // OpenGL ES 3 filters across the edges of a cube without being asked, and has no such switch.
  if (epoxy_is_desktop_gl()) glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
  // Triangles are clockwise, as the world is left-handed.
  glFrontFace(GL_CW);
  // One triangle larger than the screen covers it without a diagonal seam. Its sides run from -1
  // to 3 and the texture coordinates from 0 to 2, so at the screen's edge, 1, the coordinate is
  // exactly 1.
  full_screen_.SetVertices(std::array<Vector3, 3>{{{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}}});
  full_screen_.SetTextureCoordinates(std::array<Vector2, 3>{{{0, 0}, {0, 2}, {2, 0}}});
  full_screen_.SetTriangles(std::array{0, 1, 2});
}

void GlBackEnd::SetScreen(int width, int height, int samples) {
  if (screen_ && screen_->Fits(width, height, samples)) return;
  // Frees the old screen first, so that the two never take up memory together.
  screen_.reset();
  screen_.emplace(width, height, samples);
}

void GlBackEnd::Clear(const RenderTexture* target, const std::optional<Color>& color, bool depth) {
  SetTarget(target);
  ClearTarget(color, depth);
}

void GlBackEnd::ClearTarget(const std::optional<Color>& color, bool depth) {
  if (color) glClearColor(color->R, color->G, color->B, color->A);
  // glClear obeys the depth mask, which the last material may have switched off.
  if (depth) glDepthMask(GL_TRUE);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
}

// Shadows come first, since drawing them replaces the view values, the framebuffer and the
// viewport that are set afterwards.
void GlBackEnd::Draw(const DrawView& view) {
  if (view.Shadows) DrawShadows(view);
  SetViewValues(view.Values);
  SetTarget(view.Target);
  const bool is_smooth = SmoothTarget(view);
  ClearTarget(view.Background, view.ClearsDepth);
  // The shaders always find a shadow map bound, if only one of a single pixel.
  if (!shadow_map_) shadow_map_.emplace(1);
  shadow_map_->Bind(GlBinding::ShadowMap);
  DrawItems(view, view.Items, nullptr);
  if (is_smooth) smooth_->ResolveInto(assets_.GetTarget(*view.Target).GetFramebuffer());
}

// Redirects a view to a multisampled framebuffer and returns true if the caller must resolve it
// into the target afterwards. The viewport set by SetTarget stays valid, as both have the same
// size.
bool GlBackEnd::SmoothTarget(const DrawView& view) {
  const int samples = screen_->GetSamples();
  const RenderTexture* target = view.Target;
  // A view that draws over an existing picture needs that picture's pixels.
  if (!target || !view.Background || target->GetDepthBits() == 0 || samples <= 1) return false;
  const int width = target->GetWidth();
  const int height = target->GetHeight();
  if (!smooth_ || !smooth_->Fits(width, height, samples, target->GetDepthBits())) {
    smooth_.reset();
    smooth_.emplace(width, height, samples, target->GetDepthBits());
  }
  glBindFramebuffer(GL_FRAMEBUFFER, smooth_->GetFramebuffer());
  return true;
}

void GlBackEnd::SetViewValues(const ViewValues& values) {
  glBindBuffer(GL_UNIFORM_BUFFER, view_values_);
  // Replaces the whole buffer instead of writing into it, so the driver needn't wait for earlier
  // draws that still read the old values.
  glBufferData(GL_UNIFORM_BUFFER, sizeof values, &values, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, GlBinding::View, view_values_);
}

void GlBackEnd::DrawShadows(const DrawView& view) {
  const Shader* caster = Shader::Load("shaders/Pellix/Caster").Get();
  if (!caster) return;
  const int size = view.Shadows->Size;
  if (!shadow_map_ || shadow_map_->GetSize() != size) {
    shadow_map_.reset();
    shadow_map_.emplace(size);
  }
  // Casters are seen from the light, so its projection takes the place of the camera's. Draw sets
  // the view's own values again afterwards.
  ViewValues values;
  values.ViewProjection = view.Values.ShadowProjection;
  SetViewValues(values);
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_map_->GetFramebuffer());
  glViewport(0, 0, size, size);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  // Moves slanting surfaces back, since their depth varies within one pixel of the shadow map.
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(3, 0);
  DrawItems(view, view.Shadows->Casters, caster);
  // Left on, the offset would also push back the surfaces of the view itself.
  glDisable(GL_POLYGON_OFFSET_FILL);
}

// Draws the items batch by batch and changes the material or reflection only where it differs from
// the previous batch. With `only_shader`, as for shadows, that shader replaces each material's
// own, but still reads the material's values.
void GlBackEnd::DrawItems(const DrawView& view, std::span<const DrawItem> items,
                          const Shader* only_shader) {
  const Reflection* reflection = nullptr;
  const Material* surface = nullptr;
  const GlProgram* program = nullptr;
  for (const GlBatch& batch : batches_.Upload(items)) {
    // The surface starts as null, just like that of an item without a material, so the missing
    // program is what makes the first batch choose one.
    if (!program || batch.First->Surface != surface) {
      surface = batch.First->Surface;
      const Shader* own_shader = surface ? surface->GetShader().Get() : nullptr;
      program = UseMaterial(surface, only_shader ? only_shader : own_shader);
    }
    // Items with bones are figures, which have a reflection of their own.
    const Reflection& own = batch.First->Bones.empty() ? view.InWorld : view.InFigures;
    if (std::exchange(reflection, &own) != &own) {
      assets_.BindTexture(GlBinding::Reflection, own.Surroundings, TextureShape::Cube,
                          {0, 0, 0, 1});
    }
    if (program) DrawBatch(batch, *program, own.Strength);
  }
}

// Falls back to the shader for missing ones, and returns null if that can't run either; the caller
// then skips the batch.
const GlProgram* GlBackEnd::UseMaterial(const Material* material, const Shader* shader) {
  if (!shader || !CanRun(*shader)) shader = Shader::Load("shaders/Pellix/Missing").Get();
  if (!shader || !CanRun(*shader)) return nullptr;
  const GlProgram& program = assets_.GetPasses(*shader).front();
  program.Use();
  SetState(shader->GetSource());
  SetProperties(program, material, *shader);
  return &program;
}

void GlBackEnd::DrawBatch(const GlBatch& batch, const GlProgram& program, float reflection) {
  const DrawItem& item = *batch.First;
  const std::vector<LightmapEntry>& lightmaps = RenderSettings::Get().Lightmaps;
  // A negative index turns into a huge one, so -1 fails the comparison below and means no
  // lightmap.
  const auto index = static_cast<size_t>(item.Lightmap);
  const Texture* lightmap = index < lightmaps.size() ? lightmaps[index].Colors.Get() : nullptr;
  if (lightmap) {
    assets_.BindTexture(GlBinding::Lightmap, lightmap, TextureShape::Flat, {0.5F, 0.5F, 0.5F, 1});
  }
  // The first value tells the shader whether to use the lightmap. Without one, its unit may still
  // hold the texture of an earlier batch.
  glUniform4f(program.GetSurfaceLocation(), lightmap ? 1 : 0, item.ReceivesShadows ? 1 : 0,
              reflection, 0);
  assets_.GetMesh(*item.Geometry)
      .Draw(item.SubMesh, batches_.GetPlaces(), batch.Offset, batch.Count);
  draw_call_count_++;
}

/// The material's value, else the global one, else null.
template <class T>
static const T* FindValue(const Material* material, int id) {
  const T* value = material ? material->GetValues().Find<T>(id) : nullptr;
  return value ? value : Shader::GetGlobals().Find<T>(id);
}

void GlBackEnd::SetProperties(const GlProgram& program, const Material* material,
                              const Shader& shader) {
  // Shaders that ignore depth are taken for canvases, whose textures stay sharp at every quality.
  const bool is_flat = shader.GetSource().Depth == DepthMode::Off;
  for (const GlProgram::Uniform& uniform : program.GetUniforms()) {
    const ShaderProperty& property = *uniform.Property;
    if (property.Kind == PropertyKind::Float) {
      const float* value = FindValue<float>(material, property.Id);
      glUniform1f(uniform.Location, value ? *value : property.Default.R);
    } else if (property.Kind == PropertyKind::Color) {
      const Color* value = FindValue<Color>(material, property.Id);
      const Color& color = value ? *value : property.Default;
      glUniform4f(uniform.Location, color.R, color.G, color.B, color.A);
    } else {
      // A texture that was set but is null or destroyed gives the property's default colour, not
      // the global texture.
      const Ref<Texture>* value = FindValue<Ref<Texture>>(material, property.Id);
      assets_.BindTexture(uniform.Unit, value ? value->Get() : nullptr, property.Shape,
                          property.Default, is_flat);
    }
  }
}

void GlBackEnd::DrawFullScreen(const Texture& source, const RenderTexture* target,
                               const Material* material, int pass) {
  static const int kSource = Shader::GetPropertyId("_MainTex");
  const Shader* shader = material ? material->GetShader().Get() : nullptr;
  if (!shader) shader = Shader::Load("shaders/Pellix/Copy").Get();
  const auto index = static_cast<size_t>(pass);
  // A pass that doesn't exist draws nothing; a negative one becomes a huge index and ends here
  // too.
  if (!shader || index >= assets_.GetPasses(*shader).size()) return;
  const GlProgram& program = assets_.GetPasses(*shader)[index];
  SetTarget(target);
  SetViewValues({});
  program.Use();
  SetState(shader->GetSource());
  SetProperties(program, material, *shader);
  // Follows SetProperties, so that the source wins over a "_MainTex" of the material's own.
  for (const GlProgram::Uniform& uniform : program.GetUniforms()) {
    if (uniform.Property->Id == kSource) {
      assets_.BindTexture(uniform.Unit, &source, TextureShape::Flat, {});
    }
  }
  const Affine place;
  const DrawItem item = {.Geometry = &full_screen_, .Place = &place};
  DrawBatch(batches_.Upload({&item, 1}).front(), program);
}

void GlBackEnd::CopyTarget(const RenderTexture* source, const RenderTexture& copy) {
  // Fetched before the bindings below, since creating a target may bind a framebuffer itself.
  const GLuint framebuffer = assets_.GetTarget(copy).GetFramebuffer();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, GetReadable(source));
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  const int width = copy.GetWidth();
  const int height = copy.GetHeight();
  // Copies the lower left part of the source in the copy's size, without scaling.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture GlBackEnd::Read(const RenderTexture* target) {
  Picture picture;
  picture.Width = target ? target->GetWidth() : screen_->GetWidth();
  picture.Height = target ? target->GetHeight() : screen_->GetHeight();
  // Multiplies as size_t, so that large pictures don't overflow an int.
  picture.Pixels.resize(size_t{1} * picture.Width * picture.Height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, GetReadable(target));
  glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE,
               picture.Pixels.data());
  return picture;
}

void GlBackEnd::Present() {
  const int width = context_->GetWindowWidth();
  const int height = context_->GetWindowHeight();
  // A window without an area gets no picture, but the buffers are still swapped.
  if (width > 0 && height > 0) {
    const GLuint picture = GetReadable(nullptr);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, screen_->GetWidth(), screen_->GetHeight(), 0, 0, width, height,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
  }
  context_->SwapBuffers();
}

void GlBackEnd::SetTarget(const RenderTexture* target) {
  glBindFramebuffer(GL_FRAMEBUFFER, target ? assets_.GetTarget(*target).GetFramebuffer()
                                           : screen_->GetFramebuffer());
  // The viewport doesn't follow the framebuffer by itself, so both change together.
  glViewport(0, 0, target ? target->GetWidth() : screen_->GetWidth(),
             target ? target->GetHeight() : screen_->GetHeight());
}

GLuint GlBackEnd::GetReadable(const RenderTexture* target) {
  // OpenGL can't read pixels straight from a multisampled framebuffer, so the screen's samples are
  // combined first.
  return target ? assets_.GetTarget(*target).GetFramebuffer() : screen_->Resolve();
}

}  // namespace Pellix::inline Platform
