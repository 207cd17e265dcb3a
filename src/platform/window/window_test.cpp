#include "platform/window/window.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/scenes/scene_object.h"
#include "platform/ui/input_field.h"
#include "platform/window/offscreen_context.h"
#include "platform/window/sdl.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

TEST(Window, SendsKeysToInputMethodsOnlyWhileATextFieldIsActive) {
  // Keeps the driver loaded, which would leak if it were unloaded with the window.
  OffscreenContext();
  setenv("SDL_VIDEODRIVER", "offscreen", /*replace=*/1);
  TestApplication application({.ShownOn = Display::Window});
  const Ref<InputField> field = SceneObject::Create("field")->Add<InputField>();
  for (const bool is_writing : {false, true, false}) {
    is_writing ? field->Activate() : field->Deactivate();
    application.Step();
    EXPECT_EQ(Sdl::Get().IsTextInputActive() == SDL_TRUE, is_writing);
  }
}

}  // namespace
}  // namespace Pellix
