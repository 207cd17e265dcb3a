#pragma once

#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "platform/blueprints/setting_value.h"
#include "platform/rendering/material.h"

namespace Pellix::inline Platform {

/// A material as a bundle holds it.
struct MaterialSource {
  struct Property {
    std::string Name = {};
    /// A number, a colour, or the name of a texture.
    std::string Value = {};
    static constexpr auto GetFields() { return std::tuple(&Property::Name, &Property::Value); }
  };

  std::string ShaderName = {};
  std::vector<Property> Properties = {};
  static constexpr auto GetFields() {
    return std::tuple(&MaterialSource::ShaderName, &MaterialSource::Properties);
  }

  /// Properties that the shader lacks, or that have another type there, are skipped with a warning.
  /// Without its shader the material shows a stand-in, with a warning if this process draws.
  std::unique_ptr<Material> Build(std::string_view name, const AssetFinder& find_asset) const;
};

}  // namespace Pellix::inline Platform
