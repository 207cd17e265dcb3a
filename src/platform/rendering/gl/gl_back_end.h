#pragma once

#include <memory>
#include <optional>

#include "platform/rendering/back_end.h"
#include "platform/rendering/gl/gl_assets.h"
#include "platform/rendering/gl/gl_batches.h"
#include "platform/rendering/gl/gl_context.h"

namespace Pellix::inline Platform {

class GlBackEnd final : public BackEnd {
 public:
  explicit GlBackEnd(std::unique_ptr<GlContext> context);

  const GraphicsDevice& GetDevice() const override { return device_; }
  bool CanRun(const Shader& shader) override { return !assets_.GetPasses(shader).empty(); }

  void SetScreen(int width, int height, int samples) override;
  void Draw(const DrawView& view) override;
  void Clear(const RenderTexture* target, const std::optional<Color>& color, bool depth) override;
  void DrawFullScreen(const Texture& source, const RenderTexture* target, const Material* material,
                      int pass) override;
  void CopyTarget(const RenderTexture* source, const RenderTexture& copy) override;
  Picture Read(const RenderTexture* target) override;
  void Present() override;

  DrawStatistics GetStatistics() const override {
    return {draw_call_count_, assets_.GetUploadCount()};
  }

 private:
  /// Selects where to draw; null means the screen.
  void SetTarget(const RenderTexture* target);
  void ClearTarget(const std::optional<Color>& color, bool depth);
  /// For antialiased render textures: binds a multisampled framebuffer, to be resolved into the
  /// view's texture later. False if the view must be drawn directly.
  bool SmoothTarget(const DrawView& view);
  GLuint GetReadable(const RenderTexture* target);
  void SetViewValues(const ViewValues& values);

  void DrawShadows(const DrawView& view);
  /// `only_shader`, if given, replaces the items' own shaders.
  void DrawItems(const DrawView& view, std::span<const DrawItem> items, const Shader* only_shader);
  /// Binds `shader` with the values of `material`, or the shader "Missing" if `shader` is null or
  /// can't run. Null if "Missing" can't run either.
  const GlProgram* UseMaterial(const Material* material, const Shader* shader);
  void SetProperties(const GlProgram& program, const Material* material, const Shader& shader);
  void DrawBatch(const GlBatch& batch, const GlProgram& program, float reflection = 0);

  std::unique_ptr<GlContext> context_;
  GraphicsDevice device_;
  GlAssets assets_;
  GlBatches batches_;
  GlBuffer view_values_;
  std::optional<GlScreen> screen_;
  std::optional<GlScreen> smooth_;  // Multisampled; resolved into render textures.
  std::optional<GlShadowMap> shadow_map_;
  Mesh full_screen_;
  int64_t draw_call_count_ = 0;
};

}  // namespace Pellix::inline Platform
