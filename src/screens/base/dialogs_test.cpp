/*
 * Tests popups, alerts, script dialogs, title cards, the banner, the spinner and tooltips through
 * what a player sees and touches. Most tests open a screen, let simulated time pass, click or
 * press keys, and then check the answers and that no screen is left open. Timings are checked from
 * both sides: shortly before a limit the screen must still be there, shortly after it must be
 * gone. Some tests take screens out of the pools first, to force a late load.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "assets/asset_manager.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "game/game_service.h"
#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/rendering/screen.h"
#include "platform/ui/rect_transform.h"
#include "screens/base/alert_screen.h"
#include "screens/base/choice_popups.h"
#include "screens/base/cinematic_screens.h"
#include "screens/base/dialog_screens.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/base/info_popups.h"
#include "screens/base/popup_backer_screen.h"
#include "screens/base/screen_pool_manager.h"
#include "screens/base/spinner_manager.h"
#include "screens/base/tooltip_screen.h"
#include "screens/tutorial/narrative_screens.h"
#include "testing/test_screens.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

// Each test with this fixture also fails if it leaves an error or a warning behind. `screens_`
// must stay the first member, since members are initialized in order and the two references are
// fetched from services after it has been constructed.
class Dialogs : public testing::Test {
 protected:
  void TearDown() override {
    EXPECT_EQ(screens_.GetErrors(), std::vector<std::string>());
    EXPECT_EQ(screens_.GetWarnings(), std::vector<std::string>());
  }
  bool IsAllClosed() const { return manager_.GetOpenedScreens().empty(); }

  TestScreens screens_;
  ScreenManager& manager_ = Service::GetScreenManager();
  ScreenPoolManager& pools_ = *GameService::Get().ScreenPoolManager;
};

// Five questions give five letters: "y" for the yes button, then "n" for the no button, the close
// button, the scrim and the back button.
TEST_F(Dialogs, LeavingAQuestionAnswersNo) {
  std::string answers;
  const auto note = [&](bool is_yes) { answers += is_yes ? 'y' : 'n'; };
  for (const char* way : {"Yes", "No", "CloseButton", "ScrimButton"}) {
    YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", note);
    screens_.Click(way);
  }
  YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", note);
  screens_.WaitToSee("Sure?");
  screens_.PressBackButton();
  EXPECT_EQ(answers, "ynnnn");
  EXPECT_TRUE(IsAllClosed());
}

// The alert is shown first but lies in front of the question, so the first press must close the
// alert and only the second one the question.
TEST_F(Dialogs, TheBackButtonClosesTheFrontmostVisiblePopup) {
  AlertScreen::ShowModal("Title", "Alarm");
  YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", [](bool) {});
  screens_.WaitToSee("Sure?");
  screens_.PressBackButton();
  EXPECT_TRUE(screens_.Sees("Sure?")) << "though it has come later";
  EXPECT_FALSE(screens_.Sees("Alarm"));
  screens_.PressBackButton();
  EXPECT_TRUE(IsAllClosed());
}

TEST_F(Dialogs, ACustomChoiceClosesOnlyWhenAnswered) {
  bool is_first = false;
  YesNoPopupScreen::ShowCustomChoice("Title", "", "This", "That", [&](bool is) { is_first = is; });
  // Must have no effect. If it closed the popup, the click on "This" below would find no button.
  screens_.Click("ScrimButton");
  EXPECT_FALSE(screens_.Sees("CloseButton"));
  screens_.Click("btn_yes/This");
  EXPECT_TRUE(is_first);
}

TEST_F(Dialogs, EscapeAnswersNoAndReturnGivesTheHarmlessAnswer) {
  using enum YesNoPopupScreen::Harmless;
  std::string answers;
  const auto note = [&](bool is_yes) { answers += is_yes ? 'y' : 'n'; };
  for (const auto ask : {YesNoPopupScreen::ShowYesNoPopup, YesNoPopupScreen::ShowYesNoAlert}) {
    for (const auto harmless : {Yes, No}) {
      for (const int key : {KeyCode::RETURN, KeyCode::ESCAPE}) {
        ask("Title", "Sure?", note, harmless);
        screens_.WaitToSee("Sure?");
        // Keys are ignored on a popup that has just appeared, as the next test checks, so the
        // question needs this time before the key press.
        screens_.Pass(0.5);
        screens_.Press(key);
      }
    }
  }
  // Each kind of question gives "ynnn": with a harmless yes, Return gives "y" and Escape "n"; with
  // a harmless no, both give "n".
  EXPECT_EQ(answers, "ynnnynnn");
  EXPECT_TRUE(IsAllClosed());
}

TEST_F(Dialogs, KeysAndTapsBesideItDoNotAnswerAQuestionThatHasJustAppeared) {
  std::string answers;
  for (const int key : {KeyCode::RETURN, KeyCode::ESCAPE}) {
    YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?",
                                     [&](bool is_yes) { answers += is_yes ? 'y' : 'n'; });
    screens_.WaitToSee("Sure?");
    screens_.Pass(0.2);
    screens_.Press(key);
    // A tap near the corner of the screen, beside the popup, which would otherwise close it with a
    // no. The finger goes down and up in separate steps.
    InputEvents::PressFinger(0, {5, 5});
    screens_.Step();
    InputEvents::LiftFinger(0, {5, 5});
    screens_.Step();
    EXPECT_TRUE(screens_.Sees("Sure?"));
    // With the 0.2 seconds above, at least half a second has now passed, and the same key must
    // work.
    screens_.Pass(0.3);
    screens_.Press(key);
  }
  // One letter for each key. An early press that got through would have closed its question before
  // the check for "Sure?".
  EXPECT_EQ(answers, "yn");
}

TEST_F(Dialogs, APopupClosedWhileItsFrameLoadsLeavesNoScrim) {
  // Keeps a frame out of the pool, so the popup has to wait for another one to load.
  pools_.PopupBackerScreenPool.GetFromPool();
  const Ref<InfoTextPopupScreen> popup = CreateScreen<InfoTextPopupScreen>();
  popup->Setup("Title", "Words");
  // Loads the popup itself in advance, so that only its frame is missing when it opens.
  manager_.PreloadAndInstantiateScreen(popup);
  screens_.WaitFor([&] { return popup->IsInstantiated(); });

  popup->Open(ScreenMode::Popup);
  EXPECT_FALSE(screens_.Sees("Words")) << "not before its frame";
  popup->ClosePopup();
  // Gives the late frame time to arrive. It must not appear for a popup that has closed meanwhile.
  screens_.Pass(1);
  EXPECT_TRUE(IsAllClosed());
  EXPECT_FALSE(screens_.Sees("Words") || screens_.Sees("ui_template_popup"));

  // A popup frame that loads late gets the callbacks set before.
  pools_.PopupBackerScreenPool.GetFromPool();
  int backs = 0;
  popup->UpdateBackButton([&] { backs++; });
  popup->Open(ScreenMode::Popup);
  screens_.Click("BackButton");
  screens_.PressBackButton();
  // One call from the button in the frame and one from the device's back button. The callback
  // takes the place of closing, so the popup is still open.
  EXPECT_EQ(backs, 2);
  EXPECT_TRUE(screens_.Sees("Words"));
  popup->DestroyAndUnload();
  EXPECT_TRUE(IsAllClosed());
}

TEST_F(Dialogs, APopupScalesUpWithItsFrameAtEachOpening) {
  const OwnedScreen<AlertSingleButtonPopupScreen> popup =
      CreateScreen<AlertSingleButtonPopupScreen>("Title", "Words", "Fine", false);
  // The first opening loads the popup. The second reuses it, as it isn't destroyed on closing, and
  // must start the animation again.
  for (int opening = 0; opening < 2; opening++) {
    SCOPED_TRACE(opening);
    popup->Open(ScreenMode::Popup);
    screens_.WaitFor([&] { return popup->IsInstantiated(); });
    screens_.Step();
    screens_.Step();
    const Ref<SceneObject> frame = manager_.GetScreen<PopupBackerScreen>()->GetRoot();
    const float scale = frame->FindBelow("PopupElement")->GetLocalScale().X;
    // After two steps the scaling must still be under way. A scale of 1 would mean that the popup
    // had appeared at full size, or kept the scale of the last opening.
    EXPECT_LT(scale, 1);
    EXPECT_NEAR(popup->GetRoot()->FindBelow("sheet")->GetLocalScale().X, scale, 0.001);
    screens_.Click("Fine");
    EXPECT_TRUE(IsAllClosed());
  }
}

TEST_F(Dialogs, AnAlertFitsIntoAWindowOfAnySize) {
  const UICamera& camera = GameService::Get().CameraManager->MainUICamera;
  const Ref<SceneObject> canvas = camera.GetCanvasTransform();
  for (const auto& [width, height] : {std::pair(2560, 1080), {1600, 300}, {400, 900}}) {
    SCOPED_TRACE(width);
    AlertScreen::ShowModal("Title", "Words");
    // The window changes after the alert has been requested, so the canvas has to follow the new
    // size.
    Screen::RequestResolution(width, height);
    screens_.Click("OK");
    EXPECT_TRUE(IsAllClosed());
    const Rect& rect = canvas->Get<RectTransform>()->GetRect();
    // Small windows must scale the canvas down instead of leaving it too few units for the alert.
    // In the window 300 pixels high, at least 647.9 units need a scale of about 0.46 or less.
    EXPECT_GE(rect.Width, 1333.9);
    EXPECT_GE(rect.Height, 647.9);
    EXPECT_NEAR(rect.Height * canvas->GetLocalScale().Y, height, 0.1) << "pixels of elements";
  }
}

// The callback is set once for three openings. Cancelling keeps it, the first confirmation uses it
// up, and the second one only closes the popup, so the count is 1.
TEST_F(Dialogs, AConfirmationCallsBackOnce) {
  const OwnedScreen<ConfirmationPopupScreen> popup = CreateScreen<ConfirmationPopupScreen>();
  int confirmations = 0;
  popup->SetCallback([&] { confirmations++; });
  for (const char* button : {"SecondaryButton", "PrimaryButton", "PrimaryButton"}) {
    popup->Open(ScreenMode::Popup);
    screens_.Click(button);
    EXPECT_TRUE(IsAllClosed());
  }
  EXPECT_EQ(confirmations, 1);
}

TEST_F(Dialogs, AnAlertCountsDownAndClosesItself) {
  const Ref<AlertScreen> alert = AlertScreen::ShowModalWithNoButton("Wait", "A little");
  alert->SetCountdownTimer(5);
  screens_.WaitToSee("TimerLabel");
  EXPECT_FALSE(screens_.Sees("PrimaryButton"));
  // Stays more than a second below the countdown of 5, since loading has taken some time too. The
  // next 1.2 seconds lead past it.
  screens_.Pass(3.9);
  EXPECT_TRUE(alert);
  screens_.Pass(1.2);
  // The reference turns false when the screen is destroyed, so this checks more than closing.
  EXPECT_FALSE(alert);
}

TEST_F(Dialogs, AFatalAlertCanBeClickedWhileInputIsDisabled) {
  InputManager& input = Service::GetUserInput();
  input.IncDisable();
  // An alert destroyed right after its creation must not upset the count of disables. An imbalance
  // would show in the checks of `IsEnabled` below.
  AlertScreen::ShowFatalModal(FatalErrorEnum::StartupTask)->DestroyAndUnload();
  int presses = 0;
  const Ref<AlertScreen> alert =
      AlertScreen::ShowFatalModal(FatalErrorEnum::StartupTask, "Update", [&] { presses++; });
  screens_.Click("Update");
  screens_.PressBackButton();
  // The button works once: after the click it can't be touched, and the back button doesn't press
  // it either.
  EXPECT_EQ(presses, 1);
  EXPECT_FALSE(screens_.CanTouch("Update"));
  EXPECT_TRUE(input.IsEnabled());
  alert->DestroyAndUnload();
  // The alert enabled input only for its own lifetime, so the `IncDisable` from the start applies
  // again.
  EXPECT_FALSE(input.IsEnabled());
}

// Doesn't use the fixture, whose teardown accepts no warnings, because the fatal alert is expected
// to leave one.
TEST(MissingAlerts, AnAlertThatCannotLoadCallsBackOrIsShownByTheDevice) {
  TestScreens screens;
  // Makes the alert's template impossible to load.
  Service::GetAssets().AddToManifest("ui_dialog_small", "lost", WebAssetType::BundledObject,
                                     WebAssetLocation::StreamingAssets);
  bool is_answered = false;
  AlertScreen::ShowModal("Title", "Text", "OK", [&] { is_answered = true; });
  // The callback must come although nobody could press the button; otherwise a caller that waits
  // for the answer would be stuck.
  screens.WaitFor([&] { return is_answered; });

  Service::GetUserInput().IncDisable();
  AlertScreen::ShowFatalModal(FatalErrorEnum::PatchFileLoad, "Again");
  screens.WaitFor([&] { return !screens.GetWarnings().empty(); });
  // The button's text in brackets shows that the warning stands for this alert.
  EXPECT_NE(screens.GetWarnings().back().find("[Again]"), std::string::npos);
  screens.Pass(0.5);
  EXPECT_TRUE(Service::GetScreenManager().GetOpenedScreens().empty()) << "no veil stays";
  EXPECT_FALSE(Service::GetUserInput().IsEnabled()) << "only a visible alert takes input";
}

TEST_F(Dialogs, ASpeechBoxFromAnEmptyPoolHasTheSizeOfItsTemplate) {
  Ref<GameDialogScreen> pooled;
  // Empties the pool, so that the next box has to be created and loaded. The last one taken out
  // serves as the model for the size.
  while (pools_.GameDialogScreenPool.GetSize() > 0) {
    pooled = pools_.GameDialogScreenPool.GetFromPool();
  }
  const Ref<GameDialogScreen> dialog = pools_.GameDialogScreenPool.GetFromPool();
  dialog->Open();
  dialog->SetParams(true, "name_charRook", StringId::CANCEL, "charRook");
  screens_.WaitToSee("Cancel");
  screens_.WaitToSee("ThumbImage");
  IElement& box = dialog->GetElements().GetFueDialogElement();
  const Vector2 size = pooled->GetElements().GetFueDialogElement().GetSize();
  EXPECT_EQ(box.GetSize(), size);

  dialog->SetParams(false, "", StringId::OK, "", {.Position = {0.2F, 0}, .Size = {0.4F, 0.2F}});
  // Both results fit a unit of 750 pixels: 0.2 * 750 = 150 for the position and 0.4 * 750 = 300
  // for the width.
  EXPECT_NEAR(box.GetScreenPosition().X, 150, 0.01);
  EXPECT_NEAR(box.GetPixelWidth(), 300, 0.01);
  // Without a place the box must return to the template's size and not keep the one set before.
  dialog->SetParams(false, "", StringId::OK, "");
  EXPECT_EQ(box.GetSize(), size);
}

TEST_F(Dialogs, TypedSpeechNeverShowsHalfATag) {
  const OwnedScreen<NarrativeTextScreen> speech = CreateScreen<NarrativeTextScreen>();
  speech->SetNarrativeParams("charRook", "fue_fire", {}, {0.5F, 0.2F},
                             {.GlyphsPerSecond = 25, .MaxSpeechSeconds = 60});
  speech->Open(ScreenMode::Main);
  screens_.WaitFor([&] { return speech->IsInstantiated(); });
  const ILabel& body = speech->GetElements().GetBodyLabel();
  const std::string whole = Service::GetLang().Get("fue_fire");
  // The test would prove nothing with a text that has no tags.
  ASSERT_NE(whole.find("</color>"), std::string::npos);
  // The limit on steps ends the loop if the typing stalls; the comparison after it then fails.
  for (int steps = 0; body.GetText() != whole && steps < 1000; steps++) {
    // A tag cut in the middle, such as "</col", would have a "<" without its ">".
    EXPECT_EQ(std::ranges::count(body.GetText(), '<'), std::ranges::count(body.GetText(), '>'));
    screens_.Step();
  }
  EXPECT_EQ(body.GetText(), whole);
}

TEST_F(Dialogs, AMessagesLayoutDependsOnItsTitleAndButtonAndGraphic) {
  struct Case {
    const char* Title;
    const char* Button;
    const char* Graphic;
    const char* Shown;
  };
  const Ref<GenericDialogScreen> dialog = pools_.GenericDialogScreenPool.GetFromPool();
  dialog->Open();
  int confirmations = 0;
  // One case for each layout except the small one. The cases show, in order, a message without a
  // button, one with a graphic, one with only a title, and one with neither.
  for (const Case& c :
       {Case{"NO", "", "charRook", "DialogMsgGraphicMsgGraphicBodyLabel"},
        Case{"NO", "OK", "charRook", "GraphicBodyLabel"}, Case{"NO", "OK", "", "TextTitleLabel"},
        Case{"", "OK", "", "TextNoTitleConfirmButton"}}) {
    dialog->SetParams([&] { confirmations++; }, c.Title, "YES", c.Button, c.Graphic);
    screens_.WaitToSee(c.Shown);
  }
  // Each `SetParams` above replaced a callback that had not been used, so only the last one is
  // left. The first click uses it up and the second finds none, which gives 1.
  screens_.Click("OK");
  screens_.Click("OK");
  EXPECT_EQ(confirmations, 1);
  // New parameters bring a new callback, which the back button then uses like the button.
  dialog->SetParams([&] { confirmations++; }, "", "YES", "OK", "");
  screens_.PressBackButton();
  EXPECT_EQ(confirmations, 2);
}

TEST_F(Dialogs, ASpeechBubbleKeepsAPositionSetBeforeItsText) {
  const Ref<GenericInfoScreen> bubble = pools_.GenericInfoScreenPool.GetFromPool();
  bubble->Open();
  // Comes before the bubble has a text, so the position has to be kept until the setup.
  bubble->SetScreenPosition({0.2F, 0.7F});
  bubble->SetParams(StringId::CANCEL, "");
  screens_.WaitToSee("Cancel");
  screens_.Pass(1);
  const Vector3 position = bubble->GetElements().GetFueDialogImage().GetScreenPosition();
  // On a screen 750 pixels high, 0.2 * 750 and (0.7 - 0.5) * 750 are both 150.
  EXPECT_NEAR(position.X, 150, 0.01);
  EXPECT_NEAR(position.Y, 150, 0.01);
}

TEST_F(Dialogs, ATitleCardReturnsToItsPoolOnce) {
  GameService::Get().CameraManager->CinematicUICamera.SetEnabled(true);
  const Ref<CinematicTitleScreen> card = pools_.CinematicTitleScreenPool.GetFromPool();
  card->Open(ScreenMode::Cinematic);
  card->SetParams(StringId::CANCEL);
  screens_.WaitToSee("Cancel");
  // The calls come at about 0, 0.7, 1.4 and 2.1 seconds. The second falls into the running fade of
  // one second, the last two come after the card has closed, so both conditions in `Hide` are
  // tested.
  for (int i = 0; i < 4; i++) {
    card->Hide();
    screens_.Pass(0.7);
  }
  EXPECT_TRUE(IsAllClosed());
  // A size of 2 would mean that the same card had been returned twice.
  EXPECT_EQ(pools_.CinematicTitleScreenPool.GetSize(), 1);
}

TEST_F(Dialogs, ANewMessageRestartsTheBannersTimer) {
  FlyoverTextScreen::ShowMessage("Zero");
  FlyoverTextScreen::ShowMessage("One");
  screens_.WaitToSee("One");
  screens_.Pass(1);
  FlyoverTextScreen::ShowMessage("Two");
  screens_.Pass(1.5);
  EXPECT_TRUE(screens_.Sees("Two"));
  // Now 3.8 seconds after "Two" but 4.8 after "One". A timer that still ran from "One" would have
  // closed the banner, as it is gone 4.2 seconds after its last message.
  screens_.Pass(2.3);
  EXPECT_FALSE(IsAllClosed());
  screens_.Pass(0.4);
  EXPECT_TRUE(IsAllClosed());
}

TEST_F(Dialogs, ALongMessageStaysOnTheBannerUntilItCanBeRead) {
  const std::string message =
      "Crew names have 3 to 20 characters and no spaces. This one is taken.";
  FlyoverTextScreen::ShowMessage(message);
  screens_.WaitToSee(message);
  // A short message would be gone by now; see the previous test.
  screens_.Pass(4.5);
  EXPECT_FALSE(IsAllClosed());
  screens_.Pass(2);
  EXPECT_TRUE(IsAllClosed());
}

TEST_F(Dialogs, TheSpinnerStaysUntilItsLastUserHidesIt) {
  YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", {});
  screens_.WaitToSee("Sure?");
  UIUtils::DisableUiInput();
  SendClientEvent(EventId::WipeOutStarted);
  SendClientEvent(EventId::WipeOutStarted);
  // One end must match both starts. If the repeated start counted as another user, the spinner
  // would stay after the last `EnableUiInput`, and "Yes" could not be touched.
  SendClientEvent(EventId::WipeInStarted);
  screens_.Pass(2);
  EXPECT_TRUE(screens_.Sees("ui_spinner"));
  EXPECT_FALSE(screens_.CanTouch("Yes"));

  UIUtils::EnableUiInput();
  screens_.Pass(0.5);
  // Comes while the spinner is still on its way out, and must bring it back.
  UIUtils::DisableUiInput();
  screens_.Pass(1);
  EXPECT_TRUE(screens_.Sees("ui_spinner"));
  UIUtils::EnableUiInput();
  screens_.Pass(0.5);
  // Touches must get through before the overlay has gone, which is checked 0.6 seconds later.
  EXPECT_TRUE(screens_.CanTouch("Yes"));
  screens_.Pass(0.6);
  EXPECT_FALSE(manager_.GetScreenInFront(ScreenMode::Overlay));

  // The spinner isn't shown for quick replies.
  UIUtils::DisableUiInput();
  // Covers half a second in steps of 0.05. Input is enabled again after two steps, at 0.1 seconds,
  // and the spinner must not appear then or later.
  for (int i = 0; i < 10; i++) {
    if (i == 2) UIUtils::EnableUiInput();
    screens_.Pass(0.05);
    EXPECT_FALSE(screens_.Sees("ui_spinner"));
  }
}

TEST_F(Dialogs, ASpinnerMovedDuringATransitionIsNotReset) {
  YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", {});
  screens_.WaitToSee("Sure?");
  SpinnerManager& spinner = *GameService::Get().SpinnerManager;
  SendClientEvent(EventId::WipeOutStarted);
  spinner.ShowSpinner();
  // Changes the spinner while the transition also uses it. The end of the transition must not
  // restore the scrim, which would block "Yes".
  spinner.UpdateSpinner({}, /*show_scrim=*/false);
  SendClientEvent(EventId::WipeInStarted);
  screens_.Pass(2);
  EXPECT_TRUE(screens_.Sees("ui_spinner"));
  EXPECT_TRUE(screens_.CanTouch("Yes")) << "the scrim has come back";
  // Matches `ShowSpinner` above, so that the test leaves no user behind.
  spinner.HideSpinner();
}

TEST_F(Dialogs, ATooltipTimesOutOrClosesAtATouchWithoutBlockingTheTouch) {
  bool is_loaded = false;
  const AtlasHold icons = GameService::Get().AtlasManager->LoadAtlas(AtlasName::STATUS_UNCOMPRESSED,
                                                                     [&] { is_loaded = true; });
  screens_.WaitFor([&] { return is_loaded; });
  const OwnedScreen<TooltipScreen> tooltip = CreateScreen<TooltipScreen>();
  const Vector3 middle =
      GameService::Get().CameraManager->MainUICamera.GetCanvasTransform()->GetPosition();
  tooltip->ShowTooltip("charRook", 2, middle);
  screens_.WaitToSee("RoleImage");
  screens_.Pass(2.1);
  EXPECT_FALSE(tooltip->IsOpen());

  YesNoPopupScreen::ShowYesNoPopup("Title", "Sure?", {});
  screens_.WaitToSee("Sure?");
  tooltip->ShowTooltip("charRook", 0, middle);
  // One click has to do two things. If the tooltip swallowed it, the question would stay open; if
  // the tooltip ignored it, the tooltip would.
  screens_.Click("Yes");
  EXPECT_TRUE(IsAllClosed());
}

}  // namespace
}  // namespace Vantor
