#include "art/sprite_builder.h"

#include <algorithm>

#include "art/atlas.h"
#include "platform/math/numbers.h"

namespace Vantor {

using Pellix::Color;
using Pellix::Vector2;

void SpriteBuilder::AddSprite(const ArtRow& row) {
  if (std::ranges::count(sprites_, row.GetUid(), &ArtRow::GetUid) > 0) {
    return row.Report("there is such a sprite already");
  }
  const auto size = row.Get<Vector2>("Size");
  const int width = Pellix::Numbers::ToInt32(size.X);
  const int height = Pellix::Numbers::ToInt32(size.Y);
  if (std::min(width, height) < 1 || std::max(width, height) > Atlas::LARGEST_SIDE) {
    return row.Report("a sprite needs a size of 1 to 4096 pixels");
  }
  std::vector<Stroke> strokes;
  for (const std::string& name : row.Get<std::vector<std::string>>("Strokes", {row.GetUid()})) {
    const auto drawing = drawings_.find(name);
    if (drawing == drawings_.end()) return row.Report("there are no strokes " + name);
    for (const ArtRow& stroke : drawing->second) strokes.push_back(ReadStroke(row, stroke));
  }
  sprites_.push_back(row);
  pictures_.push_back(PaintSprite(width, height, strokes));
}

Stroke SpriteBuilder::ReadStroke(const ArtRow& sprite, const ArtRow& row) const {
  const Color color = ReadColor(sprite, row, "Color");
  const bool is_plain = row.GetText("LowerColor").empty();
  const auto shape = row.Get<StrokeShape>("Shape");
  const auto size = row.Get<Vector2>("Size", sprite.Get<Vector2>("Size"));
  return {.Shape = shape,
          .Size = size,
          .Points = row.Get<std::vector<Vector2>>("Points"),
          .Text = shape == StrokeShape::Text ? Lettering(row.GetText("Text"), size.Y, size.X)
                                             : Lettering(),
          .Center = row.Get<Vector2>("Center"),
          .Angle = row.Get<float>("Angle"),
          .Rounding = row.Get<float>("Rounding"),
          .Outline = row.Get<float>("Outline"),
          .Softness = std::max(row.Get<float>("Softness"), 1.0F),
          .Color = color,
          .LowerColor = is_plain ? color : ReadColor(sprite, row, "LowerColor")};
}

Color SpriteBuilder::ReadColor(const ArtRow& sprite, const ArtRow& stroke,
                               const char* column) const {
  // A sprite can have colours of its own for those that its strokes name.
  const std::string name = stroke.GetText(column);
  const std::string own = sprite.GetText(name);
  const auto known = colors_.find(own.empty() ? name : own);
  if (known != colors_.end()) return known->second;
  return own.empty() ? stroke.Get<Color>(column, {1, 1, 1, 1}) : sprite.Get<Color>(name);
}

SpriteSheet SpriteBuilder::Build() const {
  if (sprites_.empty()) return {};
  Atlas atlas = Atlas::Pack(pictures_);
  if (atlas.Parts.empty()) sprites_.back().Report("the sprites do not fit into one texture");
  SpriteSheet sheet = {std::move(atlas.Whole), {}};
  for (size_t i = 0; i < atlas.Parts.size(); i++) {
    const auto border = sprites_[i].Get<Pellix::Vector4>("Border");
    sheet.Sprites[sprites_[i].GetUid()] = {
        SpriteSheet::TEXTURE_NAME, atlas.Parts[i], {border.X, border.Y, border.Z, border.W}};
  }
  return sheet;
}

}  // namespace Vantor
