/*
 * Reads the tables of one folder in a fixed order and packs what they describe into one bundle.
 * Rows first go to the builders for models, sprites, motions and sound, or to `blueprints_`, the
 * trees of objects that later sheets extend. Finished things become bytes in `objects_`, keyed by
 * their name in the bundle, from which Build writes the bundle and the lists of names. A blueprint
 * can be extended only before it gets there, and copied only after. One ArtBuilder serves one
 * Build, as its maps are not cleared.
 */
#include "art/art_builder.h"

#include <algorithm>

#include "art/color_lookup.h"
#include "art/lightmap.h"
#include "art/pattern.h"
#include "art/sky.h"
#include "art/soft_texture.h"
#include "assets/content_loading_utils.h"
#include "entities/characters/model_locator_component.h"
#include "platform/blueprints/component_types.h"
#include "platform/blueprints/record_bytes.h"

namespace Vantor {

using Pellix::AssetKind;
using Pellix::Blueprint;
using Pellix::Vector3;

Pellix::Bytes ArtBuilder::Build(const std::vector<SourceTable>& tables) {
  tables_ = tables;
  // Each sheet comes after the sheets that it refers to.
  const std::vector<std::pair<std::string_view, Adder>> sheets = {
      {"Colors", [&](const ArtRow& row) { models_.AddColor(row); }},
      {"Colors", [&](const ArtRow& row) { sprites_.AddColor(row); }},
      {"Strokes", [&](const ArtRow& row) { sprites_.AddStroke(row); }},
      {"Sprites", [&](const ArtRow& row) { sprites_.AddSprite(row); }},
      {"Extras", [&](const ArtRow& row) { sprites_.AddExtra(row); }},
      {"Portraits", [&](const ArtRow& row) { sprites_.AddPortrait(row); }},
      {"Backdrops", [&](const ArtRow& row) { sprites_.AddBackdrop(row); }},
      {"Bones", [&](const ArtRow& row) { models_.AddBone(row); }},
      {"Shapes", [&](const ArtRow& row) { models_.AddShape(row); }},
      {"Textures", [&](const ArtRow& row) { AddTexture(row); }},
      {"Patterns", [&](const ArtRow& row) { AddPicture(row.GetUid(), DrawPattern(row).ToPng()); }},
      {"Skies",
       [&](const ArtRow& row) {
         AddPicture(row.GetUid(), DrawSky(row).ToPng(), AssetKind::Cubemap);
       }},
      {"ColorLookups", [&](const ArtRow& row) { AddColorLookup(row); }},
      {"Lightmaps",
       [&](const ArtRow& row) { AddPicture(row.GetUid(), DrawLightmap(row).ToPng()); }},
      {"Materials", [&](const ArtRow& row) { AddMaterial(row); }},
      {"Models", [&](const ArtRow& row) { AddModel(row); }},
      {"Pieces", [&](const ArtRow& row) { AddPiece(row); }},
      {"Rects", [&](const ArtRow& row) { AddRect(row); }},
      {"Objects", [&](const ArtRow& row) { AddObject(row); }},
      {"Clips", [&](const ArtRow& row) { motions_.AddClip(row); }},
      {"Turns", [&](const ArtRow& row) { motions_.AddTurn(row); }},
      {"Moves", [&](const ArtRow& row) { motions_.AddMove(row); }},
      {"Stretches", [&](const ArtRow& row) { motions_.AddStretch(row); }},
      {"Growths", [&](const ArtRow& row) { motions_.AddGrowth(row); }},
      {"Opacities", [&](const ArtRow& row) { motions_.AddOpacity(row); }},
      {"Tints", [&](const ArtRow& row) { motions_.AddTint(row); }},
      {"Switches", [&](const ArtRow& row) { motions_.AddSwitch(row); }},
      {"ClipEvents", [&](const ArtRow& row) { motions_.AddClipEvent(row); }},
      {"Parameters", [&](const ArtRow& row) { motions_.AddParameter(row); }},
      {"States", [&](const ArtRow& row) { motions_.AddState(row); }},
      {"Transitions", [&](const ArtRow& row) { motions_.AddTransition(row); }},
      {"Sounds", [&](const ArtRow& row) { sounds_.Add(row); }},
      {"Songs", [&](const ArtRow& row) { songs_.AddSong(row); }},
      {"Scores", [&](const ArtRow& row) { songs_.AddLine(row); }},
  };
  // The order of this list counts, not the order of the tables: a row of Objects can stand in a
  // file above the Models row that it extends.
  for (const auto& [sheet, add] : sheets) Visit(sheet, add);
  // Components come after all the sheets above because AddComponent looks up its object, which can
  // come from Models, Pieces, Rects or Objects. Copies and Needs are excepted because they are
  // visited further down.
  for (const SourceTable& table : tables_) {
    if (Pellix::ComponentType::Find(table.Sheet)) {
      for (const ArtRow& row : ArtRow::GetAll(table, problems_)) AddComponent(table.Sheet, row);
    } else if (table.Sheet != "Copies" && table.Sheet != "Needs" &&
               std::ranges::count(sheets, table.Sheet, &decltype(sheets)::value_type::first) == 0) {
      problems_->Add(table.Place, "neither a sheet nor a component is called " + table.Sheet);
    }
  }
  for (const auto& [name, clip] : motions_.GetClips()) {
    Keep(prefix_ + name, clip, AssetKind::AnimationClip);
  }
  for (const auto& [name, controller] : motions_.GetControllers()) {
    Keep(name, controller, AssetKind::AnimatorController);
  }
  for (const auto& [name, clip] : sounds_.GetClips()) Keep(name, clip, AssetKind::AudioClip);
  for (const auto& [name, clip] : songs_.Build()) Keep(name, clip, AssetKind::AudioClip);
  KeepSprites();
  // Keep turns a blueprint into bytes, so changes to `blueprints_` after this line would not reach
  // the bundle. Copies follow because AddCopy looks in `objects_`.
  for (const auto& [name, blueprint] : blueprints_) Keep(name, blueprint, AssetKind::Blueprint);
  Visit("Copies", [&](const ArtRow& row) { AddCopy(row); });

  Pellix::BundleWriter bundle;
  Visit("Needs", [&](const ArtRow& row) {
    bundle.AddDependency(ContentLoadingUtils::GetQualityBundlePath(row.GetUid(), true));
  });
  for (auto& [name, object] : objects_) {
    bundle.Add(name, std::move(object.second), object.first);
    // Sprites get into `objects_` through KeepSprites and AddCopy, which both put the prefix
    // first. Cutting off its length gives the name in the table: with the prefix "a_", "a_plate"
    // becomes "plate".
    if (object.first == AssetKind::Sprite) sprite_names_.push_back(name.substr(prefix_.size()));
    // The game's manifest only lists these kinds. Other names may repeat in several bundles.
    const bool is_whole = object.first == AssetKind::Blueprint ||
                          object.first == AssetKind::AnimatorController ||
                          object.first == AssetKind::Texture;
    // The texture of the sprite sheet has the same name in each bundle with sprites, so it stays
    // out of the manifest's names.
    if (is_whole && name != SpriteSheet::TEXTURE_NAME) names_.push_back(name);
  }
  return bundle.Write();
}

void ArtBuilder::Visit(std::string_view sheet, const Adder& add) {
  for (const SourceTable& table : tables_) {
    if (table.Sheet != sheet) continue;
    for (const ArtRow& row : ArtRow::GetAll(table, problems_)) add(row);
  }
}

template <class T>
void ArtBuilder::Keep(const std::string& name, const T& record, AssetKind kind) {
  // If the name is taken, try_emplace leaves the first thing in place, and the second is dropped
  // and reported. All kinds share one set of names, so a mesh and a material cannot be called the
  // same.
  const bool is_new = objects_.try_emplace(name, kind, Pellix::ToRecordBytes(record)).second;
  if (!is_new) problems_->Add(name, "two things in one bundle have this name");
}

void ArtBuilder::KeepSprites() {
  const SpriteSheet sheet = sprites_.Build();
  if (!sheet.Sprites.empty()) AddPicture(SpriteSheet::TEXTURE_NAME, sheet.Png);
  for (const auto& [name, sprite] : sheet.Sprites) Keep(prefix_ + name, sprite, AssetKind::Sprite);
}

void ArtBuilder::AddPictures(SourceTree& sources, const SourceTree::Path& folder) {
  for (const SourceTree::Path& file : SourceTree::ListFiles(folder, ".png")) {
    AddPicture(file.stem().string(), sources.ReadBytes(file));
  }
}

void ArtBuilder::AddPicture(const std::string& name, Pellix::Bytes png, AssetKind kind) {
  // Unlike Keep, this replaces what already has the name, without a report: a picture drawn from a
  // table takes the place of a PNG file of that name.
  objects_.insert_or_assign(name, std::pair(kind, std::move(png)));
}

void ArtBuilder::AddTexture(const ArtRow& row) {
  AddPicture(row.GetUid(),
             DrawParticle(row.Get<float>("Softness", 1), row.Get<bool>("Square")).ToPng());
}

// Draws the lookup from the row itself or, if Picture is filled, from a picture that is in
// `objects_` by now: a PNG file, or a row of Textures, Patterns or Skies.
void ArtBuilder::AddColorLookup(const ArtRow& row) {
  const auto add = [&](const Pellix::Picture& lookup) {
    AddPicture(row.GetUid(), lookup.ToPng(), AssetKind::Texture3D);
  };
  const std::string name = row.GetText("Picture");
  if (name.empty()) return add(DrawColorLookup(row));
  const auto picture = objects_.find(name);
  if (picture == objects_.end()) return row.Report("there is no " + name + ".png");
  try {
    add(ReadColorLookup(name, Pellix::Picture::FromPng(picture->second.second)));
  } catch (const Pellix::ArgumentException& error) {
    row.Report(error.what());
  }
}

void ArtBuilder::AddMaterial(const ArtRow& row) {
  Pellix::MaterialSource material{.ShaderName = row.GetText("Shader")};
  for (const std::string& column : row.GetColumns()) {
    const std::string value = row.GetText(column);
    if (column != "Shader" && !value.empty()) material.Properties.push_back({column, value});
  }
  Keep(row.GetUid(), material, AssetKind::Material);
}

void ArtBuilder::AddModel(const ArtRow& row) {
  const std::string mesh_name = row.GetUid() + "_mesh";
  Model model = models_.Build(row, mesh_name);
  if (model.Objects.Nodes.empty()) return;
  if (!row.GetText("LitArea").empty()) {
    const auto area = row.Get<Pellix::Vector4>("LitArea", {0, 0, 1, 1});
    std::vector<Pellix::Vector2> coordinates;
    for (const Vector3& point : model.Mesh.GetVertices()) {
      coordinates.push_back(GetLightmapCoordinate(area, point));
    }
    model.Mesh.SetLightmapCoordinates(coordinates);
  }
  Keep(mesh_name, model.Mesh, AssetKind::Mesh);
  // This sets the whole blueprint, which is why Models comes before Pieces and Objects: they add
  // nodes to it.
  blueprints_[row.GetUid()] = std::move(model.Objects);
}

// The row "car/door" gives the mesh "car_door_mesh" and two nodes in the blueprint of car: a
// locator named after door and, below it, door with the parts of the built model.
void ArtBuilder::AddPiece(const ArtRow& row) {
  const size_t slash = row.GetUid().find('/');
  if (slash == std::string::npos) return row.Report("a piece is called THING/PIECE");
  const std::string thing = row.GetUid().substr(0, slash);
  const std::string piece = row.GetUid().substr(slash + 1);
  const std::string mesh_name = thing + "_" + piece + "_mesh";
  const Model model = models_.Build(row, mesh_name);
  if (model.Objects.Nodes.empty()) return;
  // Only the parts of node 0 are taken over below, so bones would be lost.
  if (model.Objects.Nodes.size() > 1) return row.Report("a piece cannot have bones");
  Keep(mesh_name, model.Mesh, AssetKind::Mesh);

  std::vector<Blueprint::Node>& nodes = blueprints_[thing].Nodes;
  // The root has to be node 0. It is missing if no model has the thing's name and this is its
  // first piece.
  if (nodes.empty()) nodes.push_back({.Name = thing});
  // Taken before the push, this is the index that the locator gets: 1 for the first piece below a
  // lone root, 3 for the second.
  const auto locator = static_cast<int32_t>(nodes.size());
  nodes.push_back({.Name = std::string(ModelLocatorComponent::LOCATOR_PREFIX) + piece});
  nodes.push_back({.Name = piece, .Parent = locator, .Parts = model.Objects.Nodes[0].Parts});
}

std::vector<std::string> ArtBuilder::GetLocators() const {
  std::vector<std::string> locators;
  for (const auto& [thing, blueprint] : blueprints_) {
    for (const Blueprint::Node& node : blueprint.Nodes) {
      if (!node.Name.starts_with(ModelLocatorComponent::LOCATOR_PREFIX)) continue;
      locators.push_back(thing + "/" + node.Name);
    }
  }
  return locators;
}

Blueprint::Node* ArtBuilder::AddObject(const ArtRow& row) {
  const std::string& path = row.GetUid();
  const size_t slash = path.rfind('/');
  // For a root `slash` is npos, and npos + 1 wraps to 0, so the whole path is the name.
  Blueprint::Node node{.Name = path.substr(slash + 1),
                       .Tag = row.GetText("Tag"),
                       .Layer = std::clamp(row.Get<int32_t>("Layer"), 0, 31),
                       .IsActive = row.Get<bool>("Active", true),
                       .IsStatic = row.Get<bool>("Static"),
                       .Position = row.Get<Vector3>("Position"),
                       .Angles = row.Get<Vector3>("Angles"),
                       .Scale = row.Get<Vector3>("Scale", Vector3::One())};
  Blueprint& blueprint = blueprints_[path.substr(0, path.find('/'))];
  if (slash != std::string::npos) {
    const Blueprint::Node* parent = FindNode(path.substr(0, slash));
    if (!parent) {
      row.Report("there is no object " + path.substr(0, slash));
      return nullptr;
    }
    // The parent is kept as an index because emplace_back can move the nodes. FindNode searched
    // this same blueprint, as both go by the first name in the path, so the pointers can be
    // subtracted.
    node.Parent = static_cast<int32_t>(parent - blueprint.Nodes.data());
  } else if (!blueprint.Nodes.empty()) {
    row.Report("there is such an object already");
    return nullptr;
  }
  // The new node comes after its parent, an order that FindNode relies on. The pointer holds only
  // until another node is added to this blueprint.
  return &blueprint.Nodes.emplace_back(std::move(node));
}

void ArtBuilder::AddRect(const ArtRow& row) {
  Blueprint::Node* node = AddObject(row);
  if (!node) return;
  constexpr std::string_view kOfObjects[] = {"Tag", "Layer", "Active", "Angles", "Scale"};
  Blueprint::Part frame = {"RectTransform"};
  for (const std::string& column : row.GetColumns()) {
    const std::string value = row.GetText(column);
    if (!value.empty() && std::ranges::count(kOfObjects, column) == 0) {
      frame.Settings.push_back({column, value});
    }
  }
  node->Parts.push_back(std::move(frame));
}

void ArtBuilder::AddComponent(const std::string& type, const ArtRow& row) {
  Blueprint::Node* node = FindNode(row.GetUid());
  if (!node) return row.Report("there is no object " + row.GetUid());
  // Several tables can contain settings of the same component.
  const auto known = std::ranges::find(node->Parts, type, &Blueprint::Part::Type);
  // A row for which IsEntry holds gets a component of its own each time, so an object can have
  // several of one type. Another row goes on with the first of its type, and its settings follow
  // the earlier ones.
  const bool goes_on = known != node->Parts.end() && !row.IsEntry();
  Blueprint::Part& part = goes_on ? *known : node->Parts.emplace_back();
  part.Type = type;
  for (const std::string& column : row.GetColumns()) {
    const std::string value = row.GetText(column);
    if (!value.empty()) part.Settings.push_back({column, value});
  }
}

void ArtBuilder::AddCopy(const ArtRow& row) {
  const auto original = objects_.find(prefix_ + row.GetText("Of"));
  if (original == objects_.end()) return row.Report("there is no " + row.GetText("Of"));
  // The bytes are duplicated, not the blueprint, so the copy equals its original. A row can also
  // copy a copy made by a row above it.
  if (!objects_.try_emplace(prefix_ + row.GetUid(), original->second).second) {
    row.Report("there is such a thing already");
  }
}

// Goes from the root down the path, one name at a time. For each name it takes the first later
// node that has the name and lies anywhere below the node found so far. With the nodes root, foot
// below root and neck below foot, "root/neck" passes foot, climbs from neck by the indices 2, 1, 0
// and returns neck. The pointer holds until the blueprint gets another node.
Blueprint::Node* ArtBuilder::FindNode(std::string_view path) {
  const size_t first_end = std::min(path.find('/'), path.size());
  const auto blueprint = blueprints_.find(path.substr(0, first_end));
  if (blueprint == blueprints_.end() || blueprint->second.Nodes.empty()) return nullptr;
  std::vector<Blueprint::Node>& nodes = blueprint->second.Nodes;
  // Parents have lower indices than their children, so the climb ends either at `ancestor` or at a
  // smaller index, which means that `node` is elsewhere in the tree.
  const auto is_below = [&](size_t node, size_t ancestor) {
    while (node > ancestor) node = static_cast<size_t>(nodes[node].Parent);
    return node == ancestor;
  };
  size_t found = 0;
  for (std::string_view rest = path.substr(first_end); !rest.empty();) {
    rest.remove_prefix(1);
    const std::string_view name = rest.substr(0, rest.find('/'));
    rest.remove_prefix(name.size());
    size_t next = found + 1;
    while (next < nodes.size() && !(nodes[next].Name == name && is_below(next, found))) next++;
    if (next == nodes.size()) return nullptr;
    found = next;
  }
  return &nodes[found];
}

}  // namespace Vantor
