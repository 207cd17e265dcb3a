/*
 * Implements the elements for labels and images on top of the component that each finds on its
 * object. The sprite image is a template over its interface, so the progress image can extend it
 * with a fill amount. Setting a sprite or texture returns the previous one and can destroy it as
 * well.
 */
#pragma once

#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "ui/framework/elements.h"
#include "ui/framework/engine/engine_element.h"

// The elements that only show something.

namespace Pellix::inline UI::inline Elements {

class EngineLabel final : public EngineElement<ILabel> {
 public:
  using EngineElement::EngineElement;

  const std::string& GetText() const override { return label_->GetText(); }
  void SetText(std::string_view text) override { label_->SetText(text); }
  Color GetColor() const override { return label_->GetColor(); }
  void SetColor(const Color& color) override { label_->SetColor(color); }
  TextAnchor GetAlignment() const override { return label_->GetAlignment(); }
  void SetAlignment(TextAnchor alignment) override { label_->SetAlignment(alignment); }
  int GetFontSize() const override { return label_->GetFontSize(); }
  void SetFontSize(int size) override { label_->SetFontSize(size); }
  int GetResizeTextMinSize() const override { return label_->GetResizeMinSize(); }
  void SetResizeTextMinSize(int size) override { label_->SetResizeMinSize(size); }
  int GetResizeTextMaxSize() const override { return label_->GetResizeMaxSize(); }
  void SetResizeTextMaxSize(int size) override { label_->SetResizeMaxSize(size); }
  TextGenerationSettings GetTextGenerationSettings() const override {
    // The settings depend on the area for the text, which is the element's current size.
    return label_->GetGenerationSettings(GetSize());
  }

 private:
  const Ref<Label> label_ = EnsureComponent<Label>();
};

template <std::derived_from<ISpriteImage> Interface>
class EngineSpriteImage : public EngineElement<Interface> {
 public:
  using EngineElement<Interface>::EngineElement;

  // `image_` was present at construction, but the reference turns empty once the component is
  // destroyed. Reading then gives null, while `SetSprite` throws.
  Ref<Sprite> GetSprite() const final { return image_ ? image_->GetSprite() : nullptr; }
  Ref<Sprite> SetSprite(const Ref<Sprite>& sprite, bool destroy_current) final {
    if (!image_) throw Exception("Cannot set sprite into null image");
    const Ref<Sprite> current = image_->GetSprite();
    image_->SetSprite(sprite);
    // The old sprite goes after the image has let go of it, and stays if it was set again, since
    // the image still shows it. After a destruction, the returned reference is of no further use.
    if (destroy_current && current != sprite) Platform::Destroy(current);
    return current;
  }
  Color GetColor() const final { return image_->GetColor(); }
  void SetColor(const Color& color) final { image_->SetColor(color); }
  // Here alpha is that of the image's colour, not the one that `ElementObject` handles for other
  // elements.
  float GetAlpha() const final { return GetColor().A; }
  void SetAlpha(float alpha) final {
    const Color color = GetColor();
    // The colour can only be set as a whole, so the other channels are read and written back.
    SetColor({color.R, color.G, color.B, alpha});
  }
  Ref<Material> GetMaterial() const final { return image_->GetMaterial(); }

 protected:
  // The base depends on `Interface`, so `this->template` is needed to call its member template.
  const Ref<Image> image_ = this->template EnsureComponent<Image>();
};

class EngineProgressImage final : public EngineSpriteImage<IProgressImage> {
 public:
  using EngineSpriteImage::EngineSpriteImage;

  // Without an image the amount reads as 0 and setting it does nothing, unlike `SetSprite`, which
  // throws.
  float GetFillAmount() const override { return image_ ? image_->GetFillAmount() : 0; }
  void SetFillAmount(float amount) override {
    if (image_) image_->SetFillAmount(amount);
  }
};

class EngineTextureImage final : public EngineElement<ITextureImage> {
 public:
  using EngineElement::EngineElement;

  Ref<Texture> GetTexture() const override { return image_ ? image_->GetTexture() : nullptr; }
  Ref<Texture> SetTexture(const Ref<Texture>& texture, bool destroy_current) override {
    if (!image_) throw Exception("Cannot set texture into null image");
    const Ref<Texture> current = image_->GetTexture();
    image_->SetTexture(texture);
    // As with sprites, a texture that was merely set again must survive.
    if (destroy_current && current != texture) Platform::Destroy(current);
    return current;
  }

 private:
  // A `RawImage`, so an object with just an `Image` is refused at construction.
  const Ref<RawImage> image_ = EnsureComponent<RawImage>();
};

}  // namespace Pellix::inline UI::inline Elements
