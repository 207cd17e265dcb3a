#include "platform/ui/image.h"

#include <algorithm>
#include <array>

#include "platform/console.h"
#include "platform/scene_object.h"

namespace Pellix::inline Platform {

/// Where the edges of the parts lie along an axis: from the start, after the first border, before
/// the second and at the end. Borders that leave no room between them shrink together.
static std::array<float, 4> GetEdges(float start, float length, float first, float second) {
  const float scale = std::min(length / std::max(first + second, 0.001F), 1.0F);
  return {start, start + first * scale, start + length - second * scale, start + length};
}

void Image::SetSprite(const Ref<Sprite>& sprite) {
  sprite_ = sprite;
  MarkMeshChanged();
}

void Image::SetFillAmount(float amount) {
  const float sound = amount > 0 ? std::min(amount, 1.0F) : 0;
  if (fill_amount_ == sound) return;
  fill_amount_ = sound;
  MarkMeshChanged();
}

Ref<Texture> Image::GetTexture() const { return sprite_ ? sprite_->GetTexture() : nullptr; }

void Image::Fill(MeshBuilder& mesh, const Rect& rect, float) {
  const Color32 tint(GetColor());
  Rect shown = rect;
  shown.Width *= fill_amount_;
  if (shown.Width == 0) return;
  const Ref<Texture> texture = GetTexture();
  if (!texture) {
    if (sprite_.IsSet()) {
      Console::Write(ConsoleType::Warning,
                     "The picture of " + GetObject()->GetName() + " has been destroyed");
    }
    return mesh.Add(shown, {}, tint);
  }
  const Vector2 size = {static_cast<float>(texture->GetWidth()),
                        static_cast<float>(texture->GetHeight())};
  const Rect& part = sprite_->GetPart();
  const SpriteBorder& border = sprite_->GetBorder();
  const auto add = [&](const Rect& place, const Rect& pixels) {
    mesh.Add(place,
             {pixels.X / size.X, pixels.Y / size.Y, pixels.Width / size.X, pixels.Height / size.Y},
             tint);
  };
  const bool is_plain = border.Left + border.Right + border.Bottom + border.Top <= 0;
  if (is_plain) return add(shown, {part.X, part.Y, part.Width * fill_amount_, part.Height});

  const auto x = GetEdges(shown.X, shown.Width, border.Left, border.Right);
  const auto y = GetEdges(shown.Y, shown.Height, border.Bottom, border.Top);
  const auto u = GetEdges(part.X, part.Width, border.Left, border.Right);
  const auto v = GetEdges(part.Y, part.Height, border.Bottom, border.Top);
  for (size_t row = 0; row < 3; row++) {
    for (size_t column = 0; column < 3; column++) {
      const Rect place = {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
      if (place.Width <= 0 || place.Height <= 0) continue;
      add(place, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]});
    }
  }
}

void RawImage::SetTexture(const Ref<Texture>& texture) {
  texture_ = texture;
  MarkMeshChanged();
}

void RawImage::Fill(MeshBuilder& mesh, const Rect& rect, float) {
  if (texture_.IsSet() && !texture_) {
    Console::Write(ConsoleType::Warning,
                   "The texture of " + GetObject()->GetName() + " has been destroyed");
  }
  mesh.Add(rect, {0, 0, 1, 1}, Color32(GetColor()));
}

}  // namespace Pellix::inline Platform
