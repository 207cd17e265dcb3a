#pragma once

#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "platform/rendering/graphics_asset.h"
#include "platform/rendering/property_values.h"

namespace Pellix::inline Platform {

enum class PropertyKind { Float, Color, Texture };

/// A value that materials can set.
struct ShaderProperty {
  int Id;
  std::string Name;
  PropertyKind Kind;
  TextureShape Shape;  // For textures.
  /// For textures: the colour of the plain texture that is used by default. For floats: the value
  /// is in `R`.
  Color Default;
};

enum class DrawQueue { Opaque, Sky, Transparent };
enum class BlendMode { Off, Alpha, Add, Multiply };
enum class CullMode { Back, Front, Off };
enum class DepthMode { Write, Read, Off };

/// A parsed shader file. How to write one: `shaders/README.md`.
struct ShaderSource {
  std::vector<ShaderProperty> Properties;
  DrawQueue Queue = DrawQueue::Opaque;
  BlendMode Blend = BlendMode::Off;
  CullMode Cull = CullMode::Back;
  DepthMode Depth = DepthMode::Write;
  /// The GLSL code of each pass's fragment shader.
  std::vector<std::string> Passes;
};

/// A program for the graphics processor. Its text lies in the shipped resources; its name is its
/// path below "shaders", such as "Skybox/Cubemap".
class Shader final : public GraphicsAsset {
 public:
  Shader(std::string_view name, ShaderSource source)
      : GraphicsAsset(name), source_(std::move(source)) {}

  /// Null if there is no such file, or if it is invalid, which is reported. The same name gives the
  /// same shader.
  static Ref<Shader> Find(std::string_view name);
  /// Like `Find`, but with the whole path: "shaders/Skybox/Cubemap".
  static Ref<Shader> Load(std::string_view path);

  /// The same number for the same name, as long as the process runs.
  static int GetPropertyId(std::string_view name);

  // Values for all materials that do not set the property.
  static void SetGlobalFloat(int id, float value);
  static void SetGlobalTexture(int id, const Ref<Texture>& texture);
  static const PropertyValues& GetGlobals();

  /// How much detail shaders may show: "LOD" in their code.
  static int GetMaximumLod();
  static void SetMaximumLod(int level);

  /// Whether the device can run it; true without graphics.
  bool IsSupported() const;
  const ShaderSource& GetSource() const { return source_; }
  /// Null if the shader has no such property.
  const ShaderProperty* FindProperty(int id) const;

 private:
  friend class Application;
  static void Stop();

  ShaderSource source_;
};

}  // namespace Pellix::inline Platform
