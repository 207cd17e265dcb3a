#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Pellix::inline Platform {

enum class ShadowQuality { Disable, HardOnly, All };
enum class ShadowResolution { Low, High };

/// The quality of the rendering. A level sets all values; each can then be changed.
struct QualitySettings {
  /// How many times textures with mipmaps are halved in width and height, except on canvases.
  int MasterTextureLimit = 0;
  ShadowQuality Shadows = ShadowQuality::All;
  ShadowResolution ShadowSize = ShadowResolution::High;
  /// Samples for each pixel, which smooth the edges of shapes.
  int Samples = 4;

  static QualitySettings& Get();

  /// The levels, cheapest first. Content refers to them by name.
  static std::vector<std::string> GetNames();
  static int GetLevel();
  /// An invalid index changes nothing.
  static void SetLevel(int level);

 private:
  friend class Drawing;
  static void Start();
};

}  // namespace Pellix::inline Platform
