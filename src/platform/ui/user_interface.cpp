/*
 * Hands each call of the application on to the toolkit's parts in a fixed order: pointer input
 * comes before the input field's, and canvases and scroll views are fitted before layout groups
 * are arranged, with scrolling and fades last.
 */
#include "platform/ui/user_interface.h"

#include "platform/ui/canvases.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/text/font.h"
#include "platform/ui/text/font_face.h"
#include "platform/ui/text/glyph_atlas.h"

namespace Pellix::inline Platform {

void UserInterface::SendEvents() {
  PointerInputModule::StepCurrent();
  InputField::StepCurrent();
}

void UserInterface::Arrange(float dt) {
  Canvases::FitAll();
  ScrollView::FitAll();
  LayoutGroup::ArrangeAll();
  ScrollView::StepAll(dt);
  Graphic::StepFades();
}

void UserInterface::Stop() {
  Canvases::Stop();
  GlyphAtlas::Stop();
  Font::Stop();
}

}  // namespace Pellix::inline Platform
