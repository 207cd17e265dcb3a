#pragma once

#include "platform/ui/graphic.h"
#include "platform/ui/sprite.h"

namespace Pellix::inline Platform {

/// From where an image is filled if only a part is shown. The circular methods begin at the top and
/// turn about the centre; they stretch a sprite's border with the rest.
PELLIX_ENUM(FillMethod, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise);

/// How a sprite fits into a rectangle of other proportions. `Cover` crops the sprite unless
/// it has a border, `Contain` leaves empty margins.
PELLIX_ENUM(ImageFit, Stretch, Cover, Contain);

/// Shows a sprite in its rectangle; without a sprite, its plain colour.
class Image final : public CopyableComponent<Image, Graphic> {
 public:
  const Ref<Sprite>& GetSprite() const { return sprite_.Get(); }
  void SetSprite(const Ref<Sprite>& sprite);
  /// The share that is shown: 0 to 1.
  float GetFillAmount() const { return fill_amount_; }
  void SetFillAmount(float amount);
  FillMethod GetFillMethod() const { return fill_method_; }
  void SetFillMethod(FillMethod method);
  void SetFit(ImageFit fit);
  /// Enlarges the image on each side, as for glows and shadows. Touches ignore that.
  void SetOutset(float units);
  /// Rounds the corners, at most to half circles, if the image is shown whole, has no border and
  /// isn't filled circularly. The edge is not antialiased: cover it with a rim.
  void SetRounding(float radius);

  Ref<Texture> GetTexture() const override;

 private:
  void Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) override;
  uint32_t GetSourceVersion() const override { return GetTexture() ? 1 : 0; }

  ShownAsset<Sprite> sprite_;
  float fill_amount_ = 1;
  FillMethod fill_method_ = FillMethod::FromLeft;
  ImageFit fit_ = ImageFit::Stretch;
  float outset_ = 0;
  float rounding_ = 0;
};

/// Shows a whole texture, such as a camera's picture.
class RawImage final : public CopyableComponent<RawImage, Graphic> {
 public:
  void SetTexture(const Ref<Texture>& texture);
  Ref<Texture> GetTexture() const override { return texture_.Get(); }

 private:
  void Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) override;
  uint32_t GetSourceVersion() const override { return GetTexture() ? 1 : 0; }

  ShownAsset<Texture> texture_;
};

}  // namespace Pellix::inline Platform
