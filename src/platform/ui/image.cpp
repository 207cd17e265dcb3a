/*
 * Builds the meshes of images: a plain quad, nine slices, a rounded rectangle or a clock-like
 * sector. Image::Fill first settles where the picture goes and which part of the texture it shows,
 * then picks one of these shapes. The shape helpers work either in the units of the rectangle or
 * in fractions of it from 0 to 1. Setters mark the mesh as changed, and Fill runs when the mesh is
 * next requested.
 */
#include "platform/ui/image.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/math/trigonometry.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

/// The part of a rectangle that a straight fill covers.
Rect Cut(const Rect& whole, FillMethod method, float amount) {
  // Starts as a fill from the left or bottom, which keeps the origin. With X 10, width 200 and
  // amount 0.25, a fill from the right gets width 50 and X 210 - 50 = 160.
  Rect part = whole;
  const bool is_across = method == FillMethod::FromLeft || method == FillMethod::FromRight;
  (is_across ? part.Width : part.Height) *= amount;
  if (method == FillMethod::FromRight) part.X = whole.GetRight() - part.Width;
  if (method == FillMethod::FromTop) part.Y = whole.GetTop() - part.Height;
  return part;
}

/// Converts a rectangle of pixels into texture coordinates.
Rect ToTextureCoordinates(const Rect& pixels, const Texture& texture) {
  const auto width = static_cast<float>(texture.GetWidth());
  const auto height = static_cast<float>(texture.GetHeight());
  return {pixels.X / width, pixels.Y / height, pixels.Width / width, pixels.Height / height};
}

/// Where the edges of the slices lie along an axis: at the start, after the first border, before
/// the second and at the end.
std::array<float, 4> GetEdges(float start, float length, float first, float second) {
  // Start 0, length 100 and borders 10 and 20 give 0, 10, 80 and 100.
  return {start, start + first, start + length - second, start + length};
}

/// `usual`, or less if the borders don't fit into `rect`. One scale for all keeps corners round.
float GetBorderScale(const Rect& rect, const SpriteBorder& border, float usual) {
  // Borders of 20 + 20 in a width of 30 give 0.75, so each shrinks to 15 and they just meet. The
  // 0.001 prevents a division by zero without borders, and the outer limit keeps a negative size
  // from giving a negative scale.
  return std::max(std::min({usual, rect.Width / std::max(border.Left + border.Right, 0.001F),
                            rect.Height / std::max(border.Bottom + border.Top, 0.001F)}),
                  0.0F);
}

void AddSlices(MeshBuilder& mesh, const Rect& rect, const Sprite& sprite, Color32 tint) {
  const Rect& part = sprite.GetPart();
  const SpriteBorder& border = sprite.GetBorder();
  // Borders are in pixels of the sprite: 16 pixels at 100 pixels per unit become 0.16 units. The
  // texture side below stays in pixels, so its usual scale is 1.
  const float unit = GetBorderScale(rect, border, 1 / sprite.GetPixelsPerUnit());
  const float pixel = GetBorderScale(part, border, 1);
  const auto x = GetEdges(rect.X, rect.Width, border.Left * unit, border.Right * unit);
  const auto y = GetEdges(rect.Y, rect.Height, border.Bottom * unit, border.Top * unit);
  const auto u = GetEdges(part.X, part.Width, border.Left * pixel, border.Right * pixel);
  const auto v = GetEdges(part.Y, part.Height, border.Bottom * pixel, border.Top * pixel);
  for (size_t row = 0; row < 3; row++) {
    for (size_t column = 0; column < 3; column++) {
      const Rect place = {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
      // A missing border, or borders that use up the whole length, leave slices without area.
      if (place.Width <= 0 || place.Height <= 0) continue;
      const Rect pixels = {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]};
      mesh.Add(place, ToTextureCoordinates(pixels, *sprite.GetTexture()), tint);
    }
  }
}

/// Where the hand of a clock meets the edge of a square from (0, 0) to (1, 1).
Vector2 GetPointOnEdge(float turns) {
  // Zero turns point up, to (0.5, 1). At 1/8 turn both parts of the hand are about 0.707, and
  // dividing by the larger one stretches it to the corner (1, 1).
  const float angle = turns * 360 * RADIANS_PER_DEGREE;
  const Vector2 hand = {Sin(angle), Cos(angle)};
  return Vector2{0.5F, 0.5F} + hand * (0.5F / std::max(std::abs(hand.X), std::abs(hand.Y)));
}

/// The sector that a clock's hand sweeps in `turns`; negative is counter-clockwise.
void AddSector(MeshBuilder& mesh, const Rect& rect, const Rect& part, float turns, Color32 tint) {
  // The corners lie at odd eighths, so each quad can bend there. For 0.3 turns the second quad
  // gets 0.25, 0.3 and 0.3: the limit folds it into a triangle that ends at the hand.
  const auto get_point = [&](int eighths) {
    const float reached = std::min(static_cast<float>(eighths) / 8, std::abs(turns));
    return GetPointOnEdge(std::copysign(reached, turns));
  };
  // A quad for each quarter: from the middle to an edge, the corner and the next edge.
  for (int i = 0; static_cast<float>(i) / 8 < std::abs(turns); i += 2) {
    mesh.Add(rect, part, tint, {{{0.5F, 0.5F}, get_point(i), get_point(i + 1), get_point(i + 2)}});
  }
}

void AddRounded(MeshBuilder& mesh, const Rect& rect, const Rect& part, float radius, Color32 tint) {
  constexpr int kSteps = 10;  // Per corner; even, since each quad covers two steps.
  // At most half the shorter side, so that opposite corners don't overlap. A rectangle without
  // area ends at the next check, before the divisions by its size.
  radius = std::min({radius, rect.Width / 2, rect.Height / 2});
  if (!(radius > 0)) return;
  // The radius as a fraction of each side: 20 in a rectangle of 200 by 100 is (0.1, 0.2), which is
  // round again once stretched.
  const Vector2 reach = {radius / rect.Width, radius / rect.Height};
  const auto get_point = [&](int corner, int step) {
    // Corners run clockwise from the upper right. Corner 4 is corner 0 again after a full turn,
    // which closes the outline.
    const float angle = (static_cast<float>(corner) + static_cast<float>(step) / kSteps) * PI / 2;
    const float right = corner % 4 < 2 ? 1 - reach.X : reach.X;
    const float up = corner % 4 == 0 || corner == 3 ? 1 - reach.Y : reach.Y;
    return Vector2{right + Sin(angle) * reach.X, up + Cos(angle) * reach.Y};
  };
  constexpr Vector2 kMiddle = {0.5F, 0.5F};
  for (int corner = 0; corner < 4; corner++) {
    for (int i = 0; i < kSteps; i += 2) {
      mesh.Add(rect, part, tint,
               {kMiddle, get_point(corner, i), get_point(corner, i + 1), get_point(corner, i + 2)});
    }
    // The straight edge to the next corner needs just a triangle, so the last point is given
    // twice.
    const Vector2 next = get_point(corner + 1, 0);
    mesh.Add(rect, part, tint, {kMiddle, get_point(corner, kSteps), next, next});
  }
}

/// The largest rectangle with the proportions of `model`, in the middle of `room`.
Rect FitInto(const Rect& room, const Rect& model) {
  if (!(model.Width > 0 && model.Height > 0)) return room;
  // A square of 50 in a room of 200 by 100 gets scale 2, the smaller of 4 and 2, and sits 50 from
  // the left.
  const float scale = std::min(room.Width / model.Width, room.Height / model.Height);
  const Vector2 size = {model.Width * scale, model.Height * scale};
  return {room.X + (room.Width - size.X) / 2, room.Y + (room.Height - size.Y) / 2, size.X, size.Y};
}

}  // namespace

void Image::SetSprite(const Ref<Sprite>& sprite) {
  if (GetSprite() == sprite) return;
  sprite_ = sprite;
  MarkMeshChanged();
}

void Image::SetFillAmount(float amount) {
  // The comparison also turns NaN into 0.
  const float sound = amount > 0 ? std::min(amount, 1.0F) : 0;
  if (std::exchange(fill_amount_, sound) != sound) MarkMeshChanged();
}

void Image::SetFillMethod(FillMethod method) {
  if (std::exchange(fill_method_, method) != method) MarkMeshChanged();
}

void Image::SetFit(ImageFit fit) {
  if (std::exchange(fit_, fit) != fit) MarkMeshChanged();
}

void Image::SetOutset(float units) {
  if (std::exchange(outset_, units) != units) MarkMeshChanged();
}

void Image::SetRounding(float radius) {
  if (std::exchange(rounding_, radius) != radius) MarkMeshChanged();
}

Ref<Texture> Image::GetTexture() const { return GetSprite() ? GetSprite()->GetTexture() : nullptr; }

void Image::Fill(MeshBuilder& mesh, const Rect& frame, float) {
  // Leaves the mesh without vertices, since GetMesh has already cleared it.
  if (fill_amount_ == 0) return;
  const Ref<Texture> texture = GetTexture();
  // IsSet tells a lost picture from one that was not assigned, which is no reason to warn. Either
  // way the shape is still added, with an empty `part`.
  if (!texture && GetSprite().IsSet()) {
    Console::Write(ConsoleType::Warning,
                   "The picture of " + GetObject()->GetName() + " has been destroyed");
  }
  const Color32 tint(GetColor());
  Rect rect = frame.Widened(outset_);
  Rect part;
  if (texture) {
    const Rect& pixels = GetSprite()->GetPart();
    if (fit_ == ImageFit::Contain) rect = FitInto(rect, pixels);
    // Contain shrinks the place, while Cover crops the picture: for a sprite of 50 by 50 in 200 by
    // 100, it takes the middle 50 by 25 pixels.
    part = ToTextureCoordinates(fit_ == ImageFit::Cover ? FitInto(pixels, rect) : pixels, *texture);
  }
  // A sector takes precedence over borders and rounding, which are then ignored.
  if (fill_method_ == FillMethod::Clockwise || fill_method_ == FillMethod::CounterClockwise) {
    const float turns = fill_method_ == FillMethod::Clockwise ? fill_amount_ : -fill_amount_;
    return AddSector(mesh, rect, part, turns, tint);
  }
  const Rect shown = Cut(rect, fill_method_, fill_amount_);
  // The slices are laid out in the cut rectangle, so a partial fill squeezes the middle and keeps
  // the far border visible. They use the sprite's whole part, regardless of Cover.
  if (texture && GetSprite()->HasBorder()) return AddSlices(mesh, shown, *GetSprite(), tint);
  if (rounding_ > 0 && fill_amount_ == 1) return AddRounded(mesh, rect, part, rounding_, tint);
  // Place and texture are cut alike, so a partial fill reveals the picture instead of squeezing
  // it.
  mesh.Add(shown, Cut(part, fill_method_, fill_amount_), tint);
}

void RawImage::SetTexture(const Ref<Texture>& texture) {
  texture_ = texture;
  MarkMeshChanged();
}

void RawImage::Fill(MeshBuilder& mesh, const Rect& rect, float) {
  if (GetTexture().IsSet() && !GetTexture()) {
    Console::Write(ConsoleType::Warning,
                   "The texture of " + GetObject()->GetName() + " has been destroyed");
  }
  // Texture coordinates of the whole texture, whatever its size.
  mesh.Add(rect, {0, 0, 1, 1}, Color32(GetColor()));
}

}  // namespace Pellix::inline Platform
