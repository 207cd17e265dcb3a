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
  /// Null if it has no such component.
  const Pellix::Blueprint::Part* Find(std::string_view type) const;
  /// Adds one if it has none. An object has one graphic: what is set on "Graphic" holds for the
  /// image or label that it is, or turns out to be.
  Pellix::Blueprint::Part& Get(std::string_view type);
  /// Replaces what was set before.
  void Set(std::string_view type, std::string_view setting, std::string value);
  /// Unless it has been set.
  void SetDefault(std::string_view type, std::string_view setting, std::string value);
  bool HasLayout() const { return Find("LineLayout") || Find("GridLayout"); }

  /// No other one of its layout has its name.
  Pellix::Blueprint::Node Object;
  /// The line of the template that it comes from, also if that is by way of parts.
  const ArtRow* Source = nullptr;
  // As written.
  std::string At = {};
  std::string Size = {};
  std::string Sample = {};
};

/// Indexes of nodes, by what one layout or part calls them.
using NodeNames = std::map<std::string, int, std::less<>>;

/// A row of "Motions", as it holds in one layout.
struct LayoutMotion {
  const ArtRow* Source = nullptr;
  int Animator = 0;
  std::string When;
  std::string Plays;
  NodeNames Names;
};

/// A template with all of its parts copied in. Its rows belong to a `LayoutBook`, which must
/// outlive it.
struct Layout {
  /// The root first, and parents before their children.
  std::vector<LayoutNode> Nodes;
  NodeNames Elements;
  std::vector<LayoutMotion> Motions;
};

}  // namespace Vantor
