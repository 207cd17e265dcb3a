/*
 * Builds the bundles of the "ui" folder in an order that lets later ones use earlier ones. The
 * theme comes first and fills theme_ with colours, clips and sprites; the other folders then add
 * their sprites, and the templates come last because their layouts name all of these. Sprites that
 * must be found by name are gathered in atlas_sprites_ on the way. Problems in the tables go to
 * the shared problems_ list.
 */
#include "ui/ui_builder.h"

#include <algorithm>

#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "platform/blueprints/component_types.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "ui/bindings/all_bindings.h"
#include "ui/template_builder.h"

namespace Vantor {

namespace {

constexpr const char* kThemeFolder = "ui_theme";
constexpr const char* kTemplatesFolder = "templates";
constexpr const char* kServedFolder = "served";

SourceTree::Path GetUiFolder(const SourceTree& sources, std::string_view name) {
  return sources.GetRoot() / "ui" / name;
}

}  // namespace

std::string GetBundleFile(std::string_view name) {
  // The game looks up a bundle's dependencies by its name in lower case.
  return Pellix::Text::ToLower(name) + Constants::ASSETBUNDLE_EXT;
}

// Theme and templates are read together, so a layout in one folder can use a part defined in the
// other. The theme's tables come first.
std::vector<SourceTable> ReadThemeTables(SourceTree& sources) {
  std::vector<SourceTable> tables = sources.ReadTablesOf(GetUiFolder(sources, kThemeFolder));
  std::ranges::move(sources.ReadTablesOf(GetUiFolder(sources, kTemplatesFolder)),
                    std::back_inserter(tables));
  return tables;
}

UiBuilder::UiBuilder(SourceTree* sources, Studio* studio, Problems* problems)
    : sources_(sources),
      studio_(studio),
      problems_(problems),
      theme_tables_(ReadThemeTables(*sources)) {}

// Hands over bundles_ at the end, so it is meant to be called once.
std::vector<BuiltBundle> UiBuilder::Build() {
  if (!theme_tables_.empty()) BuildTheme();
  for (const SourceTree::Path& folder : sources_->ListFolders("ui")) {
    const std::string name = folder.filename().string();
    // These three are handled by steps of their own.
    if (name != kThemeFolder && name != kTemplatesFolder && name != kServedFolder) {
      BuildFolder(folder, /*is_shipped=*/true);
    }
  }
  for (const SourceTree::Path& folder : sources_->ListFolders(std::string("ui/") + kServedFolder)) {
    BuildFolder(folder, /*is_shipped=*/false);
  }
  if (!theme_tables_.empty()) BuildTemplates();
  return std::move(bundles_);
}

void UiBuilder::BuildTheme() {
  // Works on a copy, since BuildTemplates still needs the tables of layouts and component types
  // that are removed here.
  std::vector<SourceTable> tables = theme_tables_;
  std::erase_if(tables, [](const SourceTable& table) {
    return LayoutBook::Reads(table.Sheet) || Pellix::ComponentType::Find(table.Sheet);
  });
  // A bundle finds missing assets in any open bundle, so the theme's names need a prefix.
  const std::string prefix = "theme.";
  ArtBuilder builder(problems_, studio_, prefix);
  const std::string file = GetBundleFile(kThemeFolder);
  bundles_.push_back(
      {true, file, builder.Build(tables), GetUiFolder(*sources_, kThemeFolder).string()});
  for (const std::string& sprite : builder.GetSpriteNames()) {
    // Layouts use the short name: "dot" leads to "theme.dot" in the theme's bundle.
    theme_.Sprites[sprite] = {file, prefix + sprite};
  }
  theme_.Colors = builder.GetColors();
  for (const auto& clip : builder.GetClips()) theme_.Clips.insert(clip);
}

void UiBuilder::BuildFolder(const SourceTree::Path& folder, bool is_shipped) {
  // All folders may use the colours and strokes of the theme.
  std::vector<SourceTable> tables;
  std::ranges::copy_if(theme_tables_, std::back_inserter(tables), [](const SourceTable& table) {
    return table.Sheet == "Colors" || table.Sheet == "Strokes";
  });
  // The folder's own tables follow the shared ones of the theme.
  std::ranges::move(sources_->ReadTablesOf(folder), std::back_inserter(tables));
  ArtBuilder builder(problems_, studio_);
  builder.AddPictures(*sources_, folder);
  const std::string name = folder.filename().string();
  const std::string file =
      is_shipped ? GetBundleFile(name)
                 : ContentLoadingUtils::GetDataFile(Constants::UI_SUBDIR, name).BundlePath;
  bundles_.push_back({is_shipped, file, builder.Build(tables), folder.string()});
  for (const std::string& sprite : builder.GetSpriteNames()) {
    // The first sprite of a name is kept, so one of the theme wins over one of a folder. Sprites
    // of served folders are not offered to layouts.
    if (is_shipped) theme_.Sprites.try_emplace(sprite, Theme::SpritePlace{file, sprite});
    // Names from served folders and from shipped folders called "atlas_..." are listed for lookup
    // by name; other shipped sprites are only reachable through layouts.
    if (!is_shipped || name.starts_with("atlas_")) atlas_sprites_.push_back(sprite);
  }
}

void UiBuilder::BuildTemplates() {
  const LayoutBook book(theme_tables_, problems_);
  const std::string source = GetUiFolder(*sources_, kTemplatesFolder).string();
  const auto add = [&](const Pellix::TemplateDescription& binding) {
    bundles_.push_back(
        {true, GetBundleFile(binding.AssetName), BuildTemplate(binding, book, theme_), source});
  };
  for (const auto& [name, rows] : book.GetAll()) {
    // A sampler has no binding, so a description with nothing but a root takes its place.
    constexpr Pellix::ElementDescription kRootOnly[] = {{.Name = "RootElement"}};
    if (name.starts_with(kSamplerPrefix)) add({name, name, kRootOnly});
    // Layouts can also be mere parts of others, such as "framed", so a missing binding is reported
    // only for names with a template's prefix.
    const bool seems_template =
        name.starts_with("ui_") || name.starts_with("btn_") || name.starts_with("vfx_");
    if (seems_template && !FindBinding(name)) rows.front().Report("no binding is for " + name);
  }
  // Tests have layouts without the rest of the game.
  const bool is_whole_game = std::filesystem::exists(sources_->GetRoot() / "patches");
  for (const Pellix::TemplateDescription* binding : GetAllBindings()) {
    // Templates with a folder of their own are already built, and need no layout.
    if (std::filesystem::is_directory(GetUiFolder(*sources_, binding->AssetName))) continue;
    // The root always counts as used.
    const bool is_used =
        std::ranges::count(binding->Elements, false, &Pellix::ElementDescription::IsSpare) > 1;
    if (is_whole_game && is_used && !book.GetAll().contains(binding->AssetName)) {
      problems_->Add(
          source, Pellix::Format("the program uses {0}, which has no layout", binding->AssetName));
    }
    add(*binding);
  }
}

}  // namespace Vantor
