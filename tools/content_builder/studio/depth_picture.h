#pragma once

#include <span>
#include <vector>

#include "studio/stage.h"

namespace Vantor {

struct Viewpoint {
  Pellix::Vector3 Eye;
  Pellix::Vector3 Target;
  /// Half the height of the visible area at a distance of 1.
  float Spread = 0.4F;
};

/// Finds out which triangle each pixel of a view shows, and how near the triangle is.
class DepthPicture {
 public:
  struct Pixel {
    /// Null if the pixel shows nothing.
    const StageTriangle* Triangle = nullptr;
    /// 1 over the distance along the view; 0 if the pixel shows nothing.
    float Nearness = 0;
  };

  /// `triangles` must outlive this.
  DepthPicture(std::span<const StageTriangle> triangles, const Viewpoint& view, int width,
               int height);

  /// Counts from the lower left corner. Beyond the edges, returns the nearest pixel.
  const Pixel& Get(int x, int y) const;
  /// The vector from the eye through a pixel's middle, up to a distance of 1 along the view.
  Pellix::Vector3 GetRay(int x, int y) const;
  /// The pixel of a point as x and y, and its nearness as z.
  Pellix::Vector3 Project(const Pellix::Vector3& point) const { return ToPixels(ToView(point)); }
  /// How many pixels a unit covers at a nearness of 1.
  float GetScale() const { return scale_; }

 private:
  Pellix::Vector3 ToView(const Pellix::Vector3& point) const;
  Pellix::Vector3 ToPixels(const Pellix::Vector3& in_view) const;
  void Add(const StageTriangle& triangle);
  void Fill(const Pellix::Vector3& a, const Pellix::Vector3& b, const Pellix::Vector3& c,
            const StageTriangle& triangle);

  Pellix::Affine eye_;
  int width_;
  int height_;
  float scale_;
  std::vector<Pixel> pixels_;
};

}  // namespace Vantor
