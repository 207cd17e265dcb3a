#pragma once

#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "platform/blueprints/setting_value.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

/// A tree of scene objects as a bundle holds it.
struct Blueprint {
  struct Setting {
    std::string Name = {};
    std::string Value = {};
    static constexpr auto GetFields() { return std::tuple(&Setting::Name, &Setting::Value); }
  };
  struct Part {
    /// As registered with `ComponentType`.
    std::string Type = {};
    std::vector<Setting> Settings = {};
    static constexpr auto GetFields() { return std::tuple(&Part::Type, &Part::Settings); }
  };
  struct Node {
    std::string Name = {};
    std::string Tag = {};
    /// The index of a node before this one. The first node is the root and has none.
    int32_t Parent = 0;
    int32_t Layer = 0;
    bool IsActive = true;
    bool IsStatic = false;
    // Relative to the parent; `Angles` are Euler angles as in `Quaternion`.
    Vector3 Position = {};
    Vector3 Angles = {};
    Vector3 Scale = Vector3::One();
    std::vector<Part> Parts = {};
    static constexpr auto GetFields() {
      return std::tuple(&Node::Name, &Node::Tag, &Node::Parent, &Node::Layer, &Node::IsActive,
                        &Node::IsStatic, &Node::Position, &Node::Angles, &Node::Scale,
                        &Node::Parts);
    }
  };

  std::vector<Node> Nodes;
  static constexpr auto GetFields() { return std::tuple(&Blueprint::Nodes); }

  /// Creates the objects, outside the scene. Unknown components and settings, and invalid values,
  /// only cause warnings on the console. Throws `RecordError` if the tree is invalid or too deep.
  std::unique_ptr<SceneObject> Build(const AssetFinder& find_asset) const;
};

}  // namespace Pellix::inline Platform
