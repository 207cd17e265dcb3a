#include "platform/rendering/gl/gl_back_end.h"

#include <malloc.h>

#include <array>
#include <cstring>

#include "platform/console.h"
#include "platform/rendering/material.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/render_settings.h"
#include "platform/rendering/shader_parser.h"
#include "platform/resources.h"

namespace Pellix::inline Platform {

namespace {

struct CompiledShader final : DeviceCopy {
  std::vector<GlProgram> Passes;
};

/// Drivers, above all those that draw by software, take megabytes for a frame and give them back.
/// Left alone, the C library returns them to the system each time, which costs more than the frame.
void KeepFreedMemory() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
}

/// 0 unless the driver tells.
int GetMemoryMb() {
  GLint kilobytes = 0;
  if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
    glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
  }
  return kilobytes / 1024;
}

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
    glDepthRangef(depth, 1);
  }
}

void SetBlend(BlendMode mode) {
  SetEnabled(GL_BLEND, mode != BlendMode::Off);
  // The target's opacity grows as paint does, so that a render texture can itself be blended.
  switch (mode) {
    case BlendMode::Off:
      break;
    case BlendMode::Alpha:
      return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                                 GL_ONE_MINUS_SRC_ALPHA);
    case BlendMode::Add:
      return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    case BlendMode::Multiply:
      return glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
  }
}

}  // namespace

GlBackEnd::GlBackEnd(std::unique_ptr<GlContext> context)
    : context_(std::move(context)), device_(DescribeDevice()) {
  KeepFreedMemory();
  try {
    common_code_.emplace(Resources::LoadText("shaders/common.glsl").value_or(""));
  } catch (const ShaderError& e) {
    Console::Write(ConsoleType::Error,
                   std::string("Nothing can be drawn without shaders/common.glsl: ") + e.what());
  }
  // Triangles are clockwise, as the world is left-handed.
  glFrontFace(GL_CW);
  full_screen_.SetVertices(std::array<Vector3, 3>{{{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}}});
  full_screen_.SetTextureCoordinates(std::array<Vector2, 3>{{{0, 0}, {0, 2}, {2, 0}}});
  full_screen_.SetTriangles(std::array{0, 1, 2});
}

void GlBackEnd::SetScreen(int width, int height, int samples) {
  if (screen_ && screen_->Fits(width, height, samples)) return;
  screen_.reset();
  screen_.emplace(width, height, samples);
}

void GlBackEnd::Clear(const RenderTexture* target, const std::optional<Color>& color, bool depth) {
  SetTarget(target);
  if (color) glClearColor(color->R, color->G, color->B, color->A);
  if (depth) glDepthMask(GL_TRUE);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
}

void GlBackEnd::Draw(const DrawView& view) {
  if (view.Shadows) DrawShadows(view);
  SetViewValues(view.Values);
  Clear(view.Target, view.Background, view.ClearsDepth);
  if (!shadow_map_) shadow_map_.emplace(1);
  shadow_map_->Bind(GlBinding::ShadowMap);
  BindTexture(GlBinding::Reflection, view.Reflection, PropertyKind::Cubemap, {0, 0, 0, 1});
  DrawItems(view.Items, nullptr);
}

void GlBackEnd::SetViewValues(const ViewValues& values) {
  glBindBuffer(GL_UNIFORM_BUFFER, view_values_);
  glBufferData(GL_UNIFORM_BUFFER, sizeof values, &values, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, GlBinding::View, view_values_);
}

void GlBackEnd::DrawShadows(const DrawView& view) {
  const Shader* caster = Shader::Find("Pellix/Caster").Get();
  if (!caster) return;
  const int size = view.Shadows->Size;
  if (!shadow_map_ || shadow_map_->GetSize() != size) {
    shadow_map_.reset();
    shadow_map_.emplace(size);
  }
  ViewValues values;
  values.ViewProjection = view.Values.ShadowProjection;
  SetViewValues(values);
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_map_->GetFramebuffer());
  glViewport(0, 0, size, size);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  // The more a surface slants from the light, the more depth lies within one pixel of the map.
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(3, 0);
  DrawItems(view.Shadows->Casters, caster);
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void GlBackEnd::DrawItems(std::span<const DrawItem> items, const Shader* only_shader) {
  const Material* last_surface = nullptr;
  const GlProgram* program = nullptr;
  int last_lightmap = -1;
  for (const GlBatch& batch : batches_.Upload(items)) {
    const DrawItem& item = *batch.First;
    if (!program || item.Surface != last_surface) {
      last_surface = item.Surface;
      const Shader* shader = only_shader    ? only_shader
                             : item.Surface ? item.Surface->GetShader().Get()
                                            : nullptr;
      shader = FindWorking(shader);
      program = shader ? &GetPasses(*shader).front() : nullptr;
      if (!program) continue;
      program->Use();
      SetState(shader->GetSource());
      SetUniforms(*program, item.Surface);
    }
    const std::vector<LightmapEntry>& lightmaps = RenderSettings::Get().Lightmaps;
    const auto lightmap = static_cast<size_t>(item.Lightmap);
    const Texture* light = lightmap < lightmaps.size() ? lightmaps[lightmap].Colors.Get() : nullptr;
    if (item.Lightmap != last_lightmap) {
      last_lightmap = item.Lightmap;
      BindTexture(GlBinding::Lightmap, light, PropertyKind::Texture2D, {1, 1, 1, 1});
    }
    glUniform4f(program->GetSurfaceLocation(), light ? 1 : 0, item.ReceivesShadows ? 1 : 0, 0, 0);
    const GlMesh& mesh = GetMesh(*item.Geometry);
    mesh.Draw(item.SubMesh, batches_.GetPlaces(), batch.Offset, batch.Count);
    statistics_.DrawCalls++;
  }
}

const Shader* GlBackEnd::FindWorking(const Shader* shader) {
  if (shader && CanRun(*shader)) return shader;
  const Shader* stand_in = Shader::Find("Pellix/Missing").Get();
  return stand_in && CanRun(*stand_in) ? stand_in : nullptr;
}

void GlBackEnd::SetState(const ShaderSource& source) {
  SetBlend(source.Blend);
  SetEnabled(GL_CULL_FACE, source.Cull != CullMode::Off);
  glCullFace(source.Cull == CullMode::Front ? GL_FRONT : GL_BACK);
  SetEnabled(GL_DEPTH_TEST, source.Depth != DepthMode::Off);
  glDepthFunc(GL_LEQUAL);
  glDepthMask(source.Depth == DepthMode::Write);
  // The sky stands at the greatest depth there is, behind everything.
  SetNearestDepth(source.Queue == DrawQueue::Sky ? 1 : 0);
}

/// What the material says, else what holds for all, else the shader's default.
template <class T>
static const T* FindValue(const Material* material, int id) {
  const T* value = material ? material->GetValues().Find<T>(id) : nullptr;
  return value ? value : Shader::GetGlobals().Find<T>(id);
}

void GlBackEnd::SetUniforms(const GlProgram& program, const Material* material) {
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
      const Ref<Texture>* value = FindValue<Ref<Texture>>(material, property.Id);
      BindTexture(uniform.Unit, value ? value->Get() : nullptr, property.Kind, property.Default);
    }
  }
}

void GlBackEnd::BindTexture(int unit, const Texture* texture, PropertyKind kind,
                            const Color& missing) {
  const bool fits = kind == PropertyKind::Cubemap ? dynamic_cast<const Cubemap*>(texture) != nullptr
                    : kind == PropertyKind::Texture3D
                        ? dynamic_cast<const Texture3D*>(texture) != nullptr
                        : texture != nullptr;
  if (!fits) {
    const Color32 color(missing);
    uint32_t bits = 0;
    std::memcpy(&bits, &color, sizeof bits);
    std::unique_ptr<PixelTexture>& plain = plain_textures_[uint64_t{bits} << 8 | int(kind)];
    if (!plain) {
      if (kind == PropertyKind::Cubemap) {
        plain = std::make_unique<Cubemap>("plain", 1);
      } else if (kind == PropertyKind::Texture3D) {
        plain = std::make_unique<Texture3D>("plain", 1);
      } else {
        plain = std::make_unique<Texture2D>("plain", 1, 1);
      }
      plain->SetPixels(std::vector(6, color));
    }
    texture = plain.get();
  }
  GetTexture(*texture).Bind(unit, *texture);
}

void GlBackEnd::DrawFullScreen(const Texture& source, const RenderTexture* target,
                               const Material* material, int pass) {
  static const int kSource = Shader::GetPropertyId("_MainTex");
  const Shader* shader = material ? material->GetShader().Get() : nullptr;
  if (!shader) shader = Shader::Find("Pellix/Copy").Get();
  if (!shader) return;
  const Passes& passes = GetPasses(*shader);
  const auto index = static_cast<size_t>(pass);
  if (index >= passes.size()) return;
  const GlProgram& program = passes[index];
  SetTarget(target);
  SetViewValues({});
  const Affine place;
  const DrawItem item = {.Geometry = &full_screen_, .Place = &place};
  batches_.Upload({&item, 1});
  program.Use();
  SetState(shader->GetSource());
  SetUniforms(program, material);
  for (const GlProgram::Uniform& uniform : program.GetUniforms()) {
    if (uniform.Property->Id == kSource) GetTexture(source).Bind(uniform.Unit, source);
  }
  GetMesh(full_screen_).Draw(0, batches_.GetPlaces(), 0, 1);
  statistics_.DrawCalls++;
}

void GlBackEnd::CopyTarget(const RenderTexture* source, const RenderTexture& copy) {
  const GLuint readable = GetReadable(source);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, readable);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GetTarget(copy).GetFramebuffer());
  const int width = copy.GetWidth();
  const int height = copy.GetHeight();
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture GlBackEnd::Read(const RenderTexture* target) {
  Picture picture;
  picture.Width = target ? target->GetWidth() : screen_->GetWidth();
  picture.Height = target ? target->GetHeight() : screen_->GetHeight();
  picture.Pixels.resize(size_t{1} * picture.Width * picture.Height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, GetReadable(target));
  glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE,
               picture.Pixels.data());
  return picture;
}

void GlBackEnd::Present() {
  const int width = context_->GetWindowWidth();
  const int height = context_->GetWindowHeight();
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
  glBindFramebuffer(GL_FRAMEBUFFER,
                    target ? GetTarget(*target).GetFramebuffer() : screen_->GetFramebuffer());
  glViewport(0, 0, target ? target->GetWidth() : screen_->GetWidth(),
             target ? target->GetHeight() : screen_->GetHeight());
}

GLuint GlBackEnd::GetReadable(const RenderTexture* target) {
  return target ? GetTarget(*target).GetFramebuffer() : screen_->Resolve();
}

const GlBackEnd::Passes& GlBackEnd::GetPasses(const Shader& shader) {
  if (!shader.Copy) {
    auto compiled = std::make_unique<CompiledShader>();
    try {
      const ShaderSource& source = shader.GetSource();
      for (const std::string& code : source.Passes) {
        if (common_code_) compiled->Passes.emplace_back(*common_code_, source.Properties, code);
      }
    } catch (const ShaderError& e) {
      compiled->Passes.clear();
      Console::Write(ConsoleType::Error,
                     "The shader " + shader.GetName() + " does not compile: " + e.what());
    }
    shader.Copy = std::move(compiled);
    statistics_.Uploads++;
  }
  return static_cast<const CompiledShader&>(*shader.Copy).Passes;
}

const GlMesh& GlBackEnd::GetMesh(const Mesh& mesh) {
  if (!mesh.Copy) mesh.Copy = std::make_unique<GlMesh>();
  auto& copy = static_cast<GlMesh&>(*mesh.Copy);
  if (copy.Version != mesh.GetVersion()) {
    copy.Version = mesh.GetVersion();
    copy.Upload(mesh);
    statistics_.Uploads++;
  }
  return copy;
}

GlTextureCopy& GlBackEnd::GetTexture(const Texture& texture) {
  if (!texture.Copy) {
    if (const auto* target = dynamic_cast<const RenderTexture*>(&texture)) {
      GetTarget(*target);
    } else {
      texture.Copy = std::make_unique<GlPixelTexture>(static_cast<const PixelTexture&>(texture));
    }
  }
  if (const auto* pixels = dynamic_cast<const PixelTexture*>(&texture)) {
    auto& copy = static_cast<GlPixelTexture&>(*texture.Copy);
    const int halvings = QualitySettings::Get().MasterTextureLimit;
    if (copy.Version != texture.GetVersion() || copy.GetHalvings() != halvings) {
      copy.Version = texture.GetVersion();
      copy.Upload(*pixels, halvings);
      statistics_.Uploads++;
    }
  }
  return static_cast<GlTextureCopy&>(*texture.Copy);
}

const GlRenderTexture& GlBackEnd::GetTarget(const RenderTexture& texture) {
  if (!texture.Copy || texture.Copy->Version != texture.GetVersion()) {
    texture.Copy = std::make_unique<GlRenderTexture>(texture);
    texture.Copy->Version = texture.GetVersion();
  }
  return static_cast<const GlRenderTexture&>(*texture.Copy);
}

}  // namespace Pellix::inline Platform
