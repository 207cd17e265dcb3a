#pragma once

#include <map>
#include <string>
#include <vector>

#include "art/art_row.h"
#include "art/sprite_painter.h"
#include "platform/ui/sprite_source.h"

namespace Vantor {

/// The sprites of a bundle, and the one texture that they share.
struct SpriteSheet {
  static constexpr const char* TEXTURE_NAME = "sprites";

  Pellix::Picture Texture;
  std::map<std::string, Pellix::SpriteSource> Sprites;
};

/// Makes sprites out of the tables that describe them; `content/README.md` shows these.
class SpriteBuilder {
 public:
  // Of the sheets of the same names, in this order.

  void AddColor(const ArtRow& row) { colors_[row.GetUid()] = row.Get<Pellix::Color>("Value"); }
  void AddStroke(const ArtRow& row) { drawings_[row.GetUid()].push_back(row); }
  void AddSprite(const ArtRow& row);

  /// Empty if there are no sprites, or too many, which is reported.
  SpriteSheet Build() const;

 private:
  Stroke ReadStroke(const ArtRow& sprite, const ArtRow& row) const;
  Pellix::Color ReadColor(const ArtRow& sprite, const ArtRow& stroke, const char* column) const;

  std::map<std::string, Pellix::Color> colors_;
  std::map<std::string, std::vector<ArtRow>> drawings_;
  std::vector<ArtRow> sprites_;
  std::vector<Pellix::Picture> pictures_;  // By `sprites_`.
};

}  // namespace Vantor
