#include "platform/ui/user_interface.h"

#include "platform/ui/canvases.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text/font.h"
#include "platform/ui/text/font_face.h"
#include "platform/ui/text/glyph_atlas.h"

namespace Pellix::inline Platform {

void UserInterface::SendEvents() {}

void UserInterface::Arrange() {
  Canvases::FitAll();
  Graphic::StepFades();
}

void UserInterface::Stop() {
  Canvases::Stop();
  GlyphAtlas::Stop();
  Font::Stop();
}

}  // namespace Pellix::inline Platform
