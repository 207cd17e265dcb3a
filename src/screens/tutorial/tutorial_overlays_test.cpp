/*
 * Checks that the highlight and pulse overlays keep up with an element that moves after they were
 * shown, using a popup's box as the target.
 */
#include "screens/tutorial/tutorial_overlays.h"

#include <gtest/gtest.h>

#include "screens/base/choice_popups.h"
#include "testing/test_screens.h"

namespace Vantor {
namespace {

TEST(TutorialOverlays, FollowTheElementsThatTheyPointAt) {
  TestScreens screens;
  const auto popup = YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", {});
  const auto frame = CreateScreen<TutorialHighlightScreen>();
  const auto rings = CreateScreen<ButtonPulseScreen>();
  Service::GetScreenManager().PreloadAndInstantiateScreen(frame);
  Service::GetScreenManager().PreloadAndInstantiateScreen(rings);
  screens.WaitToSee("Sure?");
  // The overlays subscribe on loading, so events sent earlier would be lost.
  screens.WaitFor([&] { return frame->IsInstantiated() && rings->IsInstantiated(); });

  IElement& target = popup->GetElements().GetGenericAlertElement();
  SendClientEvent(EventId::TutorialBracketShown, target);
  SendClientEvent(EventId::TutorialPulseShown, PulseEventInfo(&target, 1));
  // The box moves about 72 units, far more than the tolerance of 0.1, and only after the events,
  // so the first placement alone can't pass.
  const Vector3 place = target.GetWorldPosition() + Vector3{60, 40, 0};
  target.SetWorldPosition(place);
  screens.Step();
  EXPECT_LT(Length(frame->GetElements().GetButtonSpotlightImage().GetWorldPosition() - place),
            0.1F);
  EXPECT_LT(Length(rings->GetElements().GetPulseElement().GetWorldPosition() - place), 0.1F);
}

}  // namespace
}  // namespace Vantor
