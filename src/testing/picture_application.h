#pragma once

#include <functional>
#include <string>

#include "platform/rendering/picture.h"
#include "testing/test_application.h"

namespace Pellix {

/// The last frame that was drawn, as a display would show it.
Picture ReadScreen();
/// Writes "pictures/NAME.png" in the build folder, and returns its path.
std::string SavePicture(const Picture& picture, const std::string& name);

/// An application that draws without a display, for tests that look at the picture.
class PictureApplication : public TestApplication {
 public:
  explicit PictureApplication(int width = 320, int height = 180);

  /// Draws a new frame and returns it as the player would see it.
  Picture TakePicture();

  /// Compares a new frame with the reference `src/testing/pictures/NAME.png`. Returns "" if they
  /// are alike, else a message. Saves the frame, and if too many pixels differ, the difference, in
  /// "pictures" of the build folder. To accept the new frame, copy it over the reference.
  std::string Compare(const std::string& name);
};

/// Builds a scene in a `PictureApplication` of its own, and returns what `Compare` finds.
std::string ComparePicture(const std::string& name, const std::function<void()>& build_scene);

}  // namespace Pellix
