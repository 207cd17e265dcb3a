#pragma once

#include <map>
#include <memory>

#include "platform/rendering/back_end.h"
#include "platform/rendering/gl/gl_batches.h"
#include "platform/rendering/gl/gl_context.h"
#include "platform/rendering/gl/gl_mesh.h"
#include "platform/rendering/gl/gl_program.h"
#include "platform/rendering/gl/gl_target.h"

namespace Pellix::inline Platform {

/// Draws with OpenGL. What it is asked to draw and has not seen in this version, it uploads first.
class GlBackEnd final : public BackEnd {
 public:
  explicit GlBackEnd(std::unique_ptr<GlContext> context);

  const GraphicsDevice& GetDevice() const override { return device_; }
  bool CanRun(const Shader& shader) override { return !GetPasses(shader).empty(); }

  void SetScreen(int width, int height, int samples) override;
  void Draw(const DrawView& view) override;
  void Clear(const RenderTexture* target, const std::optional<Color>& color, bool depth) override;
  void DrawFullScreen(const Texture& source, const RenderTexture* target, const Material* material,
                      int pass) override;
  void CopyTarget(const RenderTexture* source, const RenderTexture& copy) override;
  Picture Read(const RenderTexture* target) override;
  void Present() override;

  const DrawStatistics& GetStatistics() const override { return statistics_; }

 private:
  using Passes = std::vector<GlProgram>;

  /// Empty if the shader does not compile, with a line on the console the first time.
  const Passes& GetPasses(const Shader& shader);
  const GlMesh& GetMesh(const Mesh& mesh);
  GlTextureCopy& GetTexture(const Texture& texture);
  const GlRenderTexture& GetTarget(const RenderTexture& texture);

  /// Draws into the target (null: the screen) from here on.
  void SetTarget(const RenderTexture* target);
  GLuint GetReadable(const RenderTexture* target);

  void SetViewValues(const ViewValues& values);
  void DrawShadows(const DrawView& view);
  /// With the shader instead of the items' own if it is given.
  void DrawItems(std::span<const DrawItem> items, const Shader* only_shader);
  /// The shader, or the stand-in for one that is missing or broken; null if nothing works.
  const Shader* FindWorking(const Shader* shader);
  void SetState(const ShaderSource& source);
  void SetUniforms(const GlProgram& program, const Material* material);
  void BindTexture(int unit, const Texture* texture, PropertyKind kind, const Color& missing);

  std::unique_ptr<GlContext> context_;
  GraphicsDevice device_;
  DrawStatistics statistics_;
  std::optional<GlCommonCode> common_code_;  // None if it is missing or damaged.
  std::optional<GlScreen> screen_;
  std::optional<GlShadowMap> shadow_map_;
  GlBuffer view_values_;
  GlBatches batches_;
  std::map<uint64_t, std::unique_ptr<PixelTexture>> plain_textures_;  // By kind and colour.
  Mesh full_screen_;
};

}  // namespace Pellix::inline Platform
