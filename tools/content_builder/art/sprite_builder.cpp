/*
 * Turns table rows into sprites in two stages. Adding a row checks its size, looks up its strokes
 * and colours at once, and stores an order: a recipe text with a function that paints later.
 * `Build` then plans one atlas from the sizes and draws the orders into it, with the joined
 * recipes as the cache key. Whatever changes a picture must therefore change its recipe too, or an
 * old picture could be reused.
 */
#include "art/sprite_builder.h"

#include <algorithm>

#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "studio/studio.h"

namespace Vantor {

using Pellix::Color;
using Pellix::Vector2;

/// Pixels for each unit.
static float GetDensity(const ArtRow& sprite) { return sprite.Get<float>("Density", 1); }

/// The row's columns and texts, as part of a cache key.
static std::string GetRecipe(const ArtRow& row) {
  std::string recipe;
  for (const std::string& column : row.GetColumns()) {
    recipe += column + "=" + row.GetText(column) + "|";
  }
  return recipe;
}

// A size of 10 by 20 units at density 2 gives 20 by 40 pixels. Callers add nothing when this is
// empty, so names stay unique, as the map in `Build` needs.
std::optional<PictureSize> SpriteBuilder::ReadSize(const ArtRow& row) const {
  const Vector2 pixels = row.Get<Vector2>("Size") * GetDensity(row);
  const PictureSize size = {Pellix::Numbers::ToInt32(pixels.X), Pellix::Numbers::ToInt32(pixels.Y)};
  if (std::ranges::count(sprites_, row.GetUid(), &ArtRow::GetUid) > 0) {
    row.Report("there is such a sprite already");
  } else if (std::min(size.Width, size.Height) < 1 ||
             std::max(size.Width, size.Height) > Atlas::LARGEST_SIDE) {
    row.Report("a sprite needs a size of 1 to 4096 pixels");
  } else {
    return size;
  }
  return {};
}

void SpriteBuilder::AddSprite(const ArtRow& row) {
  if (const auto size = ReadSize(row)) {
    // With an empty cell, the sprite uses the strokes that bear its own name.
    Add(row, *size, OrderStrokes(row, "Strokes", {row.GetUid()}, *size));
  }
}

void SpriteBuilder::AddPortrait(const ArtRow& row) {
  if (!studio_) return row.Report("portraits belong into a folder of \"ui\"");
  if (const auto size = ReadSize(row)) {
    AddPhoto(row, *size, studio_->OrderPortrait(row, size->Width, size->Height));
  }
}

void SpriteBuilder::AddBackdrop(const ArtRow& row) {
  if (!studio_) return row.Report("backdrops belong into a folder of \"ui\"");
  if (const auto size = ReadSize(row)) {
    AddPhoto(row, *size,
             studio_->OrderBackdrop(row, extras_[row.GetUid()], size->Width, size->Height));
  }
}

void SpriteBuilder::AddPhoto(const ArtRow& row, PictureSize size,
                             const std::optional<PictureOrder>& photo) {
  if (!photo) return;
  // The three layers are ordered in the same size, because `PaintOver` pairs their pixels by
  // index. A layer without strokes is transparent.
  const std::vector<PictureOrder> layers = {OrderStrokes(row, "Behind", {}, size), *photo,
                                            OrderStrokes(row, "Before", {}, size)};
  // The function runs after this method has returned, so it holds its own copy of the layers.
  Add(row, size, {layers[0].Recipe + layers[1].Recipe + layers[2].Recipe, [layers] {
                    Pellix::Picture picture = layers[0].Draw();
                    for (const PictureOrder& layer : std::span(layers).subspan(1)) {
                      PaintOver(layer.Draw(), picture);
                    }
                    return picture;
                  }});
}

void SpriteBuilder::Add(const ArtRow& row, PictureSize size, PictureOrder order) {
  sprites_.push_back(row);
  sizes_.push_back(size);
  orders_.push_back(std::move(order));
}

PictureOrder SpriteBuilder::OrderStrokes(const ArtRow& row, std::string_view column,
                                         std::vector<std::string> usual, PictureSize size) const {
  const float density = GetDensity(row);
  std::string recipe = Pellix::Format("{0} {1} {2}|", size.Width, size.Height, density);
  std::vector<Stroke> strokes;
  for (const std::string& name : row.Get<std::vector<std::string>>(column, std::move(usual))) {
    const auto drawing = drawings_.find(name);
    if (drawing == drawings_.end()) {
      row.Report("there are no strokes " + name);
      continue;
    }
    for (const ArtRow& source : drawing->second) {
      const Stroke& stroke = strokes.emplace_back(ReadStroke(row, source));
      recipe += GetRecipe(source) + std::to_string(stroke.Text ? stroke.Text->GetChecksum() : 0);
      // The recipe needs the colours as found, since the palette or the sprite can change them
      // while the stroke's row stays the same.
      for (const Color& color : {stroke.Color, stroke.LowerColor}) {
        recipe += Pellix::Format("{0} {1} {2} {3}|", color.R, color.G, color.B, color.A);
      }
    }
  }
  // The copied strokes still point to texts in `letterings_`, so this builder must outlive the
  // order.
  return {recipe, [=] { return PaintSprite(size.Width, size.Height, density, strokes); }};
}

Stroke SpriteBuilder::ReadStroke(const ArtRow& sprite, const ArtRow& row) const {
  const bool erases = row.GetText("Color") == "clear";
  // Only the opacity of an erasing stroke matters: `PaintPixel` multiplies the alpha below by 1
  // minus it, so full opacity cuts a hole.
  const Color color = erases ? Color{1, 1, 1, 1} : ReadColor(sprite, row, "Color");
  const bool is_plain = row.GetText("LowerColor").empty();
  const auto shape = row.Get<StrokeShape>("Shape");
  const auto size = row.Get<Vector2>("Size", sprite.Get<Vector2>("Size"));
  // A `Count` of 0 becomes 1, since `GetDistance` would otherwise measure no copy of the shape and
  // nothing would be painted.
  return {
      .Shape = shape,
      .Size = size,
      .Points = row.Get<std::vector<Vector2>>("Points"),
      .Text = shape == StrokeShape::Text ? &GetLettering(row, size * GetDensity(sprite)) : nullptr,
      .Center = row.Get<Vector2>("Center"),
      .Angle = row.Get<float>("Angle"),
      .Count = std::clamp(row.Get<int32_t>("Count", 1), 1, 360),
      .Rounding = row.Get<float>("Rounding"),
      .Outline = row.Get<float>("Outline"),
      .Softness = row.Get<float>("Softness"),
      .Color = color,
      .LowerColor = is_plain ? color : ReadColor(sprite, row, "LowerColor"),
      .Erases = erases};
}

const Lettering& SpriteBuilder::GetLettering(const ArtRow& row, Vector2 pixels) const {
  const std::string text = row.GetText("Text");
  const std::string font = row.GetText("Font");
  const std::string key = Pellix::Format("{0} {1} {2} {3}", pixels.X, pixels.Y, font, text);
  // A map never moves its elements, so the returned reference stays valid as more texts are added.
  return letterings_.try_emplace(key, text, font, pixels.Y, pixels.X).first->second;
}

Color SpriteBuilder::ReadColor(const ArtRow& sprite, const ArtRow& stroke,
                               const char* column) const {
  // A sprite can replace the colours that its strokes name.
  const std::string name = stroke.GetText(column);
  // If a stroke names "trim" and the sprite has "gold" in its column "trim", the palette is asked
  // for "gold"; failing that, the sprite's cell is itself read as a colour.
  const std::string own = sprite.GetText(name);
  if (const std::optional<Color> known = colors_.Find(own.empty() ? name : own)) return *known;
  return own.empty() ? stroke.Get<Color>(column, {1, 1, 1, 1}) : sprite.Get<Color>(name);
}

SpriteSheet SpriteBuilder::Build() const {
  if (sprites_.empty()) return {};
  const Atlas atlas = Atlas::Plan(sizes_);
  if (atlas.Parts.empty()) {
    sprites_.back().Report("the sprites do not fit into one texture");
    return {};
  }
  SpriteSheet sheet;
  std::string recipe = "atlas";
  for (size_t i = 0; i < sprites_.size(); i++) {
    const float density = GetDensity(sprites_[i]);
    const auto border = sprites_[i].Get<Pellix::Vector4>("Border");
    sheet.Sprites[sprites_[i].GetUid()] = {
        SpriteSheet::TEXTURE_NAME,
        atlas.Parts[i],
        {border.X * density, border.Y * density, border.Z * density, border.W * density},
        density};
    // `Atlas::Plan` gets only the sizes, which are in each recipe, so the joined text covers the
    // layout as well.
    recipe += orders_[i].Recipe + "\n";
  }
  sheet.Png = ArtCache::Get(recipe, [&] { return atlas.Draw(ArtCache::GetAll(orders_)).ToPng(); });
  return sheet;
}

}  // namespace Vantor
