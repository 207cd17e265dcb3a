/*
 * Exercises the shared widgets with real templates and atlases: tutorial locks, button colours,
 * radio groups, atlas holds, pools, meters and time texts. Loads finish in the background, so the
 * tests wait for a condition before they look at a result. Several tests collect what happened in
 * one string, which checks the order and the number of calls together. The fixture provides the
 * screens and a loaded button template; the test of time texts needs only the framework.
 */
#include <gtest/gtest.h>

#include <optional>

#include "content/lang.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/tutorial_payloads.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/sprite.h"
#include "player_model/context/shared_context.h"
#include "screens/base/choice_popups.h"
#include "testing/test_screens.h"
#include "ui/bindings/template_meter_char_elements.h"
#include "ui/bindings/template_meter_elements.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/engine_custom_elements.h"
#include "ui/widgets/progress_meters.h"
#include "ui/widgets/radio_group.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {
namespace {

// `screens_` is declared first, so it is set up before the other members and destroyed after them.
class Widgets : public testing::Test {
 protected:
  Widgets() {
    button_template_.Load({});
    // `MakeItem` instantiates the template without waiting, so it has to be loaded before a test
    // starts.
    screens_.WaitFor([&] { return button_template_.IsLoaded(); });
  }
  BtnTemplatePrimaryElements& MakeItem() {
    return static_cast<BtnTemplatePrimaryElements&>(
        items_.Add(button_template_.InstantiateTemplateItem()));
  }
  IButton& MakeButton() { return MakeItem().GetPrimaryButton(); }

  TestScreens screens_;
  TemplateLoader<BtnTemplatePrimaryElements> button_template_;
  OwnedItems items_;
  AtlasManager& atlases_ = *GameService::Get().AtlasManager;
};

TEST_F(Widgets, ATutorialDisablesButtonsAndRestoresThemAfterwards) {
  IButton* const buttons[] = {&MakeButton(), &MakeButton(), &MakeButton(), &MakeButton()};
  const auto get_states = [&] {
    std::string states;
    // One character for each button, in order: '+' if it is enabled, '-' if not.
    for (const IButton* button : buttons) states += button->IsEnabled() ? '+' : '-';
    return states;
  };
  buttons[0]->SetEnabled(false);
  buttons[1]->SetEnabled(false);
  // This button is exempt from the isolation, so it should stay enabled throughout.
  buttons[3]->IsIsolationOverridden = true;

  SendClientEvent(EventId::TutorialButtonIsolated, ButtonIsolationEventInfo("one", buttons[0]));
  // Enabling a button during the lock must not break through it, so the second character below is
  // still '-'.
  buttons[1]->SetEnabled(true);
  EXPECT_EQ(get_states(), "+--+");
  // A second command during a lock changes no button and only logs a warning.
  SendClientEvent(EventId::TutorialButtonsDisabled, ButtonsDisabledEventInfo("two", true));
  EXPECT_EQ(get_states(), "+--+");
  EXPECT_EQ(screens_.GetWarnings().size(), 1U);
  // Buttons that are created during the lock have to obey it as well.
  const IButton& late = MakeButton();
  EXPECT_FALSE(late.IsEnabled());

  SendClientEvent(EventId::TutorialButtonsDisabled, ButtonsDisabledEventInfo("two", false));
  // Each button returns to its state from before the lock. The isolated one is disabled again, and
  // so is the second, since the attempt to enable it during the lock is not remembered.
  EXPECT_EQ(get_states(), "--++");
  EXPECT_TRUE(late.IsEnabled());
}

TEST_F(Widgets, ACustomListDoesNotScrollWhileATutorialLocksIt) {
  const Ref<SceneObject> object = SceneObject::Create("list");
  const Ref<ScrollView> view = object->Add<ScrollView>();
  // `AddChild` returns the child, so the content lies inside the window, and the layout is on the
  // content.
  object->AddChild("window")->AddChild("content")->Add<LineLayout>();
  EngineCustomElementFactory factory;
  const std::unique_ptr<IListBox> list = factory.CreateCustomListBox(object);

  // Isolating a button also stops the lists from scrolling.
  SendClientEvent(EventId::TutorialButtonIsolated, ButtonIsolationEventInfo("", &MakeButton()));
  EXPECT_FALSE(view->CanScroll());
  // This lock comes on top of the first and is reported as an error. If it saved the list's state
  // again, it would save "cannot scroll", and the release below would leave the list stuck.
  SendClientEvent(EventId::TutorialScrollersDisabled);
  EXPECT_EQ(screens_.GetErrors().size(), 1U);
  // A null button ends the isolation.
  SendClientEvent(EventId::TutorialButtonIsolated, ButtonIsolationEventInfo("", nullptr));
  EXPECT_TRUE(view->CanScroll()) << "the second command has not made it forget how it was";

  SendClientEvent(EventId::TutorialScrollersDisabled);
  EXPECT_FALSE(view->CanScroll());
  SendClientEvent(EventId::TutorialScrollersEnabled);
  EXPECT_TRUE(view->CanScroll());
}

TEST_F(Widgets, AButtonSendsItsEventBeforeOnClickRuns) {
  // The event and the popup's answer append to the same string, so it also shows which came first.
  std::string heard;
  EventObservers events;
  events.OnClient(EventId::ButtonPressed,
                  [&](const Boxed<std::string>& name) { heard += name.Value; });
  YesNoPopupScreen::ShowYesNoAlert("Title", "", [&](bool) { heard += " answered"; });
  // The tutorial disables buttons while the popup is already open, yet its answer must still get
  // through.
  SendClientEvent(EventId::TutorialButtonsDisabled, ButtonsDisabledEventInfo("", true));
  screens_.Click("No");
  EXPECT_EQ(heard, "btn_no answered");
}

TEST_F(Widgets, AForcedButtonStateColoursTheLabelUnlessItsColourIsLocked) {
  const Ref<SceneObject> object = SceneObject::Create("button");
  const Ref<VantorButton> button = object->Add<VantorButton>();
  button->Text = object->AddChild("label")->Add<Label>();
  // Each state has its own red value, so one number tells which state coloured the label.
  button->TextColors = {.Highlighted = {0.1F}, .Pressed = {0.2F}, .Disabled = {0.3F}};
  button->ToggleVisuallyDisabledState(true);
  EXPECT_EQ(button->Text->GetColor().R, 0.3F);
  button->ToggleHighlight(true);
  button->TogglePressedState(true);
  // Disabled, highlighted and pressed are all forced now, and highlighted wins with 0.1.
  EXPECT_EQ(button->Text->GetColor().R, 0.1F);
  button->LockLabelTextColor(true);
  // The forced state falls back to pressed, which would give 0.2, but the locked label keeps 0.1.
  button->ToggleHighlight(false);
  EXPECT_EQ(button->Text->GetColor().R, 0.1F);
}

TEST_F(Widgets, ARadioGroupMayBeClearedByItsCallback) {
  std::vector<int> chosen;
  RadioGroup<int> group(
      [&](int cookie) {
        chosen.push_back(cookie);
        // Clears the group from within its own callback, while the click is still being handled.
        group.Clear();
      },
      true);
  IButton& first = MakeButton();
  IButton& second = MakeButton();
  group.AddRadioButton(first, 1);
  group.AddRadioButton(second, 2, /*selected=*/true);
  // A choice made by code moves the selection without calling back, which is why `chosen` holds
  // only the later click. The selected button is the disabled one.
  group.ToggleButton(1);
  EXPECT_TRUE(!first.IsEnabled() && second.IsEnabled());
  // Calls a copy, so the running function stays alive even if clearing the group replaces
  // `OnClick`.
  const auto click = second.OnClick;
  click();
  EXPECT_TRUE(first.IsEnabled() && !second.IsEnabled());
  EXPECT_EQ(chosen, std::vector{2});
  // After the clearing, a click no longer reaches the callback.
  first.OnClick();
  EXPECT_EQ(chosen, std::vector{2});
}

TEST_F(Widgets, AnAtlasStaysLoadedUntilItsLastHoldIsDestroyed) {
  std::string heard;
  AtlasHold first = atlases_.LoadAtlas(AtlasName::SHARED_UNCOMPRESSED, [&] { heard += "first "; });
  // The returned hold is dropped at once, so its callback must not run, even though the first hold
  // keeps the same atlas loading.
  static_cast<void>(atlases_.LoadAtlas(AtlasName::SHARED_UNCOMPRESSED, [&] { heard += "gone "; }));
  screens_.WaitFor([&] { return first.IsLoaded(); });
  // The atlas is loaded by now, so the callback runs within this call; the check below doesn't
  // wait for it.
  AtlasHold second = atlases_.LoadAtlas(AtlasName::SHARED_UNCOMPRESSED, [&] { heard += "second"; });
  EXPECT_EQ(heard, "first second");
  // The second hold still keeps the atlas, so its sprite can be found until that one is released
  // too.
  first = {};
  EXPECT_TRUE(atlases_.GetSprite("IconTrophy"));
  second = {};
  EXPECT_FALSE(atlases_.GetSprite("IconTrophy"));
}

TEST_F(Widgets, AFailedLoadOfAnAtlasStillCallsBack) {
  const AtlasHold sound = atlases_.LoadAtlas(AtlasName::SHARED_UNCOMPRESSED);
  for (const char* name : {"atlas_lost.assetbundle", "resources/embedded_assets.json"}) {
    bool is_answered = false;
    const AtlasHold broken = atlases_.LoadAtlas(name, [&] { is_answered = true; });
    // Waits for the callback itself, because a caller that waits for an atlas would otherwise hang
    // after a failure.
    screens_.WaitFor([&] { return is_answered; });
    EXPECT_EQ(screens_.GetErrors().back(), Format("The atlas {0} could not be loaded", name));
    // The good atlas may still be loading when the broken one has answered, so the sprite is
    // looked up only after this.
    screens_.WaitFor([&] { return sound.IsLoaded(); });
    EXPECT_TRUE(atlases_.GetSprite("IconTrophy")) << "others still have theirs";
  }
}

TEST_F(Widgets, AMissingSpriteIsReplacedByTheDefaultSpriteIfOneIsGiven) {
  const AtlasHold atlas = atlases_.LoadAtlas(AtlasName::CHARACTERS);
  screens_.WaitFor([&] { return atlas.IsLoaded(); });
  ISpriteImage& image = MakeItem().GetLockImage();
  UIUtils::SetSprite("charNobody", image, "charGeneric");
  // Without a default the image stays as it is, so the one check below covers both calls: the
  // first has set the default, the second has not removed it.
  UIUtils::SetSprite("charNobody", image);
  EXPECT_EQ(image.GetSprite()->GetName(), "charGeneric");
}

TEST_F(Widgets, AnItemReturnedToItsPoolLosesItsTagsAndItsParent) {
  ElementPool<BtnTemplatePrimaryElements> pool;
  // Nothing can be taken from a pool before its template is loaded.
  EXPECT_THROW(pool.GetFromPool(), InvalidOperationException);
  pool.LoadItemTemplate({});
  screens_.WaitFor([&] { return pool.GetItemTemplate(); });
  BtnTemplatePrimaryElements* item = pool.GetFromPool();
  // Tags both the item and an element inside it, as the reset has to reach the nested elements
  // too.
  item->Tag = item->GetBtnLabel().Tag = 7;
  BtnTemplatePrimaryElements& parent = MakeItem();
  parent.GetRootElement().AddChildElement(item->GetRootElement());
  pool.ReturnToPool(item);
  // Destroying the former parent would take the item along if the pool had not detached it. The
  // step afterwards gives the destruction time to take effect.
  parent.DestroyElements();
  screens_.Step();
  // The pool hands out the same item again, so anything left on it would show up at its next user.
  EXPECT_EQ(pool.GetFromPool(), item);
  EXPECT_TRUE(item->GetRoot());
  EXPECT_FALSE(item->Tag.has_value() || item->GetBtnLabel().Tag.has_value());
}

TEST_F(Widgets, AnExperienceMeterShowsEachGainAndLevelOnce) {
  struct Case {
    const char* Name;
    XpProgressWrapper::Gain Gain;
    const char* Told;
  };
  GameService::Get().SetSharedContext(
      std::make_unique<TarvoShared::SharedContext>("player", Service::GetContentDatabase()));
  TemplateLoader<TemplateMeterElements> bars;
  bars.Load({});
  screens_.WaitFor([&] { return bars.IsLoaded(); });
  // Level 2 takes 100 experience, level 3 takes 180.
  for (const Case& c : {
           // A gain holds the old level and experience, then the new ones. From 60 at level 1, 100
           // - 60 = 40 fill the bar, and the rest counts from 0 after the level up. 200 at level 2
           // exceeds the 180 needed, but the level stays as given. In the next gain those 200
           // leave 200 - 180 = 20 for level 3, so reaching 80 shows +60. A target level that
           // doesn't exist shows nothing and keeps the old level.
           Case{"no level", {1, 10, 1, 60}, "+50, at Level 1"},
           Case{"a level", {1, 60, 2, 20}, "+40, Level up, +20, at Level 2"},
           Case{"more than the next one takes", {1, 60, 2, 200}, "+40, Level up, +200, at Level 2"},
           Case{"what was left over", {2, 200, 3, 80}, "Level up, +60, at Level 3"},
           Case{"levels that don't exist", {20, 0, 2'000'000'000, 0}, "at Level 20"},
       }) {
    SCOPED_TRACE(c.Name);
    ILabel& level = MakeItem().GetBtnLabel();
    const auto& bar =
        static_cast<TemplateMeterElements&>(items_.Add(bars.InstantiateTemplateItem()));
    std::string told;
    XpProgressWrapper meter(bar.GetMeterFillElement(), nullptr, {.LevelLabel = &level},
                            [&](UiSequence& sequence, IElement*, ILabel*, const std::string& text) {
                              // Queued with no duration, so each text is noted when its turn in
                              // the sequence comes. The text is copied, as this runs after the
                              // surrounding call has returned.
                              sequence.Enqueue<UiSequenceTimedCallback>(
                                  0, [&told, text] { told += text + ", "; });
                            });
    meter.SetData(c.Gain);
    meter.OnReady(/*should_queue_animations=*/true);
    // Drives the sequence by hand, with enough steps for the whole queue to play.
    for (int i = 0; i < 100; i++) meter.GetSequence()->OnUpdate(1);
    EXPECT_EQ(told + "at " + level.GetText(), c.Told);
  }
}

TEST_F(Widgets, ADestroyedMeterIsNotCalledWhenItsSequenceEnds) {
  const auto instance = InstantiateDegenerateTemplateItem(TemplateMeterCharElements::DESCRIPTION);
  const auto& elements = static_cast<const TemplateMeterCharElements&>(*instance);
  int ends = 0;
  // The `optional` allows the meter to be destroyed while the group lives on.
  std::optional<DatatapeProgressWrapper> meter;
  meter.emplace(elements, elements.GetMeterCharElement(), DatatapeProgressWrapper::Amounts{},
                [&] { ends++; });
  UiSequenceGroup group({meter->GetSequence()});
  meter.reset();
  // The group was given the meter's sequence, but ending it must no longer reach the callback of
  // the meter.
  group.OnEnd();
  EXPECT_EQ(ends, 0);
}

TEST(StringFormatUtils, ShowsTheTwoLargestUnitsOfTheTimeThatIsLeft) {
  const TestFramework framework;
  // Sets the formats here, so the expected texts don't depend on any translation.
  Service::GetLang().AddString("DAY_HOURS_FORMAT", "{0}d {1}h");
  Service::GetLang().AddString("HOURS_MINUTES_FORMAT", "{0}h {1}m");
  Service::GetLang().AddString("MINUTES_SECONDS_FORMAT", "{0}m {1}s");
  // The units are chosen from the exact time, and the smaller one is rounded afterwards. 3630
  // seconds are 60.5 minutes, rounded to 61, so "1h 1m". 86399 seconds are less than a day and
  // stay in hours, but round to 1440 minutes, so "24h 0m". 86400 + 1799 seconds fall just short of
  // 24.5 hours and round down, while 2 * 86400 - 1800 are 47.5 hours and round up to 48. Below an
  // hour the seconds are exact, and a negative time counts as zero.
  for (const auto& [seconds, text] :
       std::initializer_list<std::pair<int, const char*>>{{-5, "0m 0s"},
                                                          {3599, "59m 59s"},
                                                          {3630, "1h 1m"},
                                                          {7170, "2h 0m"},
                                                          {86399, "24h 0m"},
                                                          {86400 + 1799, "1d 0h"},
                                                          {2 * 86400 - 1800, "2d 0h"}}) {
    EXPECT_EQ(StringFormatUtils::FormatTimeLeft(seconds), text);
  }
}

}  // namespace
}  // namespace Vantor
