#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "art/model_builder.h"
#include "art/motion_builder.h"
#include "art/song_builder.h"
#include "art/sound_builder.h"
#include "art/sprite_builder.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/rendering/material_source.h"
#include "source_tree.h"

namespace Vantor {

/// Turns the tables of one folder of art into the objects of a bundle; `content/README.md` shows
/// the tables.
class ArtBuilder {
 public:
  /// `problems` and `studio` must outlive this; `studio` may be null. `prefix` is put before the
  /// names of sprites and animation clips in the bundle.
  explicit ArtBuilder(Problems* problems, Studio* studio = nullptr, std::string prefix = "")
      : problems_(problems), prefix_(std::move(prefix)), sprites_(studio) {}

  /// Adds the PNG files of a folder. To be called before `Build`.
  void AddPictures(SourceTree& sources, const SourceTree::Path& folder);
  /// Builds the bundle. `tables`: those of the folder, and others that they refer to.
  Pellix::Bytes Build(const std::vector<SourceTable>& tables);
  /// The names of the assets for the game's manifest. Valid after `Build`.
  const std::vector<std::string>& GetNames() const { return names_; }
  /// The names of the sprites, without `prefix`. Valid after `Build`.
  const std::vector<std::string>& GetSpriteNames() const { return sprite_names_; }
  const Palette& GetColors() const { return sprites_.GetColors(); }
  const std::map<std::string, Pellix::AnimationClip>& GetClips() const {
    return motions_.GetClips();
  }
  /// All locators, such as "charRook/locator_muzzle". Valid after `Build`.
  std::vector<std::string> GetLocators() const;

 private:
  using Adder = std::function<void(const ArtRow&)>;

  /// Calls `add` for each row of the tables that belong to `sheet`.
  void Visit(std::string_view sheet, const Adder& add);
  void AddPicture(const std::string& name, Pellix::Bytes png,
                  Pellix::AssetKind kind = Pellix::AssetKind::Texture);
  void AddTexture(const ArtRow& row);
  void AddColorLookup(const ArtRow& row);
  void AddMaterial(const ArtRow& row);
  void AddModel(const ArtRow& row);
  /// Adds a part that can break, below a locator by which the game finds and hides the part.
  void AddPiece(const ArtRow& row);
  /// Adds the row's object. Null, with a report, if its parent is missing, or if it is a root that
  /// already exists.
  Pellix::Blueprint::Node* AddObject(const ArtRow& row);
  /// Adds an object with a `RectTransform`.
  void AddRect(const ArtRow& row);
  /// Adds a component, or settings to an existing one. The row's columns are the settings.
  void AddComponent(const std::string& type, const ArtRow& row);
  void AddCopy(const ArtRow& row);

  /// `path`: the names from the root to the object; some in between may be omitted. Null if
  /// there is no such object.
  Pellix::Blueprint::Node* FindNode(std::string_view path);

  template <class T>
  void Keep(const std::string& name, const T& record, Pellix::AssetKind kind);
  void KeepSprites();

  Problems* problems_;
  std::string prefix_;
  std::vector<SourceTable> tables_;
  ModelBuilder models_;
  MotionBuilder motions_;
  SoundBuilder sounds_;
  SongBuilder songs_;
  SpriteBuilder sprites_;
  std::map<std::string, Pellix::Blueprint, std::less<>> blueprints_;
  std::map<std::string, std::pair<Pellix::AssetKind, Pellix::Bytes>, std::less<>> objects_;
  std::vector<std::string> names_;
  std::vector<std::string> sprite_names_;
};

}  // namespace Vantor
