#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "art/art_cache.h"
#include "art/art_row.h"
#include "platform/bundles/bundle.h"
#include "studio/photo.h"

namespace Vantor {

/// Takes pictures of the game's figures, things and maps; `content/ui/README.md` shows the tables.
class Studio {
 public:
  Studio() = default;
  Studio(const Studio&) = delete;
  Studio& operator=(const Studio&) = delete;
  ~Studio();

  void AddArt(const Pellix::Bytes& bundle);
  /// Something that stands on a map.
  void AddScenery(const std::string& map, const std::string& model, const Pellix::Affine& place);

  // Of the sheets "Portraits" and "Backdrops". None if a row is invalid, which is reported. An
  // order must be drawn while the studio lives.

  std::optional<PictureOrder> OrderPortrait(const ArtRow& row, int width, int height);
  /// `extras`: its rows of the sheet "Extras".
  std::optional<PictureOrder> OrderBackdrop(const ArtRow& row, std::span<const ArtRow> extras,
                                            int width, int height);

 private:
  /// Null if there is none.
  template <class T>
  Pellix::Ref<T> Find(const std::string& name) const;
  /// In the row's "Pose". False if there is no such model, which is reported.
  bool Place(const std::string& model, const Pellix::Affine& place, const ArtRow& row,
             Stage& stage) const;
  PictureOrder Order(Stage stage, Shot shot);
  const std::string& GetHash(const void* asset, const std::function<Pellix::Bytes()>& get_bytes);

  std::vector<Pellix::Ref<Pellix::Bundle>> bundles_;
  std::map<std::string, std::vector<std::pair<std::string, Pellix::Affine>>> maps_;
  std::map<const void*, std::string> hashes_;
};

}  // namespace Vantor
