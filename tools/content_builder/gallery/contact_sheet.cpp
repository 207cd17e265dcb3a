/*
 * Crops, halves and tiles pictures whose pixels lie row by row from the bottom up. The results are
 * new pictures; the inputs stay unchanged.
 */
#include "gallery/contact_sheet.h"

#include <algorithm>

namespace Vantor {

using Pellix::Color32;
using Pellix::Picture;

Picture Crop(const Picture& picture, PictureSize size) {
  // The picture must measure at least 1 by 1, as clamp needs a valid range. Asking for 500 by 0 of
  // a 300 by 200 picture gives 300 by 1.
  Picture part = {
      std::clamp(size.Width, 1, picture.Width), std::clamp(size.Height, 1, picture.Height), {}};
  const int left = (picture.Width - part.Width) / 2;
  const int bottom = (picture.Height - part.Height) / 2;
  for (int y = bottom; y < bottom + part.Height; y++) {
    for (int x = left; x < left + part.Width; x++) {
      part.Pixels.emplace_back(picture.Pixels[y * picture.Width + x]).A = 255;
    }
  }
  return part;
}

Picture Halve(const Picture& picture) {
  // An odd last column or top row is dropped: 5 by 3 becomes 2 by 1.
  Picture half = {picture.Width / 2, picture.Height / 2, {}};
  for (int y = 0; y < half.Height; y++) {
    for (int x = 0; x < half.Width; x++) {
      const Color32* low = &picture.Pixels[2 * y * picture.Width + 2 * x];
      const Color32* high = low + picture.Width;
      // The sum is an int, so four times 255 does not overflow; the division rounds down.
      const auto mean = [&](uint8_t Color32::*part) {
        return static_cast<uint8_t>((low[0].*part + low[1].*part + high[0].*part + high[1].*part) /
                                    4);
      };
      half.Pixels.emplace_back(mean(&Color32::R), mean(&Color32::G), mean(&Color32::B));
    }
  }
  return half;
}

Picture MakeContactSheet(std::span<const Picture> pictures) {
  constexpr int kGap = 4;
  constexpr int kWidest = 2020;
  // The pictures' distances from the sheet's upper left corner.
  std::vector<PictureSize> corners;
  PictureSize next;
  Picture sheet;
  for (const Picture& picture : pictures) {
    // Starts a new row below the lowest edge so far. With widths of 1000, the second picture spans
    // 1004 to 2004; a third would end at 3008, so it wraps.
    if (next.Width + picture.Width > kWidest) next = {0, sheet.Height + kGap};
    corners.push_back(next);
    sheet.Width = std::max(sheet.Width, next.Width + picture.Width);
    sheet.Height = std::max(sheet.Height, next.Height + picture.Height);
    next.Width += picture.Width + kGap;
  }
  sheet.Pixels.resize(size_t{1} * sheet.Width * sheet.Height, {0, 0, 0});
  for (size_t i = 0; i < pictures.size(); i++) {
    const Picture& picture = pictures[i];
    // Turns the distance from the top into one from the bottom, where the pixel rows start.
    const int bottom = sheet.Height - corners[i].Height - picture.Height;
    for (int y = 0; y < picture.Height; y++) {
      std::copy_n(&picture.Pixels[y * picture.Width], picture.Width,
                  &sheet.Pixels[(bottom + y) * sheet.Width + corners[i].Width]);
    }
  }
  return sheet;
}

}  // namespace Vantor
