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

/// Makes sprites out of the tables that describe them; `content/ui/README.md` shows these.
class SpriteBuilder {
 public:
  /// `studio` is lent for as long as it lives; without one it can only paint.
  explicit SpriteBuilder(Studio* studio) : studio_(studio) {}

  // Of the sheets of the same names, in this order.

  void AddColor(const ArtRow& row) { colors_.Add(row); }
  void AddStroke(const ArtRow& row) { drawings_[row.GetUid()].push_back(row); }
  void AddExtra(const ArtRow& row) { extras_[row.GetUid()].push_back(row); }
  void AddSprite(const ArtRow& row);
  void AddPortrait(const ArtRow& row);
  void AddBackdrop(const ArtRow& row);

  const Palette& GetColors() const { return colors_; }
  /// Empty if there are no sprites, or too many, which is reported.
  SpriteSheet Build() const;

 private:
  /// In pixels. None if the row is no new sprite of a sound size, which is reported.
  std::optional<PictureSize> ReadSize(const ArtRow& row) const;
  /// Of the strokes that the row names in this column, or else of `usual`.
  PictureOrder OrderStrokes(const ArtRow& row, std::string_view column,
                            std::vector<std::string> usual, PictureSize size) const;
  Stroke ReadStroke(const ArtRow& sprite, const ArtRow& row) const;
  /// `pixels`: the room between its letters, and their height.
  const Lettering& GetLettering(const ArtRow& row, Pellix::Vector2 pixels) const;
  Pellix::Color ReadColor(const ArtRow& sprite, const ArtRow& stroke, const char* column) const;
  /// Between the strokes of "Behind" and "Before".
  void AddPhoto(const ArtRow& row, PictureSize size, const std::optional<PictureOrder>& photo);
  void Add(const ArtRow& row, PictureSize size, PictureOrder order);

  Studio* studio_;
  Palette colors_;
  std::map<std::string, std::vector<ArtRow>> drawings_;
  std::map<std::string, std::vector<ArtRow>> extras_;
  /// Each once: a text with a rim is painted many times over.
  mutable std::map<std::string, Lettering> letterings_;
  std::vector<ArtRow> sprites_;
  std::vector<PictureSize> sizes_;    // By `sprites_`.
  std::vector<PictureOrder> orders_;  // By `sprites_`.
};

}  // namespace Vantor
