#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "art/art_row.h"
#include "platform/blueprints/blueprint.h"

namespace Vantor {

/// An object of a layout.
struct LayoutNode {
  /// Null if the object has no such component.
  const Pellix::Blueprint::Part* Find(std::string_view type) const;
  /// Finds the component or adds it. An object has one graphic: settings of "Graphic" apply to its
  /// image or label, even if that is added later.
  Pellix::Blueprint::Part& Get(std::string_view type);
  /// Replaces an earlier value of the setting.
  void Set(std::string_view type, std::string_view setting, std::string value);
  /// Sets the value unless the setting already has one.
  void SetDefault(std::string_view type, std::string_view setting, std::string value);
  bool HasLayout() const { return Find("LineLayout") || Find("GridLayout"); }

  /// The object's name is unique in the layout.
  Pellix::Blueprint::Node Object;
  /// The template's line for reports about the node. Null if the template has no layout.
  const ArtRow* Source = nullptr;
  // The cells "At" and "Size", and all samples, as text.
  std::string At = {};
  std::string Size = {};
  std::string Sample = {};
};

/// Indexes of nodes, by their names in one layout or part.
using NodeNames = std::map<std::string, int, std::less<>>;

/// A row of "Motions", applied to one layout.
struct LayoutMotion {
  const ArtRow* Source = nullptr;
  int Animator = 0;
  std::string When;
  std::string Plays;
  NodeNames Names;
};

/// A template with all of its parts copied in. Its rows belong to a `LayoutBook`, which must
/// outlive the layout.
struct Layout {
  /// The root first, and parents before their children.
  std::vector<LayoutNode> Nodes;
  NodeNames Elements;
  std::vector<LayoutMotion> Motions;
};

}  // namespace Vantor
