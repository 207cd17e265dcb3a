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

/// Takes pictures of characters, objects and maps; `content/ui/README.md` shows the tables.
class Studio {
 public:
  Studio() = default;
  Studio(const Studio&) = delete;
  Studio& operator=(const Studio&) = delete;
  ~Studio();

  void AddArt(const Pellix::Bytes& bundle);
  /// Adds an object of a map.
  void AddScenery(const std::string& map, const std::string& model, const Pellix::Affine& place);

  // These functions order pictures for rows of "Portraits" and "Backdrops". They report errors, and
  // return nothing if no picture is possible. The studio must exist until an order is drawn.

  std::optional<PictureOrder> OrderPortrait(const ArtRow& row, int width, int height);
  /// `extras`: the backdrop's rows of the sheet "Extras".
  std::optional<PictureOrder> OrderBackdrop(const ArtRow& row, std::span<const ArtRow> extras,
                                            int width, int height);

 private:
  /// Null if no bundle has such an asset.
  template <class T>
  Pellix::Ref<T> Find(const std::string& name) const;
  /// Adds a model to the stage, in the row's "Pose". False, with a report, if the model is missing.
  bool Place(const std::string& model, const Pellix::Affine& place, const ArtRow& row,
             Stage& stage) const;
  PictureOrder Order(Stage stage, Shot shot);
  const std::string& GetHash(const void* asset, const std::function<Pellix::Bytes()>& get_bytes);

  std::vector<Pellix::Ref<Pellix::Bundle>> bundles_;
  std::map<std::string, std::vector<std::pair<std::string, Pellix::Affine>>> maps_;
  std::map<const void*, std::string> hashes_;
};

}  // namespace Vantor
