#include "platform/rendering/gl/gl_assets.h"

#include <bit>

#include "platform/rendering/quality_settings.h"
#include "platform/rendering/shader_parser.h"
#include "platform/scenes/resources.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

struct CompiledShader final : DeviceCopy {
  // The limit at the time of compiling; a different one later makes the copy outdated.
  int Lod = Shader::GetMaximumLod();
  std::vector<GlProgram> Passes;
};

std::unique_ptr<PixelTexture> CreateSmallest(TextureShape shape) {
  switch (shape) {
    case TextureShape::Flat:
      return std::make_unique<Texture2D>("plain", 1, 1);
    case TextureShape::Volume:
      return std::make_unique<Texture3D>("plain", 1);
    case TextureShape::Cube:
      return std::make_unique<Cubemap>("plain", 1);
  }
  return nullptr;
}

}  // namespace

GlAssets::GlAssets() {
  try {
    // A missing file is treated as empty code and reported like a damaged one. Without common code
    // GetPasses compiles nothing, so every shader ends up without passes.
    common_code_.emplace(Resources::LoadText("shaders/common.glsl").value_or(""));
  } catch (const ShaderError& e) {
    Console::Write(ConsoleType::Error,
                   std::string("Nothing can be drawn without shaders/common.glsl: ") + e.what());
  }
}

const std::vector<GlProgram>& GlAssets::GetPasses(const Shader& shader) {
  const auto* copy = static_cast<const CompiledShader*>(shader.Copy.get());
  if (!copy || copy->Lod != Shader::GetMaximumLod()) {
    auto compiled = std::make_unique<CompiledShader>();
    try {
      const ShaderSource& source = shader.GetSource();
      for (const std::string& code : source.Passes) {
        if (common_code_) compiled->Passes.emplace_back(*common_code_, source.Properties, code);
      }
    } catch (const ShaderError& e) {
      // Drops the passes that compiled before the failing one, so a shader has either all its
      // passes or none.
      compiled->Passes.clear();
      Console::Write(ConsoleType::Error,
                     "The shader " + shader.GetName() + " does not compile: " + e.what());
    }
    // Stored even when empty, so a broken shader is logged once and not at every draw.
    shader.Copy = std::move(compiled);
    upload_count_++;
  }
  return static_cast<const CompiledShader&>(*shader.Copy).Passes;
}

const GlMesh& GlAssets::GetMesh(const Mesh& mesh) {
  if (!mesh.Copy) mesh.Copy = std::make_unique<GlMesh>();
  auto& copy = static_cast<GlMesh&>(*mesh.Copy);
  if (copy.Version != mesh.GetVersion()) {
    copy.Version = mesh.GetVersion();
    copy.Upload(mesh);
    upload_count_++;
  }
  return copy;
}

const GlRenderTexture& GlAssets::GetTarget(const RenderTexture& texture) {
  if (!texture.Copy || texture.Copy->Version != texture.GetVersion()) {
    // A changed render texture gets a new target, and its former contents are lost.
    texture.Copy = std::make_unique<GlRenderTexture>(texture);
    texture.Copy->Version = texture.GetVersion();
  }
  return static_cast<const GlRenderTexture&>(*texture.Copy);
}

GlTextureCopy& GlAssets::GetTexture(const Texture& texture, bool is_flat) {
  const auto* pixels = dynamic_cast<const PixelTexture*>(&texture);
  if (!pixels) {
    GetTarget(static_cast<const RenderTexture&>(texture));
    return static_cast<GlTextureCopy&>(*texture.Copy);
  }
  if (!texture.Copy) texture.Copy = std::make_unique<GlPixelTexture>(*pixels);
  auto& copy = static_cast<GlPixelTexture&>(*texture.Copy);
  // Once used flat, a texture stays at full resolution. Otherwise a canvas and a model sharing it
  // would upload it anew in turns.
  copy.IsFlat |= is_flat;
  const int halvings =
      pixels->HasMipmaps() && !copy.IsFlat ? QualitySettings::Get().MasterTextureLimit : 0;
  if (copy.Version != texture.GetVersion() || copy.GetHalvings() != halvings) {
    copy.Version = texture.GetVersion();
    copy.Upload(*pixels, halvings);
    upload_count_++;
  }
  return copy;
}

const PixelTexture& GlAssets::GetPlainTexture(TextureShape shape, const Color& color) {
  const Color32 pixel(color);
  // Textures are kept by shape and colour, and never removed, so the returned reference stays
  // valid.
  std::unique_ptr<PixelTexture>& plain = plain_textures_[{shape, std::bit_cast<uint32_t>(pixel)}];
  if (!plain) {
    plain = CreateSmallest(shape);
    // One pixel for each layer, so six for a cube.
    plain->SetPixels(std::vector(static_cast<size_t>(plain->GetLayerCount()), pixel));
  }
  return *plain;
}

void GlAssets::BindTexture(int unit, const Texture* texture, TextureShape shape,
                           const Color& stand_in, bool is_flat) {
  // A sampler can only read a texture of its own shape.
  const bool fits = texture && texture->GetShape() == shape;
  const Texture& shown = fits ? *texture : GetPlainTexture(shape, stand_in);
  GetTexture(shown, is_flat).Bind(unit, shown);
}

}  // namespace Pellix::inline Platform
