#pragma once

#include <string>
#include <vector>

#include "art/art_builder.h"
#include "content_packer.h"
#include "source_tree.h"
#include "ui/layout_book.h"
#include "ui/theme.h"

namespace Vantor {

/// Prefix of layouts without a binding, which show parts of the theme in the gallery.
constexpr std::string_view kSamplerPrefix = "sampler_";

/// The file name of the shipped bundle of a template, or of a folder in "ui".
std::string GetBundleFile(std::string_view name);

/// The tables of the theme and of all layouts, which may refer to each other.
std::vector<SourceTable> ReadThemeTables(SourceTree& sources);

/// Turns the folder "ui" into bundles: one for the theme, one per template and per other folder.
class UiBuilder {
 public:
  /// All arguments must outlive this.
  UiBuilder(SourceTree* sources, Studio* studio, Problems* problems);

  std::vector<BuiltBundle> Build();
  /// The sprites that the game finds by name. Valid after `Build`.
  const std::vector<std::string>& GetAtlasSprites() const { return atlas_sprites_; }

 private:
  void BuildTheme();
  void BuildFolder(const SourceTree::Path& folder, bool is_shipped);
  void BuildTemplates();

  SourceTree* sources_;
  Studio* studio_;
  Problems* problems_;
  std::vector<SourceTable> theme_tables_;
  Theme theme_;
  std::vector<std::string> atlas_sprites_;
  std::vector<BuiltBundle> bundles_;
};

}  // namespace Vantor
