#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "art/art_cache.h"
#include "art/art_row.h"
#include "art/atlas.h"
#include "art/palette.h"
#include "art/sprite_painter.h"
#include "platform/ui/sprite_source.h"

namespace Vantor {

class Studio;

/// The sprites of a bundle, and the one texture that they share.
struct SpriteSheet {
  static constexpr const char* TEXTURE_NAME = "sprites";

  Pellix::Bytes Png;
  std::map<std::string, Pellix::SpriteSource> Sprites;
};

/// Makes sprites from tables; `content/ui/README.md` describes the tables.
class SpriteBuilder {
 public:
  /// `studio` must outlive this. If it is null, portraits and backdrops can't be made.
  explicit SpriteBuilder(Studio* studio) : studio_(studio) {}

  // These functions each add a row of the sheet that they are named after. Colours, strokes and
  // extras must be added before the sprites that use them.

  void AddColor(const ArtRow& row) { colors_.Add(row); }
  void AddStroke(const ArtRow& row) { drawings_[row.GetUid()].push_back(row); }
  void AddExtra(const ArtRow& row) { extras_[row.GetUid()].push_back(row); }
  void AddSprite(const ArtRow& row);
  void AddPortrait(const ArtRow& row);
  void AddBackdrop(const ArtRow& row);

  const Palette& GetColors() const { return colors_; }
  /// Empty if there are no sprites, or if they do not fit into one texture, which is reported.
  SpriteSheet Build() const;

 private:
  /// Reads a sprite's size in pixels. Empty, with a report, if the sprite already exists or the
  /// size is invalid.
  std::optional<PictureSize> ReadSize(const ArtRow& row) const;
  /// Orders a picture of the strokes that `column` names, or of `usual` if the cell is empty.
  PictureOrder OrderStrokes(const ArtRow& row, std::string_view column,
                            std::vector<std::string> usual, PictureSize size) const;
  Stroke ReadStroke(const ArtRow& sprite, const ArtRow& row) const;
  /// `pixels`: letter spacing as x, font size as y.
  const Lettering& GetLettering(const ArtRow& row, Pellix::Vector2 pixels) const;
  Pellix::Color ReadColor(const ArtRow& sprite, const ArtRow& stroke, const char* column) const;
  /// Adds a sprite with a photo between the strokes of "Behind" and "Before".
  void AddPhoto(const ArtRow& row, PictureSize size, const std::optional<PictureOrder>& photo);
  void Add(const ArtRow& row, PictureSize size, PictureOrder order);

  Studio* studio_;
  Palette colors_;
  std::map<std::string, std::vector<ArtRow>> drawings_;
  std::map<std::string, std::vector<ArtRow>> extras_;
  /// The painted texts of strokes, by size, font and words. Several strokes can share a text.
  mutable std::map<std::string, Lettering> letterings_;
  std::vector<ArtRow> sprites_;
  std::vector<PictureSize> sizes_;    // Parallel to `sprites_`.
  std::vector<PictureOrder> orders_;  // Parallel to `sprites_`.
};

}  // namespace Vantor
