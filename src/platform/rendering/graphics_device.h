#pragma once

#include <string>

namespace Pellix::inline Platform {

enum class ColorSpace { Gamma };

/// What the graphics device can do. All false or 0 if nothing is drawn.
struct GraphicsDevice {
  std::string Name = "none";
  std::string Version = "none";
  int MemoryMb = 0;  // 0 if the driver doesn't report it.
  int MaxTextureSize = 0;
  /// Whether the CPU draws instead of a graphics card.
  bool IsSoftware = false;
  bool IsMultithreaded = false;
  /// Version of the shading language, such as 33 for 3.3.
  int ShaderLevel = 0;
  bool Supports3DTextures = false;
  bool SupportsImageEffects = false;
  bool SupportsComputeShaders = false;
  ColorSpace Colors = ColorSpace::Gamma;

  static const GraphicsDevice& Get();
};

}  // namespace Pellix::inline Platform
