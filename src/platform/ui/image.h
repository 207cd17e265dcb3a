#pragma once

#include "platform/ui/graphic.h"
#include "platform/ui/sprite.h"

namespace Pellix::inline Platform {

/// Shows a sprite, stretched over its rectangle; without one, its plain colour.
class Image final : public CopyableComponent<Image, Graphic> {
 public:
  const Ref<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(const Ref<Sprite>& sprite);
  /// The part that is shown, from the left: 0 to 1.
  float GetFillAmount() const { return fill_amount_; }
  void SetFillAmount(float amount);

  Ref<Texture> GetTexture() const override;

 private:
  void Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) override;

  Ref<Sprite> sprite_;
  float fill_amount_ = 1;
};

/// Shows a whole texture, such as what a camera draws.
class RawImage final : public CopyableComponent<RawImage, Graphic> {
 public:
  void SetTexture(const Ref<Texture>& texture);
  Ref<Texture> GetTexture() const override { return texture_; }

 private:
  void Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) override;

  Ref<Texture> texture_;
};

}  // namespace Pellix::inline Platform
