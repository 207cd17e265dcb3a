#include "platform/rendering/picture.h"

#include <png.h>

#include "platform/system/exception.h"

namespace Pellix::inline Platform {

namespace {

/// Not all devices support larger textures, and a tiny file could otherwise claim gigabytes.
constexpr uint32_t kLargestSide = 4096;

png_image StartImage() {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  return image;
}

/// Negative: a PNG file begins with the top row, `Picture` with the lowest.
png_int_32 GetRowStride(int width) { return -4 * width; }

}  // namespace

Picture Picture::FromPng(ByteView bytes) {
  png_image image = StartImage();
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
  if (image.width > kLargestSide || image.height > kLargestSide) {
    png_image_free(&image);
    return {};
  }
  image.format = PNG_FORMAT_RGBA;
  Picture picture{static_cast<int>(image.width), static_cast<int>(image.height), {}};
  picture.Pixels.resize(size_t{image.width} * image.height);
  if (!png_image_finish_read(&image, nullptr, picture.Pixels.data(), GetRowStride(picture.Width),
                             nullptr)) {
    return {};
  }
  return picture;
}

Bytes Picture::ToPng() const {
  png_image image = StartImage();
  image.width = static_cast<uint32_t>(Width);
  image.height = static_cast<uint32_t>(Height);
  image.format = PNG_FORMAT_RGBA;
  // Large enough for the worst case: finding the exact size would mean compressing twice.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  Bytes file(size);
  if (png_image_write_to_memory(&image, file.data(), &size, 0, Pixels.data(), GetRowStride(Width),
                                nullptr)) {
    return {file.begin(), file.begin() + static_cast<ptrdiff_t>(size)};
  }
  throw Exception(std::string("Cannot write a PNG file: ") + image.message);
}

}  // namespace Pellix::inline Platform
