#include "testing/picture_application.h"

#include <algorithm>
#include <cstdlib>

#include "platform/rendering/back_end.h"
#include "platform/rendering/drawing.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "testing/project_folders.h"

namespace Pellix {

namespace {

// Drivers round differently, mostly at the edges of shapes.
constexpr int kTolerance = 24;  // Of 255, for each channel.
constexpr double kPixelsAllowed = 0.002;

/// Black where the pictures are alike, brighter the more they differ.
Picture Subtract(const Picture& a, const Picture& b) {
  Picture difference = a;
  std::ranges::transform(
      a.Pixels, b.Pixels, difference.Pixels.begin(), [](const Color32& p, const Color32& q) {
        const auto distance = [](uint8_t x, uint8_t y) {
          return static_cast<uint8_t>(std::abs(x - y));
        };
        return Color32(distance(p.R, q.R), distance(p.G, q.G), distance(p.B, q.B));
      });
  return difference;
}

}  // namespace

PictureApplication::PictureApplication(int width, int height)
    : TestApplication({.ShippedFolder = GetBuildFolder() + "/shipped",
                       .ShownOn = Display::Memory,
                       .ScreenWidth = width,
                       .ScreenHeight = height}) {}

Picture ReadScreen() {
  Picture picture = Drawing::GetBackEnd()->Read(nullptr);
  // A display ignores opacity.
  for (Color32& pixel : picture.Pixels) pixel.A = 255;
  return picture;
}

std::string SavePicture(const Picture& picture, const std::string& name) {
  std::string path = GetBuildFolder() + "/pictures/" + name + ".png";
  Files::CreateFolder(path.substr(0, path.rfind('/')));
  Files::WriteAll(path, picture.ToPng());
  return path;
}

Picture PictureApplication::TakePicture() {
  Step();
  return ReadScreen();
}

std::string PictureApplication::Compare(const std::string& name) {
  const Picture picture = TakePicture();
  const std::string path = SavePicture(picture, name);

  const std::string reference_path = GetSourceFolder() + "/src/testing/pictures/" + name + ".png";
  if (!Files::Exists(reference_path)) return "There is no reference for " + name;
  const Picture reference = Picture::FromPng(Files::ReadAll(reference_path));
  if (reference.Width != picture.Width || reference.Height != picture.Height) {
    return "The reference for " + name + " has another size";
  }
  const Picture difference = Subtract(picture, reference);
  const auto count = std::ranges::count_if(difference.Pixels, [](const Color32& pixel) {
    return std::max({pixel.R, pixel.G, pixel.B}) > kTolerance;
  });
  const double share = static_cast<double>(count) / static_cast<double>(difference.Pixels.size());
  if (share <= kPixelsAllowed) return "";
  SavePicture(difference, name + "-difference");
  return Format("{0}: {1:F2} % of the pixels differ, see {2}", name, share * 100, path);
}

std::string ComparePicture(const std::string& name, const std::function<void()>& build_scene) {
  PictureApplication application;
  build_scene();
  return application.Compare(name);
}

}  // namespace Pellix
