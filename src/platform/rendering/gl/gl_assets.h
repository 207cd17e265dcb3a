#pragma once

#include <map>
#include <memory>
#include <optional>

#include "platform/rendering/gl/gl_mesh.h"
#include "platform/rendering/gl/gl_program.h"
#include "platform/rendering/gl/gl_target.h"

namespace Pellix::inline Platform {

/// The assets in the graphics memory. Each is uploaded when it is first asked for, and again when
/// it has changed.
class GlAssets {
 public:
  /// Logs an error if the code that all shaders share is missing or damaged.
  GlAssets();

  /// Empty if the shader can't run; the reason is logged.
  const std::vector<GlProgram>& GetPasses(const Shader& shader);
  const GlMesh& GetMesh(const Mesh& mesh);
  const GlRenderTexture& GetTarget(const RenderTexture& texture);
  /// `stand_in`: the colour to show if the texture is null or of another shape. `is_flat`: keeps
  /// the texture's full resolution at every quality, as for canvases.
  void BindTexture(int unit, const Texture* texture, TextureShape shape, const Color& stand_in,
                   bool is_flat = false);

  int64_t GetUploadCount() const { return upload_count_; }

 private:
  GlTextureCopy& GetTexture(const Texture& texture, bool is_flat);
  const PixelTexture& GetPlainTexture(TextureShape shape, const Color& color);

  std::optional<GlCommonCode> common_code_;
  std::map<std::pair<TextureShape, uint32_t>, std::unique_ptr<PixelTexture>> plain_textures_;
  int64_t upload_count_ = 0;
};

}  // namespace Pellix::inline Platform
