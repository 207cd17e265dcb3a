/*
 * Runs screens on a test stage and checks the order of their hooks, who destroys what, how effects
 * react to popups, and what remains after a failure. `Diary` logs a word per hook; the fixture
 * opens it, steps the frames and compares the log, which `Read` empties. Other small screens throw
 * at chosen points, so that the tests can count errors and see whether the popup below takes over.
 * Many tests wait before they check, since loading isn't finished when `Open` returns.
 */
#include "screens/base/game_screen.h"

#include <gtest/gtest.h>

#include <optional>

#include "assets/content_loading_utils.h"
#include "platform/input/key_code.h"
#include "platform/ui/canvas.h"
#include "screens/base/choice_popups.h"
#include "screens/base/cinematic_screens.h"
#include "screens/base/info_popups.h"
#include "testing/allocation_counter.h"
#include "testing/test_screens.h"
#include "ui/bindings/all_bindings.h"
#include "ui/bindings/binding.h"
#include "ui/bindings/transition_elements.h"

// Both bindings list a root and nothing else. One names a template that can't be loaded, the other
// a template that it doesn't fit.
#define ELEMENTS(USED, SPARE) USED(IElement, RootElement)
VANTOR_BINDING(LostElements, "ui_lost", ELEMENTS)
VANTOR_BINDING(MisfitElements, "ui_transition", ELEMENTS)
#undef ELEMENTS

namespace Vantor {

VANTOR_DEFINE_BINDING(LostElements)
VANTOR_DEFINE_BINDING(MisfitElements)

namespace {

class Diary final : public GameScreen<TransitionElements> {
 public:
  // The log belongs to the fixture, so words written while the screen is destroyed still arrive.
  explicit Diary(std::string* lines) : lines_(*lines) {}

  TemplateLoader<BtnTemplatePrimaryElements> Buttons{*this};
  // A child loads along with its parent, as the first test checks, but its opening is left to the
  // tests.
  Ref<InfoTextPopupScreen> Child = AddChildScreen(CreateScreen<InfoTextPopupScreen>());
  bool OpensChild = false;

 private:
  void OnScreenOpened() override { lines_ += "opened "; }
  void OnGameScreenLoaded() override { lines_ += "loaded "; }
  void OnVisibilityChanged() override { lines_ += IsVisible() ? "shown " : "hidden "; }
  void OnVisibleAndLayoutReady() override {
    lines_ += "laid-out ";
    if (OpensChild) Child->Open(ScreenMode::Popup);
  }
  void OnScreenClosed() override { lines_ += "closed "; }
  void OnGameScreenUnloaded() override { lines_ += "unloaded "; }
  void DisableVfx() override { lines_ += "dull "; }
  void EnableVfx() override { lines_ += "sparkling "; }

  std::string& lines_;
};

class GameScreens : public testing::Test {
 protected:
  // Returns as soon as the screen is loaded; tests that need the layout too add a `Step`.
  Ref<Diary> OpenDiary() {
    const Ref<Diary> screen = CreateScreen<Diary>(&lines_);
    screen->Open();
    screens_.WaitFor([&] { return screen->IsInstantiated(); });
    return screen;
  }
  std::string Read() { return std::exchange(lines_, ""); }

  // Declared before `screens_` and so destroyed after it, since screens may log until the end.
  std::string lines_;
  TestScreens screens_;
  ScreenManager& manager_ = Service::GetScreenManager();
};

TEST_F(GameScreens, CallTheirHooksInOrderAndDestroyTheirOwnItems) {
  const Ref<Diary> screen = OpenDiary();
  EXPECT_TRUE(screen->Child->IsInstantiated());
  screens_.Step();
  EXPECT_EQ(Read(), "opened loaded shown laid-out ");
  screen->Close(/*destroy=*/false);
  EXPECT_FALSE(screens_.Sees("ui_transition"));
  screen->Open();
  // Opening an open screen again must not repeat its hooks: the log has each word once.
  screen->Open();
  EXPECT_EQ(Read(), "closed hidden laid-out shown opened ");

  IElement& root = screen->GetElements().GetRootImage();
  const Ref<GeneratedElements> own = &screen->AddTemplateItem(screen->Buttons, root, "own");
  const auto lent = screen->Buttons.InstantiateTemplateItem();
  screen->AddTemplateItem(*lent, root);
  EXPECT_TRUE(
      screen->GetMappedElements()->GetSubScreen("own")->GetScriptableElement("PrimaryButton"));
  const Ref<IScreen> child = screen->Child;
  screen->Close(/*destroy=*/true);
  // Destroying a visible screen logs no `hidden`.
  EXPECT_EQ(Read(), "closed unloaded ");
  EXPECT_FALSE(screen || own || child);
  // Objects go at the end of the frame. After that, the lent item must still be there, since the
  // test owns it, unlike `own`.
  screens_.Step();
  EXPECT_TRUE(lent->GetRoot());
  EXPECT_TRUE(screens_.GetErrors().empty());
}

/// Loads, but throws in most other hooks.
class Clumsy final : public PopupScreen<DialogInfoElements> {
  void OnScreenOpened() override { throw InvalidOperationException("opened"); }
  void OnVisibilityChanged() override { throw InvalidOperationException("shown or hidden"); }
  void OnVisibleAndLayoutReady() override { throw InvalidOperationException("laid out"); }
  void OnScreenClosed() override { throw InvalidOperationException("closed"); }
  void OnGameScreenUnloaded() override { throw InvalidOperationException("unloaded"); }
};

TEST_F(GameScreens, AHookThatThrowsIsLoggedAndTheOtherHooksStillRun) {
  // This popup waits below, to show that the failing one gives the screen back to it.
  YesNoPopupScreen::ShowYesNoPopup("Below", "", {});
  screens_.WaitToSee("Below");
  const Ref<Clumsy> popup = CreateScreen<Clumsy>();
  popup->OnModalResult = [](bool) { throw InvalidOperationException("answered"); };
  popup->Open(ScreenMode::Popup);
  bool is_ready = false;
  popup->NotifyWhenReady([&] { is_ready = true; });
  screens_.WaitFor([&] { return is_ready; });
  screens_.Step();
  // One error each for opened, shown and laid out.
  EXPECT_EQ(screens_.GetErrors().size(), 3U);
  screens_.PressBackButton();
  // Three more: closed, hidden and the answer. The popup still exists, so `unloaded` follows as
  // the seventh when all are destroyed.
  EXPECT_EQ(screens_.GetErrors().size(), 6U);
  screens_.Pass(0.5);
  EXPECT_TRUE(screens_.CanTouch("Yes"));

  manager_.DestroyAll();
  EXPECT_FALSE(popup);
  EXPECT_EQ(manager_.GetScreenCount(), 0);
  EXPECT_EQ(screens_.GetErrors().size(), 7U);
}

TEST_F(GameScreens, APopupThatRefusesToCloseKeepsEffectsBelowHidden) {
  const Ref<Diary> screen = OpenDiary();
  screen->Child->Open(ScreenMode::Popup);
  // The popup stays open, so `sparkling` must not follow `dull`. The log isn't read before, hence
  // `ends_with`.
  screen->Child->ShouldPreventClose = true;
  screen->Child->ClosePopup();
  EXPECT_TRUE(Read().ends_with("dull "));
}

TEST_F(GameScreens, AScreenDestroyedWhileItLoadsNeverAppears) {
  const int before = manager_.GetScreenCount();
  const Ref<Diary> screen = CreateScreen<Diary>(&lines_);
  screen->Open();
  screen->Close(/*destroy=*/true);
  EXPECT_FALSE(screen);
  screens_.Pass(1);
  // Neither `loaded` nor `unloaded`: without the first hook, the second is left out.
  EXPECT_EQ(Read(), "opened closed ");
  EXPECT_EQ(manager_.GetScreenCount(), before);
}

TEST_F(GameScreens, CanBeBroughtToTheFrontWhileAnotherScreenLoads) {
  const Ref<Diary> back = OpenDiary();
  const Ref<Diary> front = OpenDiary();
  // Still loading, so it has no part in the sort orders 1 and 2 below.
  CreateScreen<Diary>(&lines_)->Open();
  manager_.BringToFront(back);
  EXPECT_EQ(front->GetRoot()->Get<Canvas>()->GetSortingOrder(), 1);
  EXPECT_EQ(back->GetRoot()->Get<Canvas>()->GetSortingOrder(), 2);
  EXPECT_EQ(manager_.GetScreen<Diary>(), front);
}

TEST_F(GameScreens, StayBelowAPopupThatTheyOpenWhenReopened) {
  const Ref<Diary> screen = OpenDiary();
  screens_.Step();
  screen->Close(/*destroy=*/false);
  // The child opens from within the parent's own `Open`, and must end up in front all the same.
  screen->OpensChild = true;
  screen->Open();
  EXPECT_GT(screen->Child->GetRoot()->GetSiblingIndex(), screen->GetRoot()->GetSiblingIndex());
}

TEST_F(GameScreens, HideTheirEffectsUnderAPopupUntilThePopupIsDestroyed) {
  const Ref<Diary> screen = OpenDiary();
  screens_.Step();
  Read();
  screen->Child->Open(ScreenMode::Popup);
  EXPECT_EQ(Read(), "dull ");
  screen->Child->DestroyAndUnload();
  EXPECT_EQ(Read(), "sparkling ");
}

TEST_F(GameScreens, KeepTheirEffectsHiddenUnderAPopupThatReappears) {
  const Ref<Diary> screen = OpenDiary();
  YesNoPopupScreen::ShowYesNoPopup("Below", "", {});
  screens_.WaitToSee("Below");
  screen->Child->Open(ScreenMode::Popup);
  // `Below` takes over the cover, so the effects stay off until it is answered too.
  screen->Child->ClosePopup();
  EXPECT_TRUE(Read().ends_with("dull "));
  screens_.Click("Yes");
  EXPECT_EQ(Read(), "sparkling ");
}

TEST_F(GameScreens, KeepTheirEffectsHiddenUnderAPopupThatFollowsAnotherPopup) {
  const Ref<Diary> screen = OpenDiary();
  screen->Child->Open(ScreenMode::Popup);
  // The next popup is opened while the first is closing, and has to load before it shows.
  screen->Child->OnModalResult = [](bool) { YesNoPopupScreen::ShowYesNoPopup("Next", "", {}); };
  screen->Child->ClosePopup();
  screens_.WaitToSee("Next");
  EXPECT_TRUE(Read().ends_with("dull "));
}

class Sparkler final : public PopupScreen<DialogInfoElements> {
 public:
  bool IsDull = false;

 private:
  void DisableVfx() override { IsDull = true; }
  void EnableVfx() override { IsDull = false; }
};

TEST_F(GameScreens, APopupShowsItsOwnEffectsAfterAnotherPopupHasClosed) {
  const Ref<Sparkler> popup = CreateScreen<Sparkler>();
  popup->Open(ScreenMode::Popup);
  screens_.WaitToSee("ui_dialog_info");
  EXPECT_FALSE(popup->IsDull);
  // A closed popup may be destroyed or kept for later; neither way may leave the one below dull.
  for (const bool is_destroyed : {true, false}) {
    const Ref<Sparkler> other = CreateScreen<Sparkler>();
    other->ShouldDestroyOnClose = is_destroyed;
    other->Open(ScreenMode::Popup);
    screens_.WaitFor([&] { return other->IsInstantiated(); });
    other->ClosePopup();
    EXPECT_FALSE(popup->IsDull);
  }
}

TEST_F(GameScreens, AClosingAnimationPlaysToItsEndUnlessTheScreenReopens) {
  const Ref<SkipScreen> skip = CreateScreen<SkipScreen>([] {});
  skip->Open();
  screens_.WaitToSee("ui_confirm");
  skip->Close(/*destroy=*/false);
  // Longer than the closing animation of one second, so the screen is hidden by now and reopens
  // from there.
  screens_.Pass(1.2);
  skip->Open();
  screens_.Pass(2);
  EXPECT_TRUE(screens_.CanTouch("ui_confirm/PrimaryButton"));

  skip->Close(/*destroy=*/true);
  // Reopening cancels the destruction that is pending; hiding the screen afterwards mustn't revive
  // it.
  skip->Open();
  skip->SetVisible(false);
  screens_.Pass(3);
  ASSERT_TRUE(skip) << "it was closed for good, but has reopened";

  skip->SetVisible(true);
  screens_.Pass(2);
  skip->Close(/*destroy=*/true);
  // 0.9 seconds is just before the end of the animation, 1.1 just after.
  screens_.Pass(0.9);
  EXPECT_TRUE(skip);
  screens_.Pass(0.2);
  EXPECT_FALSE(skip);
}

TEST_F(GameScreens, TheSkipButtonDoesNothingWhileItFadesOut) {
  bool is_skipped = false;
  const Ref<SkipScreen> skip = CreateScreen<SkipScreen>([&] { is_skipped = true; });
  skip->Open();
  screens_.WaitToSee("ui_confirm");
  screens_.Pass(2);
  // The screen still exists while it fades, so the key could reach its button.
  skip->Close(/*destroy=*/true);
  screens_.Press(KeyCode::ESCAPE);
  EXPECT_FALSE(is_skipped);
}

/// There is not enough memory for these.
struct HugeElements final : GeneratedElements {
  // The asset itself exists, so loading gets as far as creating the elements, which throws.
  static constexpr std::string_view ASSET_NAME = TransitionElements::ASSET_NAME;
  static const TemplateDescription DESCRIPTION;
};
const TemplateDescription HugeElements::DESCRIPTION = {
    ASSET_NAME, "HugeElements", {}, []() -> std::unique_ptr<GeneratedElements> {
      throw std::bad_alloc();
    }};

template <class Elements>
class Broken final : public PopupScreen<Elements> {
  // Set-up never completes, so the unload hook must not run; it fails the test if it does.
  void OnGameScreenLoaded() override { throw InvalidOperationException("A strange table"); }
  void OnGameScreenUnloaded() override { ADD_FAILURE() << "It has never been complete"; }
};

TEST_F(GameScreens, APopupThatCannotBeLoadedOrSetUpGivesWayToThePopupBelow) {
  YesNoPopupScreen::ShowYesNoPopup("Below", "", {});
  screens_.WaitToSee("Below");
  // Four ways to fail, in this order: no such template, a template that doesn't fit, no memory,
  // and an exception in set-up.
  for (const Ref<PopupScreenBase> popup : std::initializer_list<Ref<PopupScreenBase>>{
           CreateScreen<Broken<LostElements>>(), CreateScreen<Broken<MisfitElements>>(),
           CreateScreen<Broken<HugeElements>>(), CreateScreen<Broken<DialogInfoElements>>()}) {
    bool is_answered = false;
    popup->OnModalResult = [&](bool) { is_answered = true; };
    // Even a popup that refuses to close has to go when it can't be loaded.
    popup->ShouldPreventClose = popup->ShouldDestroyOnClose = true;
    popup->Open(ScreenMode::Popup);
    std::optional<bool> is_loaded;
    popup->Load([&](bool is_ok) { is_loaded = is_ok; });
    EXPECT_FALSE(screens_.Sees("Below"));
    // The result callback runs despite the failure, so a caller that waits for an answer isn't
    // stuck.
    screens_.WaitFor([&] { return is_answered; });
    EXPECT_EQ(is_loaded, false);
    EXPECT_FALSE(popup);
    screens_.Pass(0.5);
    EXPECT_TRUE(screens_.CanTouch("Yes"));
    EXPECT_FALSE(screens_.Sees("ui_transition"));
  }
  const auto has_error = [&](std::string_view text) {
    return std::ranges::any_of(screens_.GetErrors(), [&](const std::string& error) {
      return error.find(text) != std::string::npos;
    });
  };
  EXPECT_TRUE(has_error("The template ui_lost could not be loaded"));
  EXPECT_TRUE(has_error("The template ui_transition is damaged"));
  EXPECT_TRUE(has_error("A strange table"));
}

TEST_F(GameScreens, DependenciesAreFoundForATemplateWithACapitalLetterInItsName) {
  EXPECT_FALSE(ContentLoadingUtils::GetDependenciesForAssetName("ui_enemy_roleIcon").empty());
}

TEST_F(GameScreens, AnUnknownAnimatorCommandWarnsOnce) {
  IElement& label = OpenDiary()->GetElements().GetLoadingLabel();
  label.SetAnimatorTrigger("wave");
  // The second use of the same trigger adds no warning.
  label.SetAnimatorTrigger("wave");
  EXPECT_EQ(screens_.GetWarnings().size(), 1U);
}

TEST_F(GameScreens, AllocateNothingWhileNothingChanges) {
  OpenDiary();
  YesNoPopupScreen::ShowYesNoPopup("Still", "there?", {});
  screens_.WaitToSee("Still");
  // Gives loading and animations time to settle. The counter starts after that, so it sees idle
  // frames alone.
  screens_.Pass(3);
  const AllocationCounter allocations;
  screens_.Pass(3);
  EXPECT_EQ(allocations.GetCount(), 0);
}

/// Sets up a button, and then throws.
struct HalfPanel final : ScreenSubView<GenericAlertElements> {
  HalfPanel(GenericAlertElements& elements, int* clicks) : ScreenSubView(elements) {
    // `lifetime_` belongs to the base class, which is complete by now. When the constructor
    // throws, the base is destroyed and the bound callback goes dead with it.
    SetUpButton(elements.GetBtnPrimaryTemplate(), "Go", [clicks] { ++*clicks; });
    throw InvalidOperationException("A strange table");
  }
};

TEST_F(GameScreens, AButtonDoesNotCallAPanelWhoseConstructorHasFailed) {
  const auto instance = InstantiateDegenerateTemplateItem(GenericAlertElements::DESCRIPTION);
  auto& elements = static_cast<GenericAlertElements&>(*instance);
  int clicks = 0;
  EXPECT_THROW(HalfPanel(elements, &clicks), InvalidOperationException);
  // The button has outlived the panel and still has a callback, which must do nothing.
  GetButton(elements.GetBtnPrimaryTemplate().GetInstance()).OnClick();
  EXPECT_EQ(clicks, 0);
}

struct HalfScreen final : GameScreen<TransitionElements> {
  HalfScreen() {
    // The child is registered before the exception, so it has to be removed along with the
    // half-made parent.
    AddChildScreen(CreateScreen<InfoTextPopupScreen>());
    throw InvalidOperationException("A strange table");
  }
};

TEST_F(GameScreens, AScreenWhoseConstructorFailsLeavesNoChildren) {
  const int before = manager_.GetScreenCount();
  EXPECT_THROW(CreateScreen<HalfScreen>(), InvalidOperationException);
  screens_.Step();
  EXPECT_EQ(manager_.GetScreenCount(), before);
}

TEST_F(GameScreens, ElementsWithoutObjectsStoreTheirValuesEvenInNestedTemplates) {
  const auto instance = InstantiateDegenerateTemplateItem(GenericAlertElements::DESCRIPTION);
  const auto slot = static_cast<GenericAlertElements&>(*instance).GetBtnPrimaryTemplate();
  EXPECT_FALSE(slot.IsVisible());
  // Works through two levels: the slot belongs to the alert, the label to the button inside it.
  SetUpButton(slot, "Go", {});
  EXPECT_TRUE(slot.IsVisible());
  EXPECT_EQ(slot.GetInstance().GetBtnLabel().GetText(), "Go");
}

}  // namespace
}  // namespace Vantor
