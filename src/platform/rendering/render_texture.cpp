/*
 * Keeps released render textures for reuse. `GetTemporary` takes one of equal size and depth out
 * of the list or creates it, `ReleaseTemporary` puts it back, and `FinishFrame` destroys those
 * that stay there too long. Textures in use aren't in the list, so they don't age.
 */
#include "platform/rendering/render_texture.h"

#include <algorithm>
#include <vector>

namespace Pellix::inline Platform {

namespace {

constexpr int kIdleFrames = 10;

struct FreeTexture {
  Ref<RenderTexture> Target;
  int FramesLeft;
};
std::vector<FreeTexture> free_textures;

}  // namespace

RenderTexture::RenderTexture(int width, int height, int depth_bits)
    : Texture("RenderTexture", width, height), depth_bits_(depth_bits) {
  SetFilterMode(FilterMode::Point);
  SetWrapMode(WrapMode::Clamp);
}

Ref<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depth_bits) {
  // A requested width of 0 is compared as 1, the size that such a texture really has.
  const auto fits = [&](const FreeTexture& free) {
    return free.Target && free.Target->GetWidth() == std::max(width, 1) &&
           free.Target->GetHeight() == std::max(height, 1) &&
           free.Target->GetDepthBits() == depth_bits;
  };
  const auto found = std::ranges::find_if(free_textures, fits);
  if (found == free_textures.end()) return CreateAsset<RenderTexture>(width, height, depth_bits);
  const Ref<RenderTexture> texture = found->Target;
  free_textures.erase(found);
  return texture;
}

void RenderTexture::ReleaseTemporary(const Ref<RenderTexture>& texture) {
  // A texture that is released twice must not be listed twice, or two callers could get it.
  const bool is_free =
      std::ranges::find(free_textures, texture, &FreeTexture::Target) != free_textures.end();
  if (texture && !is_free) free_textures.push_back({texture, kIdleFrames});
}

void RenderTexture::FinishFrame() {
  std::erase_if(free_textures, [](FreeTexture& free) {
    // Tested before it is lowered: a texture survives ten calls and is destroyed in the eleventh.
    if (free.Target && free.FramesLeft-- > 0) return false;
    Platform::Destroy(free.Target);
    return true;
  });
}

}  // namespace Pellix::inline Platform
